"""What an amplifier or a pedal makes of a sound, calculated from its stages one after the other.

Reads a line "sound SAMPLES" from the standard input, then the circuits that play it: a line
"circuit RATE", then a line for each stage that runs, with its numbers. Writes the samples of each
answer on a line. The filters follow the published formulas (Audio EQ Cookbook); the shelves' slope
counts a quarter, as everywhere in the program."""
import re
import sys
from itertools import accumulate

import numpy as np
from scipy.signal import deconvolve, lfilter

SILENCE = 16384  # until what curves add to silence has settled


def tone_tables(file):
    numbers = re.findall(r'-?\d+\.?\d*(?:e-?\d+)?(?=f)', open(file).read())
    return np.array([float(n) for n in numbers]).reshape(-1, 5, 5, 5, 5)


def biquad(kind, db, hz, shape, rate):
    a, w = 10 ** (db / 40), 2 * np.pi * min(hz / rate, 0.49)  # beyond, they would be unstable
    c, alpha = np.cos(w), np.sin(w) / (2 * shape)
    if kind == 'Peak':
        return [1 + alpha * a, -2 * c, 1 - alpha * a], [1 + alpha / a, -2 * c, 1 - alpha / a]
    if kind == 'BandPass':
        return [alpha, 0, -alpha], [1 + alpha, -2 * c, 1 - alpha]
    if kind in ('LowPass', 'HighPass'):
        s = 1 if kind == 'LowPass' else -1
        return (a * (1 - s * c) * np.array([0.5, s, 0.5]), [1 + alpha, -2 * c, 1 - alpha])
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


def value(curve, x):
    return curve(x)


def mean(curve, x):
    """The mean of a curve on the way from each sample to the next. Between all the samples, and
    some knots where they are rare, it is integrated by Gauss and Legendre."""
    rare = np.geomspace(1e-7, 1e5, 2000)
    knots = np.unique(np.concatenate((x, rare, -rare)))
    knots = knots[(knots >= x.min()) & (knots <= x.max())]
    middle, half = (knots[1:] + knots[:-1]) / 2, np.diff(knots) / 2
    points = zip(*np.polynomial.legendre.leggauss(3))
    steps = half * sum(weight * curve(middle + half * at) for at, weight in points)
    integral = np.concatenate(([0], np.cumsum(steps)))[np.searchsorted(knots, x)]
    way = np.diff(x, prepend=x[0])
    near = np.abs(way) < 1e-7 * (1e-3 + np.abs(x))
    return np.where(near, curve(x - way / 2),
                    np.diff(integral, prepend=integral[0]) / np.where(near, 1, way))


def triode(x, drive, bias, level, _, clip_low, clip_high, *c):
    t = np.clip(drive * x + bias, clip_low, clip_high)
    return level * (np.polyval(c[::-1], t) - np.polyval(c[::-1], bias))


TRIODES = [  # clip low, clip high, coefficients
    (-0.61768, 0.83328, 0.47988397, -1.7458496, -1.4632617, 0.82414556, 1.0662631),
    (-0.6325, 0.7511, 0.4, -1.5, -1.2, 0.884, 1.066),
    (-0.4534, 0.4966, 0.35, -1.3, -1.1, 1.8, 2.166),
    (-0.6325, 0.5811, 0.3283, -1.6255, -1.1569, 1.414, 1.5058),
    (-0.55, 0.615, 0.3644, -2.4161, -2.0323, 2.1801, 2.6783)]
POWER_TUBES = [  # clip low, clip high, c0, c1, d1, d2
    (-1, 1, 0.492, -2.2, -0.6479, 1.662),
    (-0.60028, 1, 0.49206388, -2.206259, -0.6478665, 1.3620616),
    (-1, 1, 0.492, -2.2, -0.6479, 1.962),
    (-1, 1, 0.492, -2.2, -0.6479, 3.162),
    (-1.2, 0.9, -0.2566, -1.8153, 0.1939, 0.9222),
    (-1.1, 1.2, 0.1495, -1.6134, -0.1947, 0.7305)]


