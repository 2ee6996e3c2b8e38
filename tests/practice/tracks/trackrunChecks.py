"""Plays noise and tones through trackrun, and compares sound and files with numpy's arithmetic.

    trackrunChecks.py TRACKRUN CHECK
"""
import os
import plistlib
import resource
import signal
import struct
import subprocess
import sys
import tempfile
from pathlib import Path

import numpy as np
from numpy.testing import assert_allclose, assert_array_equal

RATE, P = 44100, 256
home = tempfile.TemporaryDirectory()
os.chdir(home.name)
os.environ["XDG_DATA_HOME"] = home.name
noise = np.random.default_rng(1).uniform(-0.3, 0.3, (2000 * P, 2)).astype("<f4")


def write_wav(name, sound, rate=RATE):
    data, channels = sound.astype("<f4").tobytes(), sound.shape[1]
    Path(name).write_bytes(
        struct.pack("<4sI8sIHHIIHH4sI", b"RIFF", 36 + len(data), b"WAVEfmt ", 16, 3, channels, rate,
                    4 * channels * rate, 4 * channels, 32, b"data", len(data)) + data)


def read_wav(name, kind="<f4"):
    data = Path(name).read_bytes() if Path(name).exists() else b"data0000"
    return np.frombuffer(data[data.index(b"data") + 8:], kind).reshape(-1, 2)


def run(*steps, guitar=None, block=P, rate=RATE, status=0, limit=None):
    """Steps are (packets of 256 frames, words). Gives the output and the printed lines."""
    def fill_disk():
        signal.signal(signal.SIGXFSZ, signal.SIG_IGN)
        resource.setrlimit(resource.RLIMIT_FSIZE, (limit, limit))
    Path("out.wav").unlink(missing_ok=True)
    if guitar is not None:
        write_wav("in.wav", guitar, rate)
    done = subprocess.run(
        [sys.argv[1], "--rate", str(rate), "--block", str(block), "--to", "out.wav"]
        + ([] if guitar is None else ["--in", "in.wav"])
        + [f"{max(0, at * P - 0.5) / rate:.9f}:{word}" for at, words in steps for word in words.split()],
        capture_output=True, text=True, preexec_fn=fill_disk if limit else None)
    assert done.returncode == status, done
    return read_wav("out.wav"), [line.split("\t") for line in done.stdout.splitlines()]


def errors(lines):
    return [text for _, state, text in lines if state == "error"]


def working():
    return next(Path().rglob("RecorderWorkingProject"))


def track(number):
    return np.stack([np.fromfile(working() / f"recorder_{number - 1}-{c}.tmp", "<f4") for c in (0, 1)], 1)


def put_tracks(*sounds):
    run((0, "new quit"))
    for number, sound in enumerate(sounds):
        for c in 0, 1:
            sound[:, c].astype("<f4").tofile(working() / f"recorder_{number}-{c}.tmp")


def params():
    return plistlib.loads((working() / "params").read_bytes())


def saved():
    folder = working().parent / "Recorder"
    return {str(file.relative_to(folder)): file.read_bytes() for file in folder.glob("*/*")}


def tone(hz, packets, rate=RATE):
    return 0.05 * np.cos(2 * np.pi * hz / rate * np.arange(packets * P))[:, None] * [1, -0.5]


def ended(sound):
    """As it is played: the track's end is a ramp."""
    sound = sound.copy()
    sound[-P:] *= 1 - np.arange(P)[:, None] / P
    return sound


def takes():
    for block, change in (256, "block=32"), (32, "block=256"):
        out, _ = run((0, "new arm=1 rec"), (301, change), (1801, "rec"), (1803, "quit"),
                     guitar=noise, block=block)
        assert_array_equal(track(1), noise[:1801 * P])  # once round the ring
        assert_array_equal(out, noise[:1803 * P])
    # Punching in crossfades and leaves the rest, a late take begins with zeros and keeps its attack,
    # and the others play in time.
    out, lines = run((0, "play"), (100, "arm=1 rec"), (200, "forward forward arm=2 rec"), (300, "quit"),
                     guitar=-2 * noise, block=64)
    punch = np.interp(np.arange(1801 * P), np.array([100, 101, 199, 200]) * P, [0, 1, 1, 0])[:, None]
    assert_allclose(track(1), (1 - punch) * noise[:1801 * P] - 2 * punch * noise[:1801 * P], atol=1e-6)
    late = -2 * noise[200 * P:300 * P]
    late[:P] -= late[0] * (1 - np.arange(P)[:, None] / P)  # or a ringing note would begin with a step
    assert_allclose(track(2), np.r_[np.zeros((200 * P, 2)), late], atol=1e-6)
    for start, end, factor in (0, 100, -1), (101, 200, -2), (201, 300, -1):
        assert_allclose(out[start * P:end * P], factor * noise[start * P:end * P], atol=1e-6)
    assert lines[-1] == [str(300 * P), "standing", "0"]
    run((0, "arm=3 rec"), (400, "kill"), guitar=noise)
    assert len(track(3)) > 400 * P - RATE
    assert_array_equal(track(3), noise[:len(track(3))])


