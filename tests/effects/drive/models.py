"""The modelled drive pedals as formulas, from the knobs to the sound, without their descriptions.

Reads a line "sound SAMPLES", then a line "taps ..." for the anti-alias filter and a line
"KEY RATE KNOBS" for each pedal to play. Writes the samples of each on a line."""
import os
import sys

import numpy as np
from scipy.signal import lfilter

sys.path.insert(0, os.path.dirname(os.path.dirname(os.path.abspath(__file__))))
import circuit as c

rate, taps = 0, []


def quartic(*powers):
    return lambda k: sum(p * k ** (i + 1) for i, p in enumerate(powers))


T = quartic(0.37623838, 0.31467932, 0.16335705, 0.1445363)
R = quartic(2.11527060954362, -1.83435992861297, 0.941062816522106, -0.221074510317038)
Q = quartic(4.21980554357958, -7.55416888963009, 6.50488331731685, -2.17069664375595)
EIGHT = [0, .15, .25, .5, .65, .75, .9, 1]
NINE = [0, .13, .25, .38, .5, .63, .75, .88, 1]


def K(x): return np.interp(x, [0, .09, .18, .35, .5, .65, .82, .91, 1], NINE)
def rows(x, points, *table): return [np.interp(x, points, row) for row in table]
def gain(db): return 10 ** (db / 20)
def level(v, split, db): return T(v / split) if v < split else gain(db * (v - split) / (1 - split))
def pole(hz): return np.exp(-2 * np.pi * hz / rate)
def dc(x, hz=20): return lfilter([1, -1], [1, -pole(hz)], x)
def hp1(x, hz): return pole(hz) * dc(x, hz)
def lp1(x, hz): return lfilter([1 - pole(hz)], [1, -pole(hz)], x)
def section(kind): return lambda x, *n: lfilter(*c.biquad(kind, *n, rate), x)
def smooth(x, by): return np.convolve(x, by)[:len(x)]
def twice(x, law): return doubled(x, c.made_up(taps), law)
def knee(x, *numbers): return c.soft_knee(x, rate, *numbers)
def saturate(x, knee_at): return x / (knee_at + np.abs(x))
def averaged(x, knee_at): return c.mean(lambda v: saturate(v, knee_at), x)


def doubled(x, first, law):
    global rate
    rate *= 2
    x = smooth(law(smooth(np.repeat(x, 2), first)), taps)[1::2]
    rate /= 2
    return x


peak, low, high, hp2 = map(section, ('Peak', 'LowShelf', 'HighShelf', 'HighPass'))


def moon_shine(x, drive, tone, volume, blend, voicing):
    g, boost, *shelves = rows(
        0.11555556 if drive < .08 else K(drive), EIGHT,
        [0, 18, 22, 27.8, 30, 31, 32.8, 33.8], [0, 4, 6, 8, 10, 12, 12, 12],
        [-24] + [-44] * 7, [110] + [50] * 7, [2] + [2.3] * 7,
        [0, -1, -2.5, -7, -9, -10, -10, -11], [10000] * 6 + [8000, 7700], [2] * 6 + [2.2, 2.2])
    top, top_hz, presence, mid, mid_hz = rows(
        T(tone), EIGHT, [-31, -29, -29, -28, -28, -26, -25, -18], [4000] * 6 + [4600, 6000],
        [2.5] * 4 + [3.5, 3.5, 5, 5], [-6, -3, -2, -.5, 0, 0, 0, 0], [1600, 900, 800] + [600] * 5)
    w = high(low(hp2(dc(x * gain(g)), 0, 20, .7), *shelves[:3]), *shelves[3:])
    if voicing < .5:
        w = twice(w * gain(boost), lambda y: knee(y, 10, -.1, 0, .15848932))
    else:
        w = twice(w, lambda y: knee(y, 10, -.1, .2, .07943282))
    w = dc(peak(high(high(w, top, top_hz, 2), presence, 1000, 1.5), mid, mid_hz, .35))
    w = .25 * peak(w, 2, 2000, 1) + .5 * x if voicing < .5 else .8832 * w + .428 * x
    return -((1 - T(K(blend))) * w * level(volume, .45, 8) + R(K(blend)) * x)