def power_tube(x, drive, bias, row=1):
    clip_low, clip_high, c0, c1, d1, d2 = POWER_TUBES[int(row)]
    t = np.clip(drive * x + bias, clip_low, clip_high)
    return (c0 + c1 * t) / (1 + d1 * t + d2 * t * t)


def diodes(x, drive, level, *numbers):
    n0, n1, n2, d0, d1, d2 = numbers[-6:]
    a = np.abs(drive * x)
    return level * np.sign(x) * (n0 + n1 * a + n2 * a * a) / (d0 + d1 * a + d2 * a * a)


def steep_clipper(x, gain, *_):
    right = np.polyval([-46.857422, -4.6844487, -1.4908569, -0.0012840093], x) / np.polyval(
        [1, 0.3452147, 0.031581562, 0.0015523516], x)
    left = np.polyval([29.80555, 1.9507203, 0.04233512, 0.0002977401], x) / np.polyval(
        [1, 0.06514285, 0.0014031287, 0.000009738695], x)
    return np.clip(gain * np.where(x >= -0.0178, right, left), -1.51145562397485, 0.96146929233696)


def envelope(x, rate, attack=0.001, release=0.001):
    up, down = (float(1 - np.exp(-1 / (rate * seconds))) for seconds in (attack, release))
    if up == down:
        return lfilter([up], [1, up - 1], np.abs(x))
    steps = accumulate(np.abs(x).tolist(), lambda e, a: e + (a - e) * (up if a > e else down),
                       initial=0.0)
    return np.array(list(steps)[1:])


def knee(y):
    over = np.maximum(np.abs(y) - 0.9, 0)
    return np.where(over > 0, np.sign(y) * (0.9 + over * 0.70794576 / (1 + 5 * over)), y)


def soft_knee(x, rate, drive, feedback, offset, level, *times, bend=mean):
    y = drive * x
    return level * bend(knee, y + feedback * envelope(y, rate, *times) + offset)


def round_clipper(x, top, bottom, *_):
    ceiling = np.where(x >= 0, top, -bottom)
    return ceiling * (1 - 1 / np.polyval([1, 1, 1], x / ceiling))


def bias_shift(x, rate, drive, weight, offset):
    e = weight * envelope(x * drive, rate)
    return x * drive + e / (e + 1) + offset


def transistors(x):
    x = np.clip(x, -0.384, 0.32)
    up = (0.010609055 * x + 0.00053892646 + 0.16036814 * x ** 2) / (
        x ** 2 - 0.064329445 * x + 0.021353107) - 0.010464087
    down = (0.13065125 * x + 0.0019958173 + 0.014036515 * x ** 2) / (
        x ** 2 + 0.2027096 * x + 0.13508347)
    return np.where(x >= 0, up, down)


def shifted_clipper(x, rate, *numbers, bend=mean):
    return bend(transistors, bias_shift(x, rate, *numbers))


def germanium(x):
    v = np.clip(x, -0.0297, 0.03)
    return np.where(v >= 0, (0.001954424 * v - 0.0047656572 * v**2)
                    / (v**2 - 0.0048186826 * v + 0.001343147),
                    (0.0013227719 * v - 0.00038257623 * v**2)
                    / (v**2 + 0.006007706 * v + 0.00088650425))


def choking(x, centre):
    v = np.clip(x, -0.0193, 0.0149)
    y = np.where(v >= 0, (0.00066042907 * v + 0.03688393 * v**2)
                 / (v**2 - 0.0047028214 * v + 0.00010563006),
                 (0.0009289153 * v + 0.0422018 * v**2)
                 / (v**2 + 0.001707798 * v + 0.00014530998))
    return np.clip(y, centre - 0.05, centre + 0.05)