def mixer():
    tones = [tone(200 + 170 * t, 150 + t) for t in range(8)]
    faders = [(1, 10), (0.6, -7.776), (0.4, -24), (0.2, -43.28), (0.05, -79.99), (0.775, 0.001), (0, -99.99), (0.9, 5.556)]
    pans = [0.5, 0, 1, 0.25, 0.75, 0.4, 0.5, 0.9]
    moves = " ".join(f"fader={t + 1},{faders[t][0]} pan={t + 1},{pans[t]}" for t in range(8))
    for presses, heard in ("", range(8)), ("mute=1 mute=8", range(1, 7)), ("solo=2 solo=6 mute=6", [1]):
        put_tracks(*tones)
        out, _ = run((0, f"{moves} {presses} play"), (160, "export=mix.wav quit"), block=64)
        wanted = np.zeros((160 * P, 2))
        for t in heard:
            wanted[:len(tones[t])] += ended(tones[t]) * 10 ** (faders[t][1] / 20) * np.minimum(1, [2 - 2 * pans[t], 2 * pans[t]])
        assert_allclose(out, wanted, atol=1e-5)
        assert_allclose(read_wav("mix.wav", "<i2") / 32768, wanted[:len(tones[max(heard)])], atol=1e-4)
    put_tracks(noise)
    out, lines = run((0, "forward play"), (400, "play"), (402, "back forward play"), (410, "quit"), block=128)
    assert_array_equal(out[:400 * P], noise[:800 * P:2])
    assert lines[2][1:] == ["standing", str(800 * P)]
    assert_array_equal(out[402 * P:], noise[:8 * P])
    # The smoothing takes the same time whatever the block.
    for block in 32, 256:
        put_tracks(np.ones((30 * P, 2)))
        out, _ = run((0, "play"), (5, "fader=1,0.4"), (20, "quit"), block=block)
        assert_allclose(20 * np.log10(out[15 * P - 1]), -24 * (1 - 0.9 ** 10), atol=0.01)


def no_clicks():
    presses = ("mute=1 mute=1 solo=2 solo=2 fader=1,1 fader=1,0.3 fader=1,0.775 play play forward forward "
               "fader=2,0.2 arm=2 rec mute=2 mute=2 forward forward arm=1 rec back").split()
    for block in 32, 256:
        put_tracks(tone(50, 900))
        out, _ = run((0, "play"), *[(30 * (i + 1), word) for i, word in enumerate(presses)], (700, "quit"),
                     guitar=tone(60, 700), block=block)
        assert np.abs(np.diff(out, axis=0)).max() < 0.002  # a switch would jump by up to 0.05
        put_tracks(np.ones((20 * P, 2)))
        out, _ = run((0, "forward play"), (12, "export=mix.wav quit"), block=block)
        for end in out[9 * P:], read_wav("mix.wav", "<i2") / 32768:
            assert np.abs(np.diff(end, axis=0)).max() < 0.005  # a track may end in the middle of a note
        out, _ = run((0, "play"), (5, "pan=1,1"), (10, "quit"), block=block)
        assert_allclose(out[5 * P:, 0], np.maximum(0, 1 - np.arange(1, 5 * P + 1) / P), atol=1e-4)


