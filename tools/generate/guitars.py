#!/usr/bin/env python3
"""Makes src/effects/pitch/guitar/guitarTables.inc: the spectra of twenty guitars at three pickup
positions, from where their pickups sit and how their coils resonate, with two sets of tone each.

    tools/generate/guitars.py > src/effects/pitch/guitar/guitarTables.inc

It stops if two guitars sound alike, or a bridge is darker than its neck.
"""
import itertools

import numpy as np
from scipy.optimize import brentq

BINS = np.arange(2048)
HZ = np.maximum(BINS, 0.5) * 44100.0 / 4096
OCTAVES = np.log2(HZ)
KNOTS = sorted({0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 15, 17, 19, 21, 24, 27, 29, 1000, 1400, 2047}
               | {round(32 * 2 ** (i / 6.25)) for i in range(31)})
OPEN_HZ = (82.41, 110.0, 146.83, 196.0, 246.94, 329.63)
NECK, MIDDLE, BRIDGE = range(3)

# scale, pickups from the saddle (mm; no middle: both others at once), two coils, their peak (Hz, dB)
STRAT = (648, (162, 98, 41), False, 3700, 6)
TELE = (648, (162, None, 33), False, 3600, 6)
JAZZ = (648, (165, None, 60), False, 3000, 5)
PAUL = (628, (152, None, 45), True, 2800, 4)
GRETSCH = (625, (145, None, 52), True, 4500, 5)


def modern(scale, peak_hz):
    return (scale, (144, None, 44), True, peak_hz, 3)


# name, build, gain in dB of sets A and B at the neck, the middle and the bridge
GUITARS = [
    ("Suhr Strat", STRAT, (-10.22, -8.89, -10.22, -8.00, -8.45, -8.00)),
    ("Suhr DV Pro", modern(648, 2700), (-3.11, -5.34, -2.67, -5.34, -2.67, -7.11)),
    ("LP 57'", PAUL, (-5.34, -7.56, -6.67, -7.56, -4.00, -7.56)),
    ("StarPlayerTV", (648, (155, None, 46), True, 3200, 4), (-4.53, -6.13, -7.73, -6.40, -8.27, -7.47)),
    ("ESP eclipse", modern(635, 2300), (-5.87, -4.80, -6.40, -5.33, -5.87, -4.53)),
    ("ESP horizon", modern(648, 2200), (-4.80, -5.33, -4.80, -6.13, -3.73, -4.80)),
    ("Strat Halvik", STRAT, (-4.27, -4.80, -4.27, -4.80, -4.00, -2.67)),
    ("Strat Rosewood", STRAT, (-3.73, -2.93, -2.93, -2.93, -2.67, -1.87)),
    ("Strat Sunburst", STRAT, (-5.34, -1.33, -5.34, -2.22, -4.44, -0.89)),
    ("Tele 52", TELE, (-5.34, -0.89, -5.34, -0.89, -5.34, -0.89)),
    ("ES335 1963", PAUL, (-3.73, -7.47, -8.00, -7.47, -6.67, -7.47)),
    ("ES335 CS", PAUL, (-2.67, -5.78, -2.22, -5.78, -3.56, -2.22)),
    ("Gretsch G6122", GRETSCH, (-5.78, -10.22, -6.67, -10.67, -7.56, -7.11)),
    ("Jackson RR", modern(648, 2100), (-2.67, -6.22, -2.67, -6.22, -2.67, -6.22)),
    ("Twave", (648, (158, None, 38), False, 3300, 5), (-6.67, -10.22, -4.89, -10.22, -3.56, -8.09)),
    ("Jazzmaster", JAZZ, (-6.93, -9.07, -8.00, -6.93, -6.93, -6.93)),
    ("Musicman", modern(648, 2600), (-8.27, -7.20, -7.47, -6.40, -8.80, -5.60)),
    ("PRS24 CS", modern(635, 2500), (-8.53, -8.27, -8.80, -8.27, -8.80, -6.93)),
    ("PRS22 CS", (635, (152, None, 44), True, 2600, 3), (-0.05, -0.76, 0.50, -1.25, -1.25, 0.70)),
    ("Strat KXR2", STRAT, (0.00, -2.20, 0.00, -1.00, 0.90, -0.80)),
]

