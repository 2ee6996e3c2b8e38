"""A rig for the real program: folders of its own, a display and a JACK server without a sound card."""

import contextlib
import json
import os
import pathlib
import subprocess
import sys
import tempfile
import time

import jack

PATIENCE_SECONDS = 60
verdicts = []  # of judge


def judge(what, figure, limit=None):
    """Prints a figure beside its limit."""
    holds = limit is None or figure <= limit
    verdicts.append(holds)
    print(f"{what:<62}{figure:>10.4g}", "" if limit is None else f"  at most {limit:g}", "" if holds else " MISSED", flush=True)


def write(file, text):
    file.parent.mkdir(parents=True, exist_ok=True)
    file.write_text(text)


def wait_for(what, condition, pause_seconds=0.05):
    limit = time.monotonic() + PATIENCE_SECONDS
    while not (found := condition()):
        if time.monotonic() > limit:
            sys.exit(f"never came: {what}")
        time.sleep(pause_seconds)
    return found


@contextlib.contextmanager
def running(*command, **options):
    process = subprocess.Popen(command, **{"stdout": subprocess.DEVNULL, "stderr": subprocess.DEVNULL, **options})
    try:
        yield process
    finally:
        process.terminate()
        try:
            process.wait(PATIENCE_SECONDS)
        finally:
            process.kill()


def xdotool(*words):
    return subprocess.run(["xdotool", *map(str, words)], capture_output=True, text=True).stdout.strip()


def find_window():
    return xdotool("search", "--onlyvisible", "--name", "^Voxari$")


def tap(window, x, y):
    xdotool("mousemove", "--window", window, x, y, "click", 1)


def tap_rail(window, place):
    """`place` counts from the top."""
    tap(window, 44, 100 * place + 50)


def setting(home, key):
    file = home / "voxari/settings.json"
    return json.loads(file.read_text()).get(key) if file.exists() else None


def jack_client():
    """Or None while there is no server."""
    jack.set_error_function(lambda message: None)
    with contextlib.suppress(jack.JackError):
        return jack.Client("listener", no_start_server=True)


def set_up(stack, *jackd_options):
    """Answers the folder that all the program's files go to. It all ends with the ExitStack."""
    home = pathlib.Path(stack.enter_context(tempfile.TemporaryDirectory(prefix="voxari-test-")))
    for name in ("QT_QUICK_BACKEND", "QT_QPA_PLATFORM", "WAYLAND_DISPLAY"):
        os.environ.pop(name, None)
    for name in ("HOME", "XDG_DATA_HOME", "XDG_CONFIG_HOME", "XDG_STATE_HOME", "XDG_CACHE_HOME", "XDG_RUNTIME_DIR"):
        os.environ[name] = str(home)
    os.environ.update(JACK_DEFAULT_SERVER=f"voxari-test-{os.getpid()}", JACK_NO_AUDIO_RESERVATION="1")

    # By itself it starts anew when its last client has gone, and refuses whoever comes meanwhile.
    display = stack.enter_context(running("Xvfb", "-noreset", "-displayfd", "1", "-screen", "0", "1280x800x24", stdout=subprocess.PIPE))
    os.environ["DISPLAY"] = ":" + (display.stdout.readline().decode().strip() or sys.exit("Xvfb didn't start"))
    stack.enter_context(running("jackd", *jackd_options))
    wait_for("JACK", jack_client).close()
    return home
