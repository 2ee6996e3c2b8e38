#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <span>

#include "dsp/AudioUpDn.h"
#include "dsp/FiltAliasing.h"

/// Runs a curve, or whatever bends the wave, at twice the rate: the overtones it makes above half
/// the rate are filtered out instead of coming back as wrong notes.
class OversampledSection {
public:
    static constexpr int32_t kFactor = 2;

    /// `before` filters what goes in, `after` what comes out.
    explicit OversampledSection(bool before = true, bool after = true)
        : m_filtersBefore(before), m_filtersAfter(after) {}

    /// Designs the filters for the current rate.
    void onSampleRateChanged() {
        m_before.setOversampling(kFactor);
        m_after.setOversampling(kFactor);
    }

    /// `body` gets a std::span<float> at twice the rate and changes it in place. Long blocks come
    /// in parts. `in` and `out` may be the same memory.
    template <class Body>
    void process(const float* in, float* out, int32_t frames, Body&& body) noexcept {
        for (int32_t done = 0; done < frames; done += kChunk) {
            const int32_t length = std::min(kChunk, frames - done);
            const std::span<float> raised(m_raised.data(), length * kFactor);
            const auto size = static_cast<int32_t>(raised.size());
            AudioUpDn::upSample(in + done, raised.data(), kFactor, length);
            if (m_filtersBefore) m_before.process(raised.data(), raised.data(), size);
            body(raised);
            if (m_filtersAfter) m_after.process(raised.data(), raised.data(), size);
            AudioUpDn::downSample(raised.data(), out + done, kFactor, length);
        }
    }

private:
    static constexpr int32_t kChunk = 256;

    FiltAliasing m_before;
    FiltAliasing m_after;
    bool m_filtersBefore;
    bool m_filtersAfter;
    std::array<float, kChunk * kFactor> m_raised{};
};
