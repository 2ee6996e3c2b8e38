#include "effects/pitch/guitar/guitarRows.h"

#include "effects/frame/paramTexts.h"
#include "effects/pitch/guitar/fxGuitarModeling.h"
#include "effects/pitch/pitchRows.h"

namespace {

constexpr float kStatuses[] = {0.0f, 0.25f, 0.5f, 0.75f, 1.0f};
constexpr auto kModelCodes = makeCodes<kGuitarModels>();
constexpr float kPickupNumbers[] = {0.0f, 1.0f, 2.0f};
constexpr float kPositions[] = {0.0f, 0.1f, 0.2f, 0.3f, 0.4f, 0.5f, 0.6f};
constexpr float kRates[] = {kGuitarSpectrumRate};

std::wstring statusText(float value) {
    constexpr std::array kTexts{L"Reset", L"Input Check", L"Analyzing", L"Standby", L"Play"};
    return kTexts[fxGuitarModeling::statusOf(value)];
}
std::wstring modelText(float value) {
    const int model = toInt(std::round(value * 1000.0f));
    return model >= 0 && model < kGuitarModels ? guitarModel(model, 0).name : L"target error";
}
std::wstring pickupText(float value) {
    constexpr std::array kTexts{L"Neck Pickup", L"Middle Pickup", L"Bridge Pickup"};
    const int pickup = toInt(std::round(value));
    return pickup >= 0 && pickup < kPickups ? kTexts[pickup] : L"pickup error";
}
std::wstring fretText(float value) {
    return formatWide(L"Reset to fret %1.0f", 2.0 * codeIndex(value, 10.0f));
}
std::wstring mixText(float value) { return formatWide(L"%1.1f%%", 100.0f * value); }
std::wstring emptyText(float) { return L"empty"; }

constexpr ParamRow gainRow(const char* label, ParamText shown) {
    ParamRow row = centredRow(label).shownAs(shown);
    row.text = emptyText;
    return row;
}
constexpr ParamRow hiddenRow(float initial, std::span<const float> codes) {
    ParamRow row = choiceRow("", initial, text::tenths, codes).as(Control::Hidden);
    row.text = emptyText;
    return row;
}

constexpr ParamRow kRows[] = {
    choiceRow("", 0.0f, statusText, kStatuses)
        .as(Control::Hidden)
        .startingAt(fxGuitarModeling::kPlayValue),
    choiceRow("Guitar", 0.0f, modelText, kModelCodes),
    choiceRow("Pickup", 0.0f, pickupText, kPickupNumbers),
    gainRow("1.8 kHz", text::decibels<-12, 12>),
    gainRow("4 kHz", text::decibels<-20, 20>),
    gainRow("880 Hz", text::decibels<-12, 12>),
    gainRow("440 Hz", text::decibels<-12, 12>),
    gainRow("220 Hz", text::decibels<-12, 12>),
    {.label = "Mix", .initial = 1.0f, .text = mixText, .shown = text::percent},
    gainRow("Level", text::decibels<-12, 12>),
    choiceRow("", 0.0f, fretText, kPositions).as(Control::Hidden),
    hiddenRow(kGuitarSpectrumRate, kRates),
    hiddenRow(0.0f, std::span(kModelCodes).first(3)),
    hiddenRow(0.0f, std::span(kModelCodes).first(3)),
    hiddenRow(0.0f, std::span(kModelCodes).first(3)),
};

}  // namespace

std::span<const ParamRow> guitarRows() { return kRows; }

float userBandDb(int band, float value) noexcept {
    constexpr int kHighShelf = 1;
    return (turned(value) - 0.5f) * (band == kHighShelf ? 40.0f : 24.0f);
}

float outputLevelDb(float value) noexcept { return 24.0f * turned(value) - 12.0f; }
