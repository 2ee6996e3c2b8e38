#!/usr/bin/env python3
"""Measures the responses that the program `cabinets` prints, against those of real cabinets.

    build/bin/cabinets | tools/inspect/cabinets/measure.py [--plot DIRECTORY]

Levels are third octaves in dB of their mean from 200 to 1000 Hz; * marks what lies outside the span
of nine real ones in ten. Then: corners (10 dB down), slope from 5 to 10 kHz, fine structure, time
until 10, 20 and 30 dB of the energy are gone, level, and the nearest neighbour.
"""
import os
import sys

import numpy as np

BANDS = [50, 63, 80, 100, 125, 160, 200, 250, 315, 400, 500, 630, 800, 1000, 1250, 1600, 2000, 2500,
         3150, 4000, 5000, 6300, 8000, 10000, 12500]
LOW = [-33, -19, -8, -3, 1, 3, 3, 1, 0, -2, -5, -3, -3, -5, -4, -7, -4, -2, -3, -3, -6, -14, -29, -32,
       -40]
MIDDLE = [-17, -9, -1, 6, 8, 6, 4, 2, 1, -1, -3, 0, -1, -2, -1, -1, 1, 2, 1, 2, -1, -9, -22, -25, -32]
HIGH = [-6, -2, 4, 9, 10, 8, 5, 4, 2, 1, 0, 1, 1, 1, 1, 1, 3, 5, 4, 4, 2, -4, -13, -16, -20]
RATE = 44100
SIZE = 1 << 15
HZ = np.fft.rfftfreq(SIZE, 1 / RATE)


def smooth(power, centres, octaves):
    """The mean power around each centre, in dB."""
    total = np.concatenate([[0], np.cumsum(power)])
    below, above = (np.searchsorted(HZ, centres * 2 ** (s * octaves / 2)) for s in (-1, 1))
    return 10 * np.log10((total[above] - total[below]) / np.maximum(above - below, 1) + 1e-12)


class Measured:
    def __init__(self, line):
        self.name, *samples = line.split()
        taps = np.array(samples, float)
        power = np.abs(np.fft.rfft(taps, SIZE)) ** 2
        self.bands = smooth(power, np.array(BANDS), 1 / 3)
        self.level = self.bands[6:14].mean()
        self.bands -= self.level
        self.fine_hz = 50 * 2 ** (np.arange(12 * 8.3) / 12)
        self.fine = smooth(power, self.fine_hz, 1 / 12) - self.level
        heard = (self.fine_hz > 200) & (self.fine_hz < 5000)
        around = smooth(power, self.fine_hz, 1) - self.level
        self.structure = np.std((self.fine - around)[heard])
        up = np.nonzero(smooth(power, self.fine_hz, 1 / 3) - self.level > -10)[0]
        self.corners = self.fine_hz[up[0]], self.fine_hz[up[-1]]
        left = np.cumsum(taps[::-1] ** 2)[::-1]
        self.decay = [1000 * np.argmax(left < left[0] / 10**d) / RATE for d in (1, 2, 3)]

    def print(self, nearest):
        cells = [f"{b:4.0f}{'*' if b < lo - 0.5 or b > hi + 0.5 else ' '}"
                 for b, lo, hi in zip(self.bands, LOW, HIGH)]
        slope = self.bands[23] - self.bands[20]
        print(f"{self.name:8}" + "".join(cells), f"{self.corners[0]:3.0f} {self.corners[1]:5.0f}",
              f"{slope:4.0f} {self.structure:4.1f}", "%4.1f %4.1f %4.1f" % tuple(self.decay),
              f"{self.level:5.1f}", nearest)


def distances(all_measured):
    """How far apart third octaves lie from 80 Hz to 8 kHz, level aside: RMS in dB."""
    bands = np.array([m.bands[2:23] for m in all_measured])
    bands -= bands.mean(axis=1, keepdims=True)
    return np.sqrt(((bands[:, None] - bands[None]) ** 2).mean(axis=2))


def plot(all_measured, folder):
    import matplotlib

    matplotlib.use("Agg")
    from matplotlib import pyplot

    for start in range(0, len(all_measured), 16):
        figure, axes = pyplot.subplots(4, 4, figsize=(20, 13))
        for axis, m in zip(axes.flat, all_measured[start : start + 16]):
            axis.fill_between(BANDS, LOW, HIGH, color="0.9")
            axis.semilogx(m.fine_hz, m.fine, linewidth=1)
            axis.set(ylim=(-45, 15), xlim=(50, 15000))
            axis.set_title(m.name, fontsize=8)
            axis.grid(alpha=0.3)
        figure.tight_layout()
        figure.savefig(os.path.join(folder, f"cabinets{start:03}.png"), dpi=60)
        pyplot.close(figure)


def main():
    all_measured = [Measured(line) for line in sys.stdin]
    apart = distances(all_measured)
    others = apart + 99 * np.eye(len(apart))
    print(f"{'Hz':7}" + "".join(f"{hz:5}" for hz in BANDS))
    for name, row in (("low", LOW), ("middle", MIDDLE), ("high", HIGH)):
        print(f"{name:8}" + "".join(f"{b:4} " for b in row))
    for i, m in enumerate(all_measured):
        m.print(f"{others[i].min():.1f} from {all_measured[others[i].argmin()].name}")
    pairs = apart[np.triu_indices(len(apart), 1)]
    print(f"distance: median {np.median(pairs):.1f}, least {pairs.min():.1f}")
    if "--plot" in sys.argv:
        plot(all_measured, sys.argv[sys.argv.index("--plot") + 1])


if __name__ == "__main__":
    main()