def crayon(x, drive, tone, volume, on, upper):
    g, k, b, shelf = rows(
        K(drive), NINE, [7, 10, 19, 22, 25, 32, 38, 46, 49],
        [0, -.13, -.25, -.38, -.5, -.63, -.75, -1, -1.38],
        [0, -.065, -.125, -.19, -.1, 0, .405, 1, 2], [1, 1, 1, .5, 0, -1, -2, -4, -6])
    w = high(dc(x * gain(g)), -16, 16000, 2.5)
    w = twice(w, lambda y: knee(y, 3.981072, k, b, .07079458, .05, .22))
    if on >= .5 and upper >= .5:
        v = rows(K(tone), np.linspace(0, 1, 5), [-4, -2.4, 0, 2.1, 3.2],
                 [2300, 2000, 1650, 1300, 1100], [3.9, 2.75, 0, -3.4, -5.9])
        w = peak(high(w, v[0], v[1], 3.2), v[2], 280, .5)
        w = .5011872 * low(high(w, 5, 4000, 1.5), -5, 1000, 2)
    else:
        v = rows(K(tone), np.linspace(0, 1, 5), [-8.7, -6.1, -3.8, -2.1, 0],
                 [320, 360, 400, 350, 350], [12.5, 9.5, 6.5, 3.3, 0], [1050, 780, 600, 550, 550])
        w = low(high(w, v[0], v[1], 2), v[2], v[3], 2)
        if on >= .5:
            w = .7498942 * high(hp2(w, 0, 115, .5), 4, 4000, 3)
    w = high(hp1(w, 6.5), shelf, 1500, 2)
    u = .7 * volume
    return (T(2 * u) if volume < .5 else gain(2 * (u - .5) * 12)) * (w + .05 * x)


def three_bands(b, m, t):
    if b <= .25:
        e, off = 4 * b, 2 * abs(m - .5)
        bass = ([6.5 * e - 13 + 2 * off * (1 - e), 10 * e + 30, .3 - .15 * off * (1 - e)]
                if m <= .5 else [6.5 * e - 13 + 8 * off * (1 - e),
                                 10 * e + 30 - 20 * off * (1 - e), .3 - .1 * off * (1 - e)])
    else:
        bass = rows(b, [.25, .5, .75, 1], [-6.5, -.5, 6.5, 11], [30, 30, 50, 40],
                    [.3, .33, .38, .38 - .18 * abs(2 * (m - .5))])
    if m <= .5:
        middle = rows(m, [0, .25, .5], [-13 + 14 * max(0, .25 - b), -7.5, 0],
                      [620 + 800 * max(0, .25 - t), 620, 620], [.3, .265, .23])
    else:
        middle = rows(m, [.5, .75, 1], [1, 7.5, 10 - 6 * max(0, t - .5)], [620, 620, 700],
                      [.23, .23, .3])
    if b > .75 and m > .75 and t < .75:
        for band in bass, middle:
            band[0] -= 2 * (b - .75) + 2 * (m - .75)
    for start, end, db, rise, hz, move in (
            (0, .17, -10, 1, 4000, -700), (.17, .25, -9, 4, 3300, -1800), (.25, .5, -5, 5, 1500, 0),
            (.5, .75, 0, 3, 1500, 0), (.75, .84, 3, 5, 1500, 1300),
            (.84, 1, 8, 2 - 4 * abs(m - .5), 2800, 400)):
        if t <= end:
            e = (t - start) / (end - start)
            return bass, middle, [db + rise * e, hz + move * e, 2]


