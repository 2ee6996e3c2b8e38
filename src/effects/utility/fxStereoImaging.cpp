#include "effects/families.h"
#include "effects/frame/TableFx.h"
#include "effects/frame/knobLaws.h"
#include "effects/frame/paramTexts.h"
#include "effects/frame/textlessRows.h"
#include "effects/utility/StereoImager.h"

namespace {

enum Param { Crossover, Width, LeftAt, RightAt, Swap, Mono, InvertLeft, InvertRight };

float crossoverHz(float value) { return 429.0f * value + 1.0f; }
float position(float value) { return 2.0f * value - 1.0f; }

std::wstring crossoverText(float value) { return formatWide(L"%1.1fHz", crossoverHz(value)); }
std::wstring positionText(float value, bool isLeft) {
    return formatWide(isLeft ? L"%1.1fL" : L"%1.1fR", 100.0f * std::abs(position(value)));
}
std::wstring leftText(float value) { return positionText(value, value <= 0.5f); }
std::wstring rightText(float value) { return positionText(value, value < 0.5f); }

// clang-format off
constexpr ParamRow kControls[] = {
    {"Mono Below", 0.0f, Control::Knob,        crossoverText},
    {"Width",      0.5f, Control::CentredKnob, text::decibels<-12, 12>},
    {"Left",       0.0f, Control::CentredKnob, leftText},
    {"Right",      1.0f, Control::CentredKnob, rightText},
    textlessSwitch("Swap"), textlessSwitch("Mono"), textlessSwitch("Invert L"), textlessSwitch("Invert R"),
};
// clang-format on

/// The panel of a StereoImager. One channel passes as it is.
class fxStereoImaging final : public TextlessBeyond<StereoFx> {
public:
    fxStereoImaging() : TextlessBeyond(kControls) { setDefaults(); }
    void onSampleRateChanged() override { applyAll(); }
    void reset() override { m_imager.clear(); }

private:
    void apply(int, float) override {
        const auto isOn = [this](Param param) { return value(param) > 0.5f; };
        m_imager.setCrossover(std::max(crossoverHz(turned(value(Crossover))), 15.0f));
        m_imager.setWidth(value(Width));
        m_imager.setPan(position(value(LeftAt)), position(value(RightAt)));
        m_imager.setSwap(isOn(Swap));
        m_imager.setMono(isOn(Mono));
        m_imager.setInvert(isOn(InvertLeft), isOn(InvertRight));
    }
    void run(std::span<float> left, std::span<float> right) noexcept override {
        if (!right.empty()) m_imager.process(left, right);
    }

    StereoImager m_imager;
};

constexpr EffectEntry kEffects[] = {
    startingSofter(3, {"mastering.stereoImaging", make<fxStereoImaging>, Category::FILT,
                       "Wide Stage", "Stereo imager, width and mono bass", Figure::PingPong}),
};

}  // namespace

std::span<const EffectEntry> imagerEffects() { return kEffects; }
