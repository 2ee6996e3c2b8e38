/*
 * Reads what a control or a meter shows at this moment. controlState() asks the effect for value
 * and stops, then words them by the kind of control; likelyTexts() runs the same wording over
 * further values. The effect's panel text goes first, then the row's own, and a general text or On
 * and Off come last. Nothing is kept between calls, so callers compare the results themselves.
 */
#include "screens/chain/panel/controlState.h"

#include <QRegularExpression>
#include <algorithm>
#include <cmath>
#include <optional>

#include "app/withUnits.h"

namespace {

std::vector<float> stopsOf(IFxCommon& effect, int parameter, const ParamRow& row) {
    const bool hasStops = row.control == Control::SteppedKnob || row.control == Control::List ||
                          row.control == Control::Switch;
    if (!hasStops) return {};
    std::vector<float> stops = effect.panelStops(parameter);
    // The row's choices count only where the effect names no stops of its own.
    if (stops.empty()) stops.assign(row.choices().begin(), row.choices().end());
    return stops;
}

QString shownText(const std::wstring& text) { return withUnits(QString::fromStdWString(text)); }

/// Empty where the panel shows the effect's own text.
std::wstring panelText(IFxCommon& effect, int parameter, const ParamRow& row, float value) {
    const std::wstring text = effect.panelText(parameter, value);
    return text.empty() && row.shown ? row.shown(value) : text;
}

/// A preset may hold a value from beyond the range. Its end is what acts then.
float actingValue(const ParamRow& row, float value) {
    const KnobSpan travel = row.travel();
    const auto [least, most] =
        std::minmax({row.range.front(), row.range.back(), travel.from, travel.to});
    // A value inside is returned untouched, without a rounding way through the span. With range
    // and span from 0 to 10, 12 becomes 10.
    return value >= least && value <= most ? value : travel.valueAt(travel.positionOf(value));
}

QString currentText(IFxCommon& effect, int parameter, const ParamRow& row, float value) {
    const std::wstring text = panelText(effect, parameter, row, value);
    return shownText(text.empty() ? effect.getParameterText(parameter) : text);
}

/// Of a value that the parameter may not have.
QString textAt(IFxCommon& effect, int parameter, const ParamRow& row, float value) {
    std::wstring text = panelText(effect, parameter, row, value);
    if (text.empty()) {
        const bool isAsked = row.given != text::tenths;
        text = isAsked ? effect.getParameterText(parameter, value) : row.text(value);
    }
    return shownText(text);
}

/// Without what its place already says.
QString shortened(QString text, const ParamRow& row) {
    // Something must stand before the parenthesis: "5 ms (short)" becomes "5 ms", while "(short)"
    // stays whole.
    static const QRegularExpression remark("(?<=\\S)\\s*\\(.*\\)$");
    if (text.endsWith(')')) text.remove(remark);
    return row.control == Control::Fader ? text.remove("dB").trimmed() : text;
}

/// Switches with two voices name them; all others are on or off.
QString switchText(IFxCommon& effect, int parameter, const ParamRow& row, float value, bool isLit) {
    const std::wstring name = panelText(effect, parameter, row, value);
    return !name.empty() ? shownText(name) : isLit ? "On" : "Off";
}

/// Of two equal ones the later counts.
qsizetype nearestStop(const ControlState& state) {
    const auto away = [&](float stop) { return std::abs(stop - state.value); };
    // The search runs from the end, so the later of two equal ones is met first: stops 0 and 1
    // with value 0.5 give 2 - 0 - 1 = 1. Without stops the result is -1, for which value() on the
    // entries gives an empty text.
    const auto found = std::ranges::min_element(state.stops.rbegin(), state.stops.rend(), {}, away);
    return state.stops.rend() - found - 1;
}

}  // namespace

bool ControlState::isAtLastStop() const {
    // A tie counts as the first stop, and so does a single stop.
    return !stops.empty() && std::abs(value - stops.back()) < std::abs(value - stops.front());
}

ControlState controlState(IFxCommon& effect, int parameter, const ParamRow& row) {
    ControlState state;
    state.value = effect.getParameter(parameter);
    state.stops = stopsOf(effect, parameter, row);
    if (row.control == Control::List) {
        for (const float stop : state.stops) state.entries << textAt(effect, parameter, row, stop);
        state.text = state.entries.value(nearestStop(state));
        return state;
    }
    if (row.control == Control::Switch) {
        // Lit at the last stop, or at the first where litAtFirstStop turns it round.
        state.isLit = state.isAtLastStop() != row.litAtFirstStop;
        state.text = switchText(effect, parameter, row, state.value, state.isLit);
        return state;
    }
    const float acting = actingValue(row, state.value);
    // Where the value was brought to an end, the effect's current text would still speak of the
    // stored one, so the text of that end is asked for. state.value keeps what the effect holds.
    state.text = shortened(acting == state.value ? currentText(effect, parameter, row, acting)
                                                 : textAt(effect, parameter, row, acting),
                           row);
    return state;
}

QStringList likelyTexts(IFxCommon& effect, int parameter, const ParamRow& row) {
    const ControlState now = controlState(effect, parameter, row);
    if (row.control == Control::List) return now.entries;
    std::vector<float> values = now.stops;
    if (values.empty()) {
        for (const float at : {0.0f, 0.3f, 0.5f, 1.0f}) values.push_back(row.travel().valueAt(at));
    }
    QStringList texts{now.text};
    for (const float value : values) {
        texts << (row.control == Control::Switch
                      ? switchText(effect, parameter, row, value, value == values.back())
                      : shortened(textAt(effect, parameter, row, value), row));
    }
    return texts;
}

MeterReading readMeter(DSPLib::MultiChannelFx& effect, const MeterRow& meter) {
    const KnobSpan scale{meter.empty, meter.full};
    std::optional<float> most;
    for (int32_t channel = 0; channel < effect.instances(); ++channel) {
        const int32_t size = effect.realtimeDataSize(meter.dataId, channel);
        // The size is in bytes: 16 give four floats, so elements 0 to 3 can be read.
        std::vector<float> data(static_cast<std::size_t>(size) / sizeof(float));
        if (meter.element >= std::ssize(data)) continue;
        if (!effect.getRealtimeData(meter.dataId, data.data(), size, channel)) continue;
        const float value = data[static_cast<std::size_t>(meter.element)];
        // Compared by place on the scale, not by value, since full may lie below empty: from 0 to
        // -20, -12 lights more than -3.
        if (!most || scale.positionOf(value) > scale.positionOf(*most)) most = value;
    }
    const float level = most ? scale.positionOf(*most) : 0.0f;
    // Without a reading the level is 0, so the test ends before *most is touched.
    if (!meter.text || level == 0.0f || !std::isfinite(*most)) return {level, {}};
    return {level, shownText(meter.text(*most))};
}