def count_in():
    for tempo, block in (40, 256), (400, 32), (400, 256):
        beat = RATE * 60 // tempo
        end = 5 * beat // P + 5
        out, lines = run((0, f"new tempo={tempo} countin=1 arm=1 rec"), (end, "quit"), block=block)
        assert [np.abs(out[b * beat:b * beat + 500]).max() > 0.01 for b in range(6)] == [True] * 4 + [False] * 2
        assert lines[-3:-1] == [["0", "counting", "0"], [str(4 * beat), "recording", "0"]]
    run((0, "new tempo=400 click=1 countin=1 arm=1 rec"), (200, "quit"), guitar=noise)
    assert_array_equal(track(1), noise[4 * beat:200 * P])
    run((0, "countin=1 arm=2 rec"), (100, "rec"), (400, "quit"), guitar=noise)
    assert len(track(2)) == 0
    put_tracks(noise)
    _, lines = run((0, "countin=1 play"), (50, "arm=2 rec"), (90, "quit"), guitar=noise)
    assert [str(50 * P), "recording", str(50 * P)] in lines  # a punch begins at once
    assert_array_equal(track(2)[51 * P:], noise[51 * P:90 * P])  # behind its seam


def click():
    """It goes on from the position's beat, whoever begins."""
    run((0, "new tempo=120 quit"))
    beat, stopped, start = RATE // 2, 150, 230
    for steps in ([(180, "click=1"), (start, "play")], [(start, "play"), (start + 9, "click=1")],
                  [(180, "click=1 arm=1"), (start, "rec")]):
        out, _ = run((0, "play"), (stopped, "play"), *steps, (600, "quit"), block=64)
        for number in 2, 3, 4:
            at = (start - stopped) * P + number * beat
            assert np.abs(out[at - 200:at]).max() < 0.001 < 0.01 < np.abs(out[at:at + 200]).max()


def projects():
    put_tracks(noise[:20 * P])
    run((0, "title=1,Lead mute=3 pan=2,0.75 arm=4 saveas=A saveas=B arm=5 kill"))
    stored = params()
    assert (stored["projectName"], stored["sampleRate"]) == ("B", RATE)
    assert stored["tracks"][2] == dict(
        track=2, recorderState=False, playerState=False, flagchannel=2, flagState=0, volumechannel=1.0,
        panchannel=0.0, Mdown=True, Sdown=False, Idown=False, Title="Track3")
    assert stored["tracks"][4]["recorderState"] and stored["tracks"][1]["panchannel"] == 0.5
    _, lines = run((0, "rec rename=B,C rename=A,B kill"))
    assert lines[0][1] == "standing"  # it came back disarmed
    before = saved()
    run((0, "clear=1 save quit"))
    assert {name for name, data in saved().items() if data != before[name]} == {
        "C/params", "C/recorder_0-0.tmp", "C/recorder_0-1.tmp"}
    before = saved()
    bad = [f"{step}{name}" for step in ("saveas=", "open=", "delete=", "rename=B,")
           for name in ("", "..", "a/b", "x" * 300)] + ["delete=C", "rename=B,C"]
    assert len(errors(run((0, " ".join(bad) + " quit"), status=1)[1])) == len(bad)
    assert saved() == before
    run((0, "open=B delete=C quit"))  # its file still says A
    assert params()["projectName"] == "B" and params()["tracks"][0]["Title"] == "Lead"
    assert_array_equal(track(1), noise[:20 * P])
    assert {name[0] for name in saved()} == {"B"}
    run((0, "tempo=97.5 saveas=Slow tempo=140 saveas=Fast open=Slow saveas=Again quit"))
    assert params()["tempo"] == 97.5  # the project has brought it back


def strange_files():
    sound = noise[:20 * P].copy()
    sound[7] = np.nan, np.inf
    put_tracks(sound, sound)
    os.truncate(working() / "recorder_1-1.tmp", 4 * 1000)
    (working() / "params").write_bytes(plistlib.dumps({"projectName": "../x", "tracks": [
        {"track": 0, "volumechannel": float("nan"), "panchannel": float("inf"), "Idown": True},
        {"track": 1, "volumechannel": 1e9, "panchannel": 7}, {"track": 9, "Sdown": True}, "x"]}))
    sound[7] = 0
    second = sound * [0, 3.163]
    second[1000:] = 0
    out, _ = run((0, "play"), (20, "back"), (22, "arm=3 rec"), (42, "quit"))
    assert_allclose(out[:20 * P], ended(sound) + second, atol=1e-6)
    assert_allclose(out[22 * P:], second, atol=1e-6)
    assert "projectName" not in params()
    (working() / "params").write_text("<plist")
    run((0, "quit"))
    assert (working() / "params.broken").exists() and len(track(1)) == 20 * P


