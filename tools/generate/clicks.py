#!/usr/bin/python3
"""Makes the clicks of the metronome: clicks.py [FOLDER], by default resources/."""

import array
import math
import pathlib
import random
import sys
import wave

RATE = 44100


def rings(seconds, modes, bend=0.0):
    """Modes of a struck body: (Hz, level, seconds until 60 dB down). A skin starts higher by bend."""
    phases = [0.0] * len(modes)
    for frame in range(int(seconds * RATE)):
        t = frame / RATE
        pitch = 1 + bend * math.exp(-t / 0.02)
        total = 0.0
        for i, (hz, level, decay) in enumerate(modes):
            total += level * math.exp(-6.9 * t / decay) * math.sin(phases[i])
            phases[i] += 2 * math.pi * hz * pitch / RATE
        yield total


def noise(seconds, level, decay, seed, high_pass=0.9):
    """A hiss without its lows, from a stick or wires."""
    source = random.Random(seed)
    before = out = 0.0
    for frame in range(int(seconds * RATE)):
        sample = source.uniform(-1, 1)
        out = high_pass * (out + sample - before)
        before = sample
        yield level * math.exp(-6.9 * frame / RATE / decay) * out


def mix(*parts):
    return [sum(samples) for samples in zip(*parts)]


def wood(hz):
    """A hollow block: few modes, far apart, soon over."""
    modes = [(hz, 1.0, 0.09), (2.57 * hz, 0.45, 0.05), (4.1 * hz, 0.2, 0.03)]
    return mix(rings(0.12, modes), noise(0.12, 0.5, 0.008, seed=1))


def drum(seconds):
    modes = [(185, 1.0, 0.22), (294, 0.5, 0.14), (396, 0.25, 0.1)]
    return mix(rings(seconds, modes, bend=0.5), noise(seconds, 0.6, 0.13, seed=2))


def ride(seconds):
    """A cymbal has so many modes that they hardly make a note."""
    source = random.Random(3)
    modes = [(source.uniform(2200, 11000), source.uniform(0.02, 0.1), source.uniform(0.2, 0.5))
             for _ in range(40)]
    return mix(rings(seconds, modes), noise(seconds, 0.3, 0.03, seed=4, high_pass=0.5))


def write(path, samples, peak_db):
    gain = 32767 * 10 ** (peak_db / 20) / max(map(abs, samples))
    fade = 441  # the last 10 ms
    whole = array.array("h")
    for i, sample in enumerate(samples):
        whole.append(round(gain * sample * min(1, (len(samples) - i) / fade)))
    if sys.byteorder == "big":
        whole.byteswap()
    with wave.open(str(path), "wb") as file:
        file.setparams((1, 2, RATE, 0, "NONE", ""))
        file.writeframes(whole.tobytes())


folder = pathlib.Path(sys.argv[1] if len(sys.argv) > 1 else
                      pathlib.Path(__file__).parents[2] / "resources")
write(folder / "HiBeat.wav", wood(1480), -7)
write(folder / "LoBeat.wav", wood(990), -9)
write(folder / "Ride+Drum.wav", mix(drum(0.35), ride(0.35)), -7)
write(folder / "Drum.wav", drum(0.25), -9)