def angry_charlie(x, drive, b, m, t, volume):
    d = K(drive)
    *wide, top, bottom = rows(
        .53 * T(d / .53) if d <= .53 else .53 + .47 * R((d - .53) / .47), EIGHT,
        [0, 21, 26, 35, 40, 43, 49.5, 56], [1000] * 4 + [1050, 1050, 1080, 1100],
        [.14, .14, .1, .065, .05, .04, .03, .02], [-18] + [1] * 7,
        [0, -.5, -1, -2, -3, -4, -6, -13])
    w = low(high(peak(hp2(x, 0, 20, .7), *wide), top, 4000, 1.7), bottom, 70, 3.5)
    w = twice(peak(w, 2, 4200, 1),
              lambda y: high(knee(y, 11.220184, 0, 0, .07943282), -28, 10000, 1.8))
    bass, middle, treble = three_bands(K(b), K(m), K(t))
    w = dc(high(w, -2, 2500, 2.3))
    return level(volume, .5, 9) * high(peak(peak(w, *bass), *middle), *treble)


def super_bolt(x, drive, tone, volume, switch):
    d, t = K(drive), K(tone)
    g, one, one_hz, two, two_hz = rows(
        d, [0, .15, .25, .35, .5, .65, .75, .85, 1],
        [-92, 0, 4.5, 7.5, 10.5, 13, 14.2, 15.5, 16.8], [11, 11, 8.5, 6.5, 4.3, 2.1, 1, 0, -.2],
        [1600] * 2 + [1500] * 7, [-4, -4, -5.5, -5.5, -6.5, -7, -7, -6.8, -7.5],
        [12000] * 3 + [11000] * 4 + [10200, 10000])
    u = 2 * (d - .5)
    second, out, shelf_a, shelf_2 = ((12 * d - 9, -7 - 12 * d, -23.5, 0) if d <= .5 else
                                     (12 * Q(u) - 3, -13 - u, -13 * u - 23.5, -5 * Q(u)))
    treble, tone_out = rows(t, [0, .25, .38, .5, .63, .75, 1], [-8, -3, -1.5, 0, 4, 5, 6],
                            [2, 1.5, 1, 0, -1.5, -2, -3])
    shelf_c = rows(.2 + .2 * t if t <= .25 else t, [.2, .25, .35, .5, .65, .75, .85, 1],
                   [-4.75, -3.5, -2.2, -1, -.35, 0, .27, .57], [290, 240, 190, 140, 140, 95, 95, 95])
    w = -x * gain(g + 20 + 6.5 * (switch > .5)) * gain(6 * max(0, t - .5))
    w = high(high(low(hp2(w, 0, 24, .7), -20, 55, 2.3), one, one_hz, 2.3), two, two_hz, 2.3)
    w = hp1(twice(w, lambda y: knee(y, 1, .5, 0, 1)), 19) * gain(second)
    w = twice(w, lambda y: high(knee(y, 1, .2, 0, 1), shelf_2, 10000, 3.5)) * gain(out)
    w = high(hp1(high(high(w, *shelf_c, 2), treble, 2000, 4), 60), shelf_a, 10000, 2)
    w = high(high(peak(peak(w, 3, 120, 2), -4, 80, 4), 2, 5000, 4), -2, 10000, 4)
    return level(volume, .5, 12) * gain(tone_out) * dc(w)


def shred_master(x, drive, bass, contour, treble, volume):
    w = twice(hp1(x * c.taper(1, drive), 154),
              lambda y: c.mean(lambda v: c.diodes(v, 3, 1, 0, .5, -.14147711, .0011872788,
                                                  .2602066, -.0825595), y))
    w = peak(peak(lfilter([1, -1], [1, -.997], w), 18 * bass - 9, 120, 1), 18 * treble - 9, 3500, 1)
    return .3 * T(volume) * peak(peak(w, -6, 500, 1), -9 * contour, 1000, 1)