def lost_sound():
    """What the working folder has lost comes back from the saved project, and is never saved over it."""
    def sounds():
        return {name: data for name, data in saved().items() if name.endswith(".tmp")}

    first, second = noise[:20 * P], -noise[:30 * P]
    put_tracks(first, second)
    run((0, "saveas=Song1 quit"))
    whole = sounds()
    sides = [working() / f"recorder_1-{c}.tmp" for c in (0, 1)]
    for lost, bytes_left, steps in ((sides, None, ["quit", "quit", "save quit"]), (sides, 0, ["save quit"]),
                                    (sides, 4002, ["save quit"]), (sides[1:], None, ["save quit"])):
        for side in lost:
            side.unlink() if bytes_left is None else os.truncate(side, bytes_left)
        for step in steps:
            run((0, step))
        assert_array_equal(track(2), second)
        assert sounds() == whole
    older = params()
    del older["lengths"]  # and an empty file may stand in for a lost one
    (working() / "params").write_bytes(plistlib.dumps(older))
    for side in sides:
        os.truncate(side, 0)
    run((0, "save quit"))
    assert sounds() == whole
    # What is left of a newer take stays, and doesn't replace the older one.
    run((0, "arm=2 rec"), (25, "quit"), guitar=noise)
    os.truncate(sides[1], 4000)
    _, lines = run((0, "save quit"), status=1)
    assert len(errors(lines)) == 1 and sounds() == whole
    assert_array_equal(np.fromfile(sides[1], "<f4"), noise[:1000, 1])
    # Nor does a short take over it.
    os.truncate(sides[0], 4000)
    _, lines = run((0, "arm=2 rec"), (5, "rec save quit"), guitar=noise, status=1)
    assert len(errors(lines)) == 1 and sounds() == whole and len(track(2)) == 5 * P
    run((0, "saveas=Song2 save clear=2 save quit"))
    run((0, "open=Song1 clear=2 quit"))
    run((0, "save quit"))  # who empties a track means it
    assert len(track(2)) == 0 == len(sounds()["Song1/recorder_1-1.tmp"])


def half_a_track():
    """A take over a track that has lost sound on one side does what it does over a whole one."""
    mono = noise[:40 * P, :1] * [1, 1]
    for steps in ([(0, "arm=1 rec"), (10, "quit")], [(0, "play"), (5, "arm=1 rec"), (15, "quit")]):
        put_tracks(mono)
        run(*steps, guitar=-noise)
        whole = track(1)
        for side, bytes_left in (0, 0), (1, 4 * 30 * P + 2):
            put_tracks(mono)
            os.truncate(working() / f"recorder_0-{side}.tmp", bytes_left)
            run(*steps, guitar=-noise)
            assert_array_equal(track(1), whole)


def full_disk():
    put_tracks(noise[:300 * P])
    write_wav("song.wav", noise)
    run((0, "saveas=A import=2,song.wav quit"))
    before = saved()
    _, lines = run((0, "save saveas=B open=A import=1,song.wav arm=1 rec"), (250, "kill"),
                   guitar=-noise, limit=4 * 128 * P, status=0)
    assert len(errors(lines)) == 5 and lines[-1][1:] == ["standing", "0"], lines
    assert saved() == before and params()["projectName"] == "A"
    assert_array_equal(track(1), np.r_[-noise[:128 * P], noise[128 * P:300 * P]])
    assert_array_equal(track(2), noise)


def rates():
    write_wav("Song.wav", tone(1000, 200, 48000)[:48000, :1], 48000)
    run((0, "import=1,Song.wav quit"), rate=32000)
    assert abs(len(track(1)) - 32000) < 40 and params()["tracks"][0]["Title"] == "Song"
    assert_array_equal(track(1)[:, 0], track(1)[:, 1])
    _, lines = run((0, "play arm=2 rec import=2,Song.wav export=mix.m4a quit"), status=1)
    assert [("32000" in text and "off" in text) for text in errors(lines)] == [True, True]
    assert len(track(2)) == len(track(1))
    sound = np.frombuffer(subprocess.check_output(
        "ffmpeg -v error -i mix.m4a -ac 1 -ar 48000 -f f32le -".split()), "<f4")
    assert np.abs(np.fft.rfft(sound, 48000)).argmax() == 1000
    _, lines = run((0, "clear=1 clear=2 export=none.wav play quit"), status=1)
    assert errors(lines) == ["Empty Track. Abort Copy!"] and params()["sampleRate"] == RATE


globals()[sys.argv[2]]()
