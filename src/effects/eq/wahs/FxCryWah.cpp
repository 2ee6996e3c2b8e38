#include "effects/eq/wahs/FxCryWah.h"
#include "dsp/math/inParts.h"

#include <algorithm>

namespace {

constexpr ParamRow kControls[] = {{"Pedal", 0.3f, Control::Treadle}};
constexpr float kRootOfPeak = 4.466836f;  // 26 dB

}  // namespace

FxCryWah::FxCryWah() : TableFx(kControls) {
    for (OnePoleGlide* glide : {&m_hz, &m_q, &m_wet}) glide->setShare(0.01f);
    m_hz.jumpTo(400.0f);
    m_q.jumpTo(1.24f);
    m_wet.jumpTo(1.0f);
    setDefaults();
}

void FxCryWah::apply(int, float value) {
    const float pedal = std::clamp(value, 0.0f, 1.0f);
    m_hz.setTarget(1600.0f * pedal + 400.0f);
    m_q.setTarget(2.2f - 0.96f * pedal);
    // Near the toe the dry sound comes in, so that the treble doesn't grow too thin.
    m_wet.setTarget(value > 0.65f ? 0.5f : 1.0f);
}

void FxCryWah::run(std::span<float> block) noexcept {
    SweptFilter::Path path;
    path.amplitude.fill(kRootOfPeak);
    inParts<SweptFilter::kLongest>(block, [&](std::span<float> part) {
        SweptFilter::Curve dry;
        for (std::size_t i = 0; i < part.size(); ++i) {
            path.hz[i] = m_hz.step();
            path.q[i] = m_q.step();
            dry[i] = part[i];
        }
        m_filter.processPeaking(part.data(), static_cast<int>(part.size()), path);
        for (std::size_t i = 0; i < part.size(); ++i) {
            part[i] = dry[i] + m_wet.step() * (part[i] - dry[i]);
        }
    });
}