def fuzz_factory(x, volume, drive, tone, mix, octave):
    assert octave == 0, 'the pitch engine has no formula'
    bands = c.between_points(np.array([
        [.042167999, .042167999, 0, 90, 630], [.042125002, .042125002, .02, 50, 830],
        [.037057001, .129057, .145057, 470, 1570], [.036754999, .74875498, .68475503, 600, 1220],
        [.030262001, 1, 1, 590, 2210]]), rate, [drive])
    w = twice(.5 * c.three_bands(hp1(x, 20), bands[:3], bands[3:]), lambda y: c.mean(lambda v: c.steep_clipper(v, 1), y))
    w = high(lp1(hp1(w, 60), 3000), 12 * tone - 12, 1500, .7)
    return .3 * T(volume) * (mix * w + (1 - mix) * x)


def fuzz_circuit(x, kind, k):
    if kind == 0:
        w = dc(lp1(low(x * gain(14 * k + 12), -20, 55, 2.15), 3000))
        w = twice(w, lambda y: averaged(
            c.bias_shift(y, rate, gain(14 * R(k)), 1.5, .15 * T(k) + .1), .1))
        return .9 * low(.8 * saturate(dc(w) * gain(6 * k + 6), 1), -30, 115, 2)
    if kind == 1:
        w = twice(lp1(hp2(dc(x), -12, 150, .7), 1200),
                  lambda y: high(.5 * averaged(y * gain(34 * T(k) + 40) + .05, 1), -3, 500, 4))
        return dc(peak(w, -6, 1000, 1))
    if kind in (2, 3):
        hz, weight, offset = (5000, 1, -.1) if kind == 2 else (3000, 1.6352, 0)
        w = twice(lp1(hp1(x, 20), (1 - T(k)) * 2000 + hz),
                  lambda y: c.shifted_clipper(y, rate, gain(15 * T(k)), weight, offset))
        w = .7 * saturate(hp1(w, 31) * gain(19.5 * k - 5), .1)
        return peak(w, 5, 3500, .7) if kind == 2 else w
    if kind == 4:
        w = peak(low(x, -24, 300, 1.5), 20 * k, 2500 - 1900 * k, .2 * k + .1)
        w = peak(high(w, -18 * k, 9000, 2), 12 * k, 160 - 60 * k, .28 * k + .2)
        w = twice(w * gain(20 * k + 30), lambda y: np.clip(.6 * averaged(y, 1), -.5, .5))
        return .6309574 * hp1(w, 30)
    return x


def fuzz_modeler(x, octave, modern, fuzz, blend, kind, on, *rest):
    assert not (octave and modern), 'the pitch engine has no formula'
    bands, (mix, volume) = [24 * v - 12 for v in rest[:5]], rest[5:]
    w = fuzz_circuit(x, round(10 * kind), fuzz)
    if octave:
        rectified = low(hp1(doubled(w, taps, lambda y: 4 * y * y), 31), 6, 150, 4)
        w = w + 2 * blend * rectified if blend < .5 else (2 - 2 * blend) * w + rectified
    w = x + on * 2 * mix * w if mix <= .5 else (2 - 2 * mix) * x + on * w
    w = peak(peak(low(w, bands[0], 600, 4), bands[1], 100, 1), bands[2], 400, 1.5)
    return T(volume) * high(peak(w, bands[3], 2000, 1.5), bands[4], 2000, 4)


PEDALS = {'Ulvo2.MoonShineV2': moon_shine, 'Ulvo2.Crayon': crayon,
          'Ulvo2.AngryCharlieV3': angry_charlie, 'Ulvo2.SuperBoltV2': super_bolt,
          'VANTLE.ShredMaster': shred_master, 'Ulvo2.FuzzFactory': fuzz_factory,
          'Ulvo2.FuzzModeler': fuzz_modeler}

for key, *numbers in map(str.split, filter(str.strip, sys.stdin)):
    if key == 'sound':
        sound = np.concatenate((np.zeros(c.SILENCE), [float.fromhex(n) for n in numbers]))
    elif key == 'taps':
        taps = [float(n) for n in numbers]
    else:
        rate, *knobs = map(float, numbers)
        print(*(float(v).hex() for v in PEDALS[key](sound, *knobs)[c.SILENCE:]))
