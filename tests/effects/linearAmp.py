"""What a classic amplifier makes of a faint click, calculated from its stages one after the other.

Reads amplifiers from the standard input: a line "amp RATE", then a line for each stage that runs,
with its numbers. Writes the samples of each answer on a line. The filters follow the published
formulas (Audio EQ Cookbook); the shelves' slope counts a quarter, as everywhere in the program."""
import re
import sys

import numpy as np
from scipy.signal import lfilter

LENGTH = 4096


def tone_tables(file):
    numbers = re.findall(r'-?\d+\.?\d*(?:e-?\d+)?(?=f)', open(file).read())
    return np.array([float(n) for n in numbers]).reshape(-1, 5, 5, 5, 5)


def biquad(kind, db, hz, shape, rate):
    a, w = 10 ** (db / 40), 2 * np.pi * hz / rate
    c, alpha = np.cos(w), np.sin(w) / (2 * shape)
    if kind in ('Peak', 'Band'):
        return [1 + alpha * a, -2 * c, 1 - alpha * a], [1 + alpha / a, -2 * c, 1 - alpha / a]
    if kind in ('LowPass', 'HighPass'):
        s = 1 if kind == 'LowPass' else -1
        return ([(1 - s * c) / 2, s * (1 - s * c), (1 - s * c) / 2], [1 + alpha, -2 * c, 1 - alpha])
    s = 1 if kind == 'LowShelf' else -1
    slope = shape / 4
    r = np.sin(w) * np.sqrt(a) * np.sqrt((a + 1 / a) * (1 / slope - 1) + 2)
    return ([a * (a + 1 - s * (a - 1) * c + r), s * 2 * a * (a - 1 - s * (a + 1) * c),
             a * (a + 1 - s * (a - 1) * c - r)],
            [a + 1 + s * (a - 1) * c + r, -s * 2 * (a - 1 + s * (a + 1) * c),
             a + 1 + s * (a - 1) * c - r])


def three_bands(x, gains, coefficients):
    low, upper = (lfilter([c], [1, c - 1], x) for c in coefficients)
    return gains[0] * low + gains[1] * (upper - low) + gains[2] * (x - upper)


def between_points(table, rate, knobs):
    """Gains and coefficients between the points of a table, of as many knobs as it has."""
    table = np.concatenate((table[..., :3], 1 - np.exp(-2 * np.pi * table[..., 3:] / rate)), -1)
    for knob in knobs:
        at = min(int(4 * knob), 3)
        table = table[at] + (4 * knob - at) * (table[at + 1] - table[at])
    return table


def triode_slope(drive, bias, level, clip_low, clip_high, *c):
    return level * drive * sum(k * c[k] * bias ** (k - 1) for k in range(1, 5))


def power_slope(drive, bias):
    c0, c1, d1, d2 = 0.49206388, -2.206259, -0.6478665, 1.3620616
    below = 1 + d1 * bias + d2 * bias ** 2
    return drive * (c1 * below - (c0 + c1 * bias) * (d1 + 2 * d2 * bias)) / below ** 2


def taper(kind, x):
    powers = ([0.104723672082216, 0.015714188195984, -0.250596548961738, 1.10445688471751]
              if kind == 1 else [0.37623838, 0.31467932, 0.16335705, 0.1445363])
    return sum(c * x ** (k + 1) for k, c in enumerate(powers))


def play(stages, rate, tones):
    x = np.zeros(LENGTH)
    x[0] = 1
    dry = x
    for kind, *n in stages:
        n = [float(v) for v in n]
        pole = np.exp(-2 * np.pi * n[0] / rate)
        if kind in ('Peak', 'Band', 'LowPass', 'HighPass', 'LowShelf', 'HighShelf'):
            x = lfilter(*biquad(kind, *n[:3], rate), x)
        elif kind == 'OnePoleHighPass':
            x = lfilter([pole, -pole], [1, -pole], x)
        elif kind == 'OnePoleLowPass':
            x = lfilter([1 - pole], [1, -pole], x)
        elif kind in ('DcBlock', 'DcPole'):
            x = lfilter([1, -1], [1, -(pole if kind == 'DcBlock' else n[0])], x)
        elif kind == 'Knob':
            mix = between_points(np.reshape(n[4:], (5, 5)), rate, n[:1])
            x = three_bands(x, mix[:3], mix[3:])
        elif kind == 'Tone':
            mix = between_points(tones[int(n[0])], rate, np.clip(n[1:4], 0, 1))
            x = three_bands(x, mix[:3], mix[3:])
        elif kind == 'Taper':
            x = x * taper(n[0], n[1])
        elif kind in ('Cabinet', 'AntiAlias'):
            x = np.convolve(x, n[4:])[:len(x)]
        elif kind == 'Gain':
            x = x * n[0]
        elif kind == 'Up':
            x = np.repeat(x, 2)
        elif kind == 'Down':
            x = x[1::2]
        elif kind == 'Triode':
            x = x * triode_slope(*n[:3], *n[4:])
        elif kind == 'PowerTube':
            x = x * power_slope(n[0], n[1]) * n[2]
        elif kind == 'PushPull':
            x = x * (power_slope(n[0], n[1]) + power_slope(n[3], n[1])) * n[2]
        elif kind == 'KeepDry':
            dry = x
        elif kind == 'Blend':
            x = n[0] * n[2] * x + (1 - n[0]) * n[1] * dry
        elif kind != 'Sag':  # which gives way under load only
            sys.exit('unknown stage ' + kind)
    return x


def main():
    tones = tone_tables(sys.argv[1])
    amps = []
    for line in sys.stdin:
        kind, *numbers = line.split()
        if kind == 'amp':
            amps.append((float(numbers[0]), []))
        else:
            amps[-1][1].append((kind, *numbers))
    for rate, stages in amps:
        print(*(float(v).hex() for v in play(stages, rate, tones)))


main()
