#!/usr/bin/python3
"""Meets the program as a new player does, under Xvfb and beside a JACK server: hears the guitar behind
the tutorial, turns its pages, visits every screen and closes. Fails on a crash or a warning of QML.

    first_start.py build/bin/voxari
"""

import contextlib
import pathlib
import subprocess
import sys
import time

import jack
import numpy as np

sys.dont_write_bytecode = True
sys.path.append(str(pathlib.Path(__file__).resolve().parents[2] / "tools/support"))
from rig import find_window, jack_client, running, set_up, setting, tap_rail, wait_for, xdotool

PROGRAM = sys.argv[1]
# The places of the rail from the top, in the order of the walk, and the ids of the screens that the
# next start would begin with. The stage covers the rail, so it comes last.
WALK = [(1, 1), (2, 2), (3, 3), (4, 4), (5, None), (7, None), (0, 0), (6, None)]


def hear_the_guitar(client):
    out, back = client.outports.register("out"), client.inports.register("back")
    heard = {"frames": 0, "peak": 0.0}

    @client.set_process_callback
    def process(frames):
        seconds = (heard["frames"] + np.arange(frames)) / client.samplerate
        out.get_array()[:] = 0.2 * np.sin(2 * np.pi * 220 * seconds)
        heard["frames"] += frames
        heard["peak"] = float(np.abs(back.get_array()).max())

    def wire():
        with contextlib.suppress(jack.JackError):
            for ends in ((out, "Voxari:input"), ("Voxari:output", back)):
                with contextlib.suppress(jack.JackErrorCode):  # it is wired already
                    client.connect(*ends)
            return out.connections and back.connections

    with client:
        wait_for("the program's ports", wire)
        wait_for("the guitar's sound", lambda: heard["peak"] > 0.01)


def walk(home):
    def settle():
        """Returns when the program's main thread has answered, after all that was sent before."""
        time.sleep(0.4)
        subprocess.run([PROGRAM, "--save-state", home / "state.json"], check=True)

    window = wait_for("the window", find_window)
    xdotool("windowfocus", "--sync", window)
    settle()
    hear_the_guitar(wait_for("JACK", jack_client))
    for _ in range(5):
        assert setting(home, "TutorialVersion") == 0, "the tutorial ended early"
        xdotool("key", "Right")
        settle()
    wait_for("the tutorial's end", lambda: setting(home, "TutorialVersion") == 1)
    for place, screen in WALK:
        tap_rail(window, place)
        settle()
        if screen is not None:
            wait_for(f"screen {screen}", lambda: setting(home, "Main.InitContentId") == screen)


def main(stack):
    home = set_up(stack, "--no-realtime", "--sync", "-t", "5000", "-d", "dummy", "-r", "48000", "-p", "256")
    errors = home / "errors.txt"
    with errors.open("w") as stream, running(PROGRAM, stderr=stream) as program:
        walk(home)
    warnings = [line for line in errors.read_text().splitlines() if "qrc:" in line or ".qml" in line]
    assert not warnings, "\n".join(warnings)
    assert program.returncode == 0, f"it ended with status {program.returncode}"


with contextlib.ExitStack() as resources:
    main(resources)