def pedal_clipper(x, drive, bias, level, kind, rate):
    x = drive * x
    if kind == 0:
        return -mean(lambda v: triode(v, 1, bias, level, 0, *TRIODES[0]), x)
    if kind == 4:
        share = 1 - np.exp(-1 / (rate * 0.003))
        db = 20 * np.log10(lfilter([share], [1, share - 1], np.abs(x)) + 1e-8)
        centre = np.where(db < 0, 0.01 - 0.00081366964 * np.maximum(db + 36.87, 0), 0)
        before = np.roll(x, 1)
        y = sum(weight * choking(v + bias, centre) / 6
                for weight, v in ((1, before), (4, (before + x) / 2), (1, x)))
        return level * (y - choking(bias, centre))
    curve = germanium if kind == 2 else lambda v: diodes(
        np.clip(v, -1, 1), 1, 1, 0, 0.5, -0.14147711, 0.0011872788, 0.2602066, -0.0825595)
    return level * (mean(curve, x + bias) - curve(bias))


def sag(x, rate, attack, release, threshold, ratio):
    up, down = (float(1 - np.exp(-1 / (rate * seconds))) for seconds in (attack, release))
    loud = np.abs(x)
    loud[:SILENCE] = 0  # the curves before it had to settle

    def follow(e, level):
        e -= e * down
        return e + max(level - e, 0) * up
    e = np.maximum(list(accumulate(loud.tolist(), follow, initial=0.0))[1:], threshold)
    return x * (threshold + (e - threshold) / ratio) / e


def gate(x, threshold, rate):
    share = 1 - np.exp(-2 * np.pi * 30 / rate)
    return x * lfilter([share], [1, share - 1], np.abs(x) >= threshold)


CURVES = {
    'Triode': triode,
    'PowerTube': lambda x, drive, bias, level, _: level * power_tube(x, drive, bias),
    'PushPull': lambda x, drive, bias, level, other: level * (
        power_tube(x, drive, bias) - power_tube(x, -other, bias)),
    'Tube': lambda x, drive, bias, level, row: triode(x, drive, bias, level, 0, *TRIODES[int(row)]),
    'PowerTubes': lambda x, drive, bias, row, pair: (
        power_tube(x, drive, bias, row) - power_tube(x, -drive * pair, bias, row)),
    'Diodes': diodes,
    'SteepClipper': steep_clipper,
    'Limit': lambda x, peak, *_: np.clip(x, -peak, peak),
    'RoundClipper': round_clipper,
    'Offset': lambda x, offset, *_: x + offset,
    'Rectifier': lambda x, *_: np.abs(x),
    'Squarer': lambda x, gain, *_: gain * x * x,
}


def taper(kind, x):
    powers = {1: [0.104723672082216, 0.015714188195984, -0.250596548961738, 1.10445688471751],
              6: [1]}.get(kind, [0.37623838, 0.31467932, 0.16335705, 0.1445363])
    return sum(c * x ** (k + 1) for k, c in enumerate(powers))


MEANS = ('Triode', 'PowerTube', 'PushPull', 'Tube', 'PowerTubes', 'Diodes', 'SteepClipper',
         'RoundClipper', 'SoftKnee', 'ShiftedClipper', 'PedalClipper')


def made_up(taps, share=1.0):
    """The anti-alias filter that makes up for a curve's mean: that is a filter too, which divides
    out. It is silent at the Nyquist frequency, and gives back a share of the highs."""
    taps = deconvolve(taps, [0.5, 0.5])[0]
    highest = (-1.0) ** np.arange(len(taps))
    taps = taps - highest * np.mean(highest * taps)
    return taps + (1 - share) / 8 * np.convolve(taps, [1, -2, 1])[1:-1]


