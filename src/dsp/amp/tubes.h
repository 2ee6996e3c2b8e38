#pragma once

/// A triode of a preamp: a polynomial between two clipping points.
struct PreampTube {
    const char* name;
    float c[5];
    float clipLow;
    float clipHigh;
};

/// A power tube: (c0 + c1*t) / (1 + d1*t + d2*t^2) between two clipping points.
struct PowerTube {
    const char* name;
    float c0, c1;
    float d1, d2;
    float clipLow;
    float clipHigh;
};

// clang-format off
inline constexpr PreampTube kPreampTubes[] = {
    // name    c0           c1           c2           c3          c4          clip low    clip high
    {"12AX7", {0.47988397f, -1.7458496f, -1.4632617f, 0.82414556f, 1.0662631f}, -0.61768f, 0.83328f},
    {"12AT7", {0.4f,        -1.5f,       -1.2f,       0.884f,      1.066f},     -0.6325f,  0.7511f},
    {"12AU7", {0.35f,       -1.3f,       -1.1f,       1.8f,        2.166f},     -0.4534f,  0.4966f},
    {"12AY7", {0.3283f,     -1.6255f,    -1.1569f,    1.414f,      1.5058f},    -0.6325f,  0.5811f},
    {"12BH7", {0.3644f,     -2.4161f,    -2.0323f,    2.1801f,     2.6783f},    -0.55f,    0.615f},
};
inline constexpr PowerTube kPowerTubes[] = {
    // name    c0           c1          d1           d2          clip low   clip high
    {"6V6GT", 0.492f,      -2.2f,      -0.6479f,    1.662f,     -1.0f,     1.0f},
    {"6G6GB", 0.49206388f, -2.206259f, -0.6478665f, 1.3620616f, -0.60028f, 1.0f},
    {"EL34",  0.492f,      -2.2f,      -0.6479f,    1.962f,     -1.0f,     1.0f},
    {"EL84",  0.492f,      -2.2f,      -0.6479f,    3.162f,     -1.0f,     1.0f},
    {"6550",  -0.2566f,    -1.8153f,   0.1939f,     0.9222f,    -1.2f,     0.9f},
    {"KT88",  0.1495f,     -1.6134f,   -0.1947f,    0.7305f,    -1.1f,     1.2f},
};
// clang-format on