# Known values, by (guitar, pickup): the highest bin and its magnitude, other bins, tone sets.
PEAKS = {(0, NECK): (27, 133.0), (2, NECK): (15, 283.0), (19, BRIDGE): (29, 12.1)}
VALUES = {(0, NECK): {0: 25.1, 1: 28.1, 2: 26.0, 3: 23.9, 4: 22.5, 1000: 0.609, 2047: 0.085}}
TONES = {(0, NECK): ((2.22, 0.74, -2.67, 1.78, 4.44), (1.33, 1.48, -0.89, -1.78, 0.89))}

# Set A is round and set B has more bite: 1760 Hz, 4 kHz shelf, 880 Hz, 440 Hz, 220 Hz shelf.
VOICINGS = np.array([(-0.5, -0.5, -0.5, 0.5, 1.0), (1.5, 1.5, 0.0, -1.0, -1.0)])
# The level of an analysis of a guitar that is played at a good level, as level_db tells it.
TYPICAL_DB = 26.0


def decibels(gain):
    return 20 * np.log10(gain)


def bell(hz, octaves):
    return np.exp(-(((OCTAVES - np.log2(hz)) / octaves) ** 2))


THIRDS = np.exp(-(((OCTAVES[:, None] - OCTAVES) / 0.2) ** 2)) / HZ
THIRDS /= THIRDS.sum(axis=1, keepdims=True)


def pickup_db(build, distance):
    """What a pickup hears of all strings, smoothed to thirds of an octave."""
    scale, _, two_coils, peak_hz, peak_db = build
    power = 0.0
    for open_hz in OPEN_HZ:
        heard = np.sin(np.pi * HZ * distance / (scale * open_hz)) ** 2 + 0.1  # gaps are never empty
        power += heard * (np.cos(np.pi * HZ * 18 / (2 * scale * open_hz)) ** 2 if two_coils else 1)
    x, q = HZ / peak_hz, 10 ** (peak_db / 20)
    power /= (1 - x**2) ** 2 + (x / q) ** 2
    # Partials fall by 6 dB an octave, and by 12 more above 4 kHz; below the low E there are none.
    power /= (1 + (HZ / 260) ** 2) * (1 + (HZ / 4000) ** 4) * (1 + (85 / HZ) ** 8)
    return 10 * np.log10(THIRDS @ power)


def spectrum_db(build, pickup):
    neck, middle, bridge = build[1]
    if pickup == MIDDLE and middle is None:
        both = 0.5 * (pickup_db(build, neck) + pickup_db(build, bridge))
        db = both - 2 * bell(600, 0.7) + 2 / (1 + (4000 / HZ) ** 2)
    else:
        db = pickup_db(build, build[1][pickup])
    # An analysis has a floor: the thump of the pick below the strings, and noise above them.
    thump = 10 ** -1.45 / (1 + (HZ / 90) ** 4)
    noise = 10 ** -4.7 * np.maximum(BINS / 1000, 1) ** -5.5
    return 10 * np.log10(10 ** ((db - db.max()) / 10) + thump + noise)


def tone_db(gains):
    """The five bands, as their analogue prototypes."""
    def peak(db, hz):
        s, a = 1j * HZ / hz, 10 ** (db / 40)
        return (s * s + s * a / 0.7 + 1) / (s * s + s / (a * 0.7) + 1)

    def shelf(db, s, slope):
        a = 10 ** (db / 40)
        damping = np.sqrt(a * ((a + 1 / a) * (1 / slope - 1) + 2))
        return a * (s * s + damping * s + a) / (a * s * s + damping * s + 1)

    return decibels(abs(peak(gains[0], 1760) * shelf(gains[1], 4000 / (1j * HZ), 2) * peak(gains[2], 880)
                        * peak(gains[3], 440) * shelf(gains[4], 1j * HZ / 220, 1)))


