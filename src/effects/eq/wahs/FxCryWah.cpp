/*
 * Moves a resonant peak with the pedal. apply sets targets for frequency, Q and mix, and run lets
 * them glide sample by sample while it filters.
 */
#include "effects/eq/wahs/FxCryWah.h"

#include <algorithm>

#include "dsp/math/inParts.h"

namespace {

constexpr ParamRow kControls[] = {ParamRow{"Pedal", 0.3f}.movedBy(kWah)};
constexpr float kRootOfPeak = 4.466836f;  // 26 dB

}  // namespace

FxCryWah::FxCryWah() : TableFx(kControls) { setDefaults(); }

void FxCryWah::apply(int, float value) {
    const float pedal = std::clamp(value, 0.0f, 1.0f);
    // From 400 to 2000 Hz, with Q falling from 2.2 to 1.24; pedal 0.3 gives 880 Hz.
    m_hz.set(1600.0f * pedal + 400.0f);
    m_q.set(2.2f - 0.96f * pedal);
    // Near the toe the dry sound comes in, so that the treble doesn't grow too thin.
    m_mix.setShare(value > 0.65f ? 0.5f : 1.0f);
}

void FxCryWah::run(std::span<float> block) noexcept {
    SweptFilter::Path path;
    // The height is constant, so one fill serves all parts.
    path.amplitude.fill(kRootOfPeak);
    inParts<SweptFilter::kLongest>(block, [&](std::span<float> part) {
        SweptFilter::Curve dry;
        std::ranges::copy(part, dry.begin());
        m_hz.fill({path.hz.data(), part.size()});
        m_q.fill({path.q.data(), part.size()});
        m_filter.processPeaking(part.data(), static_cast<int>(part.size()), path);
        m_mix.process(part, dry.data());
    });
}
