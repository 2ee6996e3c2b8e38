#!/usr/bin/env python3
"""Makes src/dsp/amp/tonestackTables.inc: the tone circuits of real amplifiers, solved for each setting of
their knobs and fitted with three bands that meet at two one-pole low-passes.

    tools/generate/tonestacks.py > src/dsp/amp/tonestackTables.inc

With --report it prints instead how far the tables are from the circuits, in dB.
"""
import itertools
import sys

import numpy as np
from scipy.optimize import least_squares

RATE = 44100.0
HZ = np.geomspace(60.0, 10000.0, 60)
S = 2j * np.pi * HZ
KNOBS = (0.0, 0.25, 0.5, 0.75, 1.0)
GRID = list(itertools.product(range(5), repeat=3))  # bass, middle, treble
k, M, p, n = 1e3, 1e6, 1e-12, 1e-9


def bass_pot(bass):
    """Audio taper, as in most amplifiers; the end of the track keeps 2 %."""
    return 0.02 + 0.98 * bass**2.2


def passive(T, B, Mid, slope, Ct, Cb, Cm, wiper=lambda m: (1 - m, m)):
    """Treble, bass and middle pots, slope resistor, and the three capacitors. `wiper` tells how much
    of the middle pot lies above and below the capacitor's end."""

    def response(bass, middle, treble):
        above, below = wiper(middle)
        u = S * Ct / (1 + S * Ct * T)
        v = 1 / (bass_pot(bass) * B + above * Mid + 1)
        w = 1 / (below * Mid + 1)
        # What flows into the ends of the slope resistor, the treble pot and the middle wiper
        # leaves them.
        a = np.zeros((len(S), 3, 3), complex)
        a[:, 0] = np.stack([1 / slope + S * (Cb + Cm), -S * Cb, -S * Cm], 1)
        a[:, 1] = np.stack([-S * Cb, S * Cb + u + v, np.full_like(S, -v)], 1)
        a[:, 2] = np.stack([-S * Cm, np.full_like(S, -v), S * Cm + v + w], 1)
        into = np.stack([np.full_like(S, 1 / slope), u, np.zeros_like(S)], 1)
        y = np.linalg.solve(a, into[:, :, None])[:, 1, 0]
        return y + treble * u * T * (1 - y)

    return response


def fixed(middle):
    """No middle control: a resistor, which the real amplifier has at half of the knob."""
    return 0, 0.1 + 1.8 * middle


def mild(middle):
    """For a middle control that moves along with another one."""
    return 0, 0.4 + 0.6 * middle


def one_knob(bass, middle, treble):
    """A tone knob, and the volume of the amplifier as the middle."""
    gain = (10 ** (1.9 * middle) - 1) / (10**1.9 - 1)
    top = 1 / ((1 - treble) * 1 * M + 1 / (S * 500 * p))
    bottom = 1 / (treble * 1 * M + 1 / (S * 4.7 * n))
    return (gain / (100 * k) + top) / (1 / (100 * k) + top + bottom)


def active(bass, middle, treble):
    """Shelves at 100 Hz and 3 kHz and a peak at 700 Hz, 12 dB up and down."""
    a, b, c = (10 ** (0.6 * (2 * knob - 1)) for knob in (bass, middle, treble))
    low = (S / (2 * np.pi * 100) + np.sqrt(a)) / (S / (2 * np.pi * 100) + 1 / np.sqrt(a))
    high = (S / (2 * np.pi * 3000) * np.sqrt(c) + 1) / (S / (2 * np.pi * 3000) / np.sqrt(c) + 1)
    x = S / (2 * np.pi * 700)
    peak = (x * x + 2 * np.sqrt(b) * x + 1) / (x * x + 2 / np.sqrt(b) * x + 1)
    return low * peak * high


CIRCUITS = {  #        treble   bass     middle  slope    Ct       Cb       Cm
    "Bassman59": passive(250 * k, 1 * M, 25 * k, 56 * k, 250 * p, 20 * n, 20 * n),
    "JCM800": passive(220 * k, 1 * M, 22 * k, 33 * k, 470 * p, 22 * n, 22 * n),
    "EVH3": passive(250 * k, 1 * M, 25 * k, 47 * k, 470 * p, 22 * n, 22 * n),
    "Rect2": passive(250 * k, 1 * M, 25 * k, 47 * k, 500 * p, 20 * n, 20 * n),
    "AC30TB": passive(1 * M, 1 * M, 10 * k, 100 * k, 50 * p, 22 * n, 22 * n, fixed),
    "Dlx57": one_knob,
    "Dlx65": passive(250 * k, 250 * k, 10 * k, 100 * k, 250 * p, 100 * n, 47 * n),
    "SuperSonic": passive(250 * k, 250 * k, 25 * k, 100 * k, 250 * p, 100 * n, 22 * n),
    "AD30": passive(250 * k, 500 * k, 25 * k, 39 * k, 560 * p, 22 * n, 22 * n),
    "Sansamp": active,
    "DC30": passive(1 * M, 1 * M, 10 * k, 100 * k, 56 * p, 22 * n, 22 * n, mild),
    # The middle capacitor is smaller than in the schematic, where the bass knob hardly does a thing.
    "DR103": passive(220 * k, 470 * k, 100 * k, 100 * k, 220 * p, 47 * n, 10 * n),
    "Fire625": passive(250 * k, 1 * M, 20 * k, 47 * k, 470 * p, 47 * n, 47 * n),
    "Route66": passive(250 * k, 1 * M, 10 * k, 100 * k, 500 * p, 20 * n, 20 * n, fixed),
}
# Points that were measured: low, middle and high gain, and where the bands meet.
MEASURED = {
    "JCM800": {
        (0, 0, 0): (0.401063, 0, 0, 604, 2856),
        (2, 2, 2): (0.763561, 0.219561, 0.651561, 200, 1800),
        (4, 4, 4): (0.753888, 0.273888, 1.057888, 160, 1720),
        (4, 0, 0): (0.914285, 0.04, 0.016, 240, 960),
        (0, 4, 0): (0.483315, 0.771315, 0.421315, 540, 660),
        (0, 0, 4): (0.379695, 0.08, 1.131695, 360, 2200),
    }
}


