/*
 * Models a microphone as up to three filters in series, designed from a small table when the type
 * is set. The chosen type and mode are remembered so that a new sample rate can design the filters
 * again.
 */
#include "dsp/cabinets/MicSim.h"

#include <algorithm>

namespace {

struct Microphone {
    int type;
    const wchar_t* name;
    int bands;
    float highPassHz;
    float lowsDb;
    float presenceDb;
    float presenceHz;
};
// clang-format off
constexpr Microphone kMicrophones[] = {
    //                        bands  high-pass  135 Hz    presence
    {MicSim::Bypass, L"bypass",  0,    0.0f,     0.0f,    0.0f,     0.0f},
    {MicSim::C414B,  L"C 414B",  3,   60.0f,     6.5f,   -1.5f,  6500.0f},
    {MicSim::SM57,   L"SM57",    3,   85.0f,     4.5f,   2.25f,  2500.0f},
};
// clang-format on

}  // namespace

void MicSim::setMicType(int type) {
    m_type = type;
    for (const Microphone& mic : kMicrophones) {
        if (mic.type != type) continue;
        m_name = mic.name;
        m_activeBands = mic.bands;
        // Bypass leaves the old designs in the bands; with no active bands, process only copies.
        if (mic.bands == 0) return;
        m_bands[0].designHighPass(-0.1f, mic.highPassHz, 0.65f);
        m_bands[1].designPeaking(mic.lowsDb, 135.0f, 0.7f);
        m_bands[2].designPeaking(mic.presenceDb, mic.presenceHz, 0.7f);
    }
}

void MicSim::setFilterMode(int mode) {
    m_filterMode = mode;
    // Modes 0 to 2 share one design. process doesn't run this filter: callers reach it through
    // outputLowPass().
    if (mode >= 0 && mode <= 2) m_outputLowPass.designLowPass(0.0f, 15000.0f, 0.7f);
}

void MicSim::onSampleRateChanged() {
    setMicType(m_type);
    setFilterMode(m_filterMode);
}

void MicSim::process(const float* in, float* out, int32_t frames) noexcept {
    // The bands then work in place on `out`, each on the result of the one before.
    if (in != out) std::copy_n(in, frames, out);
    for (int band = 0; band < m_activeBands; ++band) {
        m_bands[band].process(out, out, frames);
    }
}