def averaged(kinds):
    """The curves that give their mean, by index, and what the filters around them make up for."""
    curves, shares = set(), {}
    for first in (i + 1 for i, kind in enumerate(kinds) if kind == 'Up'):
        between = kinds[first:kinds.index('Down', first)]
        if between[0] != 'AntiAlias' or {'Path', 'Rectifier'} & set(between):
            continue
        found = [first + i for i, kind in enumerate(between) if kind in MEANS]
        if found:
            curves |= {found[0], found[-1]}
            curves |= {first + i for i, kind in enumerate(between) if kind == 'KeepDry'}
            shares[first] = 1.0
        if len(found) > 1:
            shares[first + between.index('AntiAlias', 1)] = 0.66
    return curves, shares


def play(stages, rate, tones, sound):
    curves, shares = averaged([stage[0] for stage in stages])
    x = dry = np.concatenate((np.zeros(SILENCE), sound))
    forks = []  # for each open set of paths: its input, the dry sound, the sum so far
    for i, (kind, *n) in enumerate(stages):
        n = [float(v) for v in n]
        bend = mean if i in curves else value
        pole = np.exp(-2 * np.pi * n[0] / rate)
        if kind in ('Peak', 'BandPass', 'LowPass', 'HighPass', 'LowShelf', 'HighShelf'):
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
        elif kind == 'KnobBeside':
            mix = between_points(np.reshape(n[4:], (5, 5)), rate, n[:1])
            x = x + three_bands(dry, mix[:3], mix[3:])
        elif kind == 'Tone':
            mix = between_points(tones[int(n[0])], rate, np.clip(n[1:4], 0, 1))
            x = three_bands(x, mix[:3], mix[3:])
        elif kind == 'Taper':
            x = x * taper(n[0], n[1])
        elif kind in ('Cabinet', 'AntiAlias'):
            taps = made_up(n[4:], shares[i]) if i in shares else n[4:]
            x = np.convolve(x, taps)[:len(x)]
        elif kind == 'Gain':
            x = x * n[0]
        elif kind == 'Up':
            x = np.repeat(x, 2)
            rate *= 2
        elif kind == 'Down':
            x = x[1::2]
            rate /= 2
        elif kind in CURVES:
            x = bend(lambda v: CURVES[kind](v, *n), x)
        elif kind == 'ShiftedClipper':
            x = shifted_clipper(x, rate, *n[:3], bend=bend)
        elif kind == 'BiasShift':
            x = bias_shift(x, rate, *n[:3])
        elif kind == 'SoftKnee':
            x = soft_knee(x, rate, *n, bend=bend)
        elif kind == 'Fork':
            forks.append([x, dry, 0 * x])
        elif kind == 'Path':  # comes after its stages
            forks[-1][2] += n[0] * x
            x = forks[-1][0]
        elif kind == 'Paths':
            _, dry, x = forks.pop()
        elif kind == 'PedalClipper':
            x = pedal_clipper(x, *n[:4], rate)
        elif kind == 'Gate':
            x = gate(x, n[0], rate)
        elif kind == 'Mix':
            x = n[0] * x + n[1] * dry
        elif kind == 'KeepDry':
            dry = bend(lambda v: v, x)
        elif kind == 'Blend':
            x = n[0] * n[2] * x + (1 - n[0]) * n[1] * dry
        elif kind == 'Sag':
            x = sag(x, rate, *n)
        else:
            sys.exit('unknown stage ' + kind)
    return x[SILENCE:]


def main():
    tones = tone_tables(sys.argv[1])
    circuits, sound = [], []
    for line in filter(str.strip, sys.stdin):
        kind, *numbers = line.split()
        if kind == 'sound':
            sound = [float.fromhex(n) for n in numbers]
        elif kind == 'circuit':
            circuits.append((float(numbers[0]), []))
        else:
            circuits[-1][1].append((kind, *numbers))
    for rate, stages in circuits:
        print(*(float(v).hex() for v in play(stages, rate, tones, sound)))


if __name__ == '__main__':
    main()