def db(response):
    return 20 * np.log10(np.abs(response) + 1e-4)


def bands(point):
    """The response of one row of the table."""
    low, middle, high, lower, upper = point
    a, b = (1 - np.exp(-2 * np.pi * hz / RATE) for hz in (lower, upper))
    z = np.exp(-S / RATE)
    first, second = a / (1 - (1 - a) * z), b / (1 - (1 - b) * z)
    return low * first + middle * (second - first) + high * (1 - second)


def wanted(name):
    """The circuit in dB for each setting, bent towards the measured points around them."""
    target = {at: db(CIRCUITS[name](*(KNOBS[i] for i in at))) for at in GRID}
    measured = MEASURED.get(name, {})
    error = {at: db(bands(point)) - target[at] for at, point in measured.items()}
    for at in GRID if measured else ():
        near = {m: np.exp(-0.5 * np.sum(np.subtract(at, m) ** 2)) for m in measured}
        target[at] += sum(near[m] * error[m] for m in measured) / max(1, sum(near.values()))
    return target


def fit(target, start, pull, towards):
    """The row that comes closest, starting from another and not straying far for nothing."""

    def pack(row):
        return np.concatenate([row[:3], np.log(row[3:])])

    def unpack(x):
        return np.concatenate([x[:3], np.exp(x[3:])])

    goal = pack(np.asarray(towards, float))

    def error(x):
        return np.concatenate([db(bands(unpack(x))) - target, pull * (x - goal)])

    lowest = np.log([50, 300])
    highest = np.log([2500, 9000])
    x = pack(np.asarray(start, float))
    x[:3] = np.clip(x[:3], 1e-4, 5.9)
    x[3:] = np.clip(x[3:], lowest + 0.01, highest - 0.01)
    result = least_squares(error, x, bounds=([0] * 3 + [*lowest], [6] * 3 + [*highest]))
    return unpack(result.x), result.cost


STARTS = ((0.7, 0.3, 0.7, 200, 1800), (0.7, 0.3, 0.7, 500, 3000), (0.5, 0.5, 0.5, 120, 800))


def make(name):
    target = wanted(name)
    rows = {}
    for at in GRID:
        rows[at] = min((fit(target[at], s, 0.3, s) for s in STARTS), key=lambda r: r[1])[0]
    rows.update(MEASURED.get(name, {}))
    # Settings between the points are mixed from them, so neighbours must agree where bands meet.
    for _ in range(3):
        for at in GRID:
            if at in MEASURED.get(name, {}):
                continue
            around = [
                rows[other]
                for other in rows
                if sum(abs(i - j) for i, j in zip(at, other)) == 1
            ]
            mean = np.exp(np.mean([np.log(np.maximum(r, 1e-4)) for r in around], axis=0))
            starts = [rows[at], mean]
            rows[at] = min((fit(target[at], s, 2.0, mean) for s in starts), key=lambda r: r[1])[0]
    return rows


def mix(rows, knobs):
    """What the program plays between the points."""
    total = np.zeros(5)
    places = [(min(int(4 * knob), 3), 4 * knob - min(int(4 * knob), 3)) for knob in knobs]
    for corner in itertools.product((0, 1), repeat=3):
        weight = np.prod([f if c else 1 - f for (_, f), c in zip(places, corner)])
        row = np.array(rows[tuple(i + c for (i, _), c in zip(places, corner))], float)
        row[3:] = 1 - np.exp(-2 * np.pi * row[3:] / RATE)
        total += weight * row
    total[3:] = -np.log(1 - total[3:]) * RATE / (2 * np.pi)
    return total


def report(name, rows):
    heard = (HZ > 80) & (HZ < 8000)
    at_points = [db(bands(rows[at])) - db(CIRCUITS[name](*(KNOBS[i] for i in at))) for at in GRID]
    middles = itertools.product((0.125, 0.375, 0.625, 0.875), repeat=3)
    between = [db(bands(mix(rows, at))) - db(CIRCUITS[name](*at)) for at in middles]
    for label, errors in (("points", at_points), ("between", between)):
        errors = np.abs(np.array(errors)[:, heard])
        print(f"{name:10} {label:8} mean {errors.mean():5.2f}  95 % {np.quantile(errors, 0.95):5.2f}"
              f"  worst {errors.max():5.2f}")


def table(name, rows):
    print(f"{{  // {name}")
    for bass in range(5):
        print("{")
        for middle in range(5):
            print("{")
            for treble in range(5):
                low, mid, high, lower, upper = rows[bass, middle, treble]
                print(f"{{{low:.6f}f, {mid:.6f}f, {high:.6f}f, {lower:.1f}f, {upper:.1f}f}},")
            print("},")
        print("},")
    print("},")


if __name__ == "__main__":
    show = report if "--report" in sys.argv else table
    for circuit in CIRCUITS if len(sys.argv) < 3 else sys.argv[2:]:
        show(circuit, make(circuit))
