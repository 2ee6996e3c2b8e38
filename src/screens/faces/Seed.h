#pragma once

#include <QByteArrayView>
#include <cstdint>

/// Numbers from 0 to 1 that depend on nothing but a key: the same on every machine, for ever.
class Seed {
public:
    explicit Seed(QByteArrayView key) {
        for (const char c : key) m_state = (m_state ^ static_cast<uint8_t>(c)) * 0x100000001B3u;
    }
    double next() {
        uint64_t z = m_state += 0x9E3779B97F4A7C15u;
        z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9u;
        z = (z ^ (z >> 27)) * 0x94D049BB133111EBu;
        return static_cast<double>((z ^ (z >> 31)) >> 11) * 0x1p-53;
    }
    /// One of `count`, from 0.
    int pick(int count) { return static_cast<int>(next() * count); }
    double between(double low, double high) { return low + (high - low) * next(); }

private:
    uint64_t m_state = 0xCBF29CE484222325u;
};