def level_db(db):
    """Weighed as the notes that are played lie: mostly low."""
    weights = (HZ > 80) / (1 + HZ / 400)
    return 10 * np.log10(np.average(10 ** (db / 10), weights=weights))


def distance_db(one, other):
    band = (HZ >= 250) & (HZ <= 2500)
    apart = (one - other)[band]
    return min(np.sqrt(np.cov(apart, aweights=w, ddof=0)) for w in (None, 1 / HZ[band]))


def with_peak(db, peak):
    """Raised around this bin until it is the highest."""
    k = peak[0]
    while db.argmax() != k:
        db = db + 0.1 * np.exp(-abs(OCTAVES - OCTAVES[k]) / 0.4)
    return db - db[k] + decibels(peak[1])


def voice(index, pickup, wood):
    """The spectrum in dB and both sets of tone."""
    _, build, gains = GUITARS[index]
    db = spectrum_db(build, pickup) + wood
    after = np.array(gains[2 * pickup:2 * pickup + 2]) + decibels(gain(index))
    key = (index, pickup)
    if key in PEAKS:
        db = with_peak(db, PEAKS[key])
    else:
        db += TYPICAL_DB - np.mean([level_db(db + tone_db(v)) + a for v, a in zip(VOICINGS, after)])
    if key in VALUES:
        bins = [0, 1, 2, 3, 4, 8, 500, 1000, 2047]
        db += np.interp(BINS, bins, [decibels(VALUES[key][k]) - db[k] if k in VALUES[key] else 0 for k in bins])
    return np.interp(BINS, KNOTS, db[KNOTS]), TONES.get(key) or [levelled(db + a, v) for v, a in zip(VOICINGS, after)]


def levelled(db, voicing):
    """All five bands move together until the model is within 1.5 dB of a typical guitar."""
    def excess(offset):
        return level_db(db + tone_db(voicing + offset)) - TYPICAL_DB

    allowed = np.clip(excess(0.0), -1.5, 1.5)
    return voicing + brentq(lambda offset: excess(offset) - allowed, -12, 12)


def gain(index):
    return 1.0 if index < 3 else 3.16


def all_voices():
    """Each guitar gets three broad resonances of its wood, drawn until it is like no other."""
    random, guitars = np.random.default_rng(1), []
    for index in range(len(GUITARS)):
        for attempt in itertools.count():
            depth = 1.5 + 0.05 * attempt
            wood = sum(random.uniform(-depth, depth) * bell(hz * 2 ** random.uniform(-0.4, 0.4), 0.45)
                       for hz in (420, 900, 1800))
            voices = [voice(index, pickup, wood) for pickup in range(3)]
            if all(distance_db(voices[p][0], other[p][0]) >= 1.3 for other in guitars for p in range(3)):
                break
        tilt = [db[(HZ > 1000) & (HZ < 4000)].mean() - db[(HZ > 80) & (HZ < 400)].mean() for db, _ in voices]
        assert tilt[BRIDGE] > tilt[NECK] + 2, GUITARS[index][0]
        guitars.append(voices)
    return guitars


def listed(values):
    return "{" + ", ".join(f"{value:.2f}f" for value in values) + "}"


print("// Made by tools/generate/guitars.py; don't edit.")
print("// clang-format off")
print(f"constexpr int kKnotBins[] = {{{', '.join(map(str, KNOTS))}}};")
print("constexpr GuitarModelRecord kModels[] = {")
for index, voices in enumerate(all_voices()):
    name, _, gains = GUITARS[index]
    for pickup, (db, tones) in enumerate(voices):
        print(f'{{L"{name}", {gain(index)}f, {listed(gains[2 * pickup:2 * pickup + 2])}, '
              f"{{{{{listed(tones[0])}, {listed(tones[1])}}}}},\n {listed(db[KNOTS])}}},")
print("};")
print("// clang-format on")
