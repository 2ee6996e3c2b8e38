/*
 * Follows commands through a set of states: hear one sound, hear the other, learn the filter
 * between them, play through it. The heavy work is done in prepare and prepareBinaryData, whose
 * results wait until apply or setBinaryData swaps them in. m_filter keeps the taps at their own
 * rate, while each channel has a version fitted to the current one. run sends the sound through
 * the filter or past it, and feeds the analyzer while one of the two sounds is heard.
 */
#include "effects/builder/responses/ToneMatching.h"

#include <cstring>
#include <utility>

#include "dsp/math/gain.h"
#include "dsp/math/inParts.h"
#include "dsp/math/powers.h"
#include "dsp/math/toInt.h"
#include "effects/builder/responses/responseRate.h"

using Spectrum = ToneMatchAnalyzer::Spectrum;

namespace {

// The order is that of kRows.
enum Param { Command, Flag1, Flag2, Monitor, Mix, Gain, Bass, Middle, Treble, FilterRate };
// The command parameter times 1000: 0.101 is TakeFirst, 0.202 is Listen.
enum {
    Rest = 0,
    HearFirst = 100,
    TakeFirst,
    HearSecond = 200,
    TakeSecond,
    Listen,
    Learn = 300,
    Play = 400
};
enum { FilterData, FirstTone, SecondTone };

constexpr int32_t kBytes = ToneMatchAnalyzer::kBins * sizeof(float);

// clang-format off
constexpr ParamRow kRows[] = {
    {.label = "", .initial = 0, .control = Control::Hidden},  // the command
    spareRow(0), spareRow(0),
    stageCentred("Monitor"), stageKnob("Mix", 1), stageCentred("Gain"),
    stageCentred("Bass"), stageCentred("Middle"), stageCentred("Treble"),
    {.label = "", .initial = -1, .control = Control::Hidden},  // in Hz
};
// clang-format on

int commandAt(float value) { return toInt(value * 1000.0f); }
float gainAt(float knob) { return dbToGain(30.0f * turned(knob) - 15.0f); }

}  // namespace

ToneMatching::ToneMatching() : StereoFx(kRows) {
    setDefaults({FilterRate, Monitor, Mix, Gain, Bass, Middle, Treble});
}

void ToneMatching::onSampleRateChanged() {
    applyAgain({Bass, Middle, Treble});
    // Starts from the taps at their own rate, not from the fitted ones, so repeated rate changes
    // don't add up their losses.
    prepareFilter(m_filter.floats(), m_filterRate);
    applyFilter();
}

/// A filter that was learned knows its rate.
float ToneMatching::getParameter(int32_t index) {
    return index == FilterRate ? m_filterRate : StereoFx::getParameter(index);
}

// Once learned, another Learn has no effect until a different command has changed the state.
bool ToneMatching::canLearn() const noexcept {
    return m_state != State::Learned && m_hasFirst && m_hasSecond;
}

// Learns ahead of apply: the new taps wait in m_filter and, fitted, in the channels until obey
// takes them. Where this returns early, nothing new is left waiting.
void ToneMatching::prepare(int param, float value) {
    if (param == FilterRate) prepareFilter(m_filter.floats(), value);
    if (param != Command || commandAt(value) != Learn || !canLearn()) return;
    const std::vector<float> taps = learnTone(m_first, m_second, g_sampleRate);
    if (taps.empty() || !m_filter.prepare(taps.data(), kBytes)) return;
    prepareFilter(taps, g_sampleRate);
}

void ToneMatching::prepareFilter(std::span<const float> taps, float rateHz) {
    const std::vector<float> fitting = atCurrentRate(taps, rateHz, ToneMatchAnalyzer::kBins);
    for (Channel& channel : m_channels) channel.filter.prepare(fitting);
}

// The kept taps and the fitted ones change together, so that what getBinaryData hands out is what
// plays.
void ToneMatching::applyFilter() noexcept {
    m_filter.apply();
    for (Channel& channel : m_channels) channel.filter.apply();
}

void ToneMatching::apply(int param, float value) {
    if (param == Command) {
        obey(commandAt(value));
        return aimMonitor();
    }
    if (param == FilterRate) {
        m_filterRate = value;
        return applyFilter();
    }
    if (param == Monitor) return aimMonitor();
    for (Channel& channel : m_channels) {
        switch (param) {
            case Mix:
            case Gain:
                // Both gains depend on both knobs, so they are read back from the stored values,
                // whichever of the two has changed.
                channel.mix.setShare(turned(this->value(Mix)), gainAt(this->value(Gain)));
                break;
            case Bass: channel.tone.setBass(value); break;
            case Middle: channel.tone.setMiddle(value); break;
            case Treble: channel.tone.setTreble(value); break;
        }
    }
}

void ToneMatching::aimMonitor() noexcept {
    const bool monitors = m_state == State::HearsSecond || m_state == State::Monitors;
    for (Channel& channel : m_channels) {
        channel.monitor.set(monitors ? gainAt(value(Monitor)) : 1.0f);
    }
}

// A repeated command returns early and so doesn't throw away what the analyzer has heard. captured
// is set as soon as listening starts; should the spectrum still be all zero at Learn, learnTone
// gives no taps.
void ToneMatching::listen(State to, bool& captured) noexcept {
    if (m_state == to) return;
    m_state = to;
    m_analyzer.reset();
    captured = true;
}

void ToneMatching::obey(int command) noexcept {
    switch (command) {
        case Rest: m_state = State::Rests; break;
        case HearFirst: return listen(State::HearsFirst, m_hasFirst);
        case HearSecond: return listen(State::HearsSecond, m_hasSecond);
        case TakeFirst:
            // Copies the peaks so far while the listening goes on, so taking again later can give
            // a fuller tone.
            if (m_state == State::HearsFirst) m_first = m_analyzer.loudest();
            break;
        case TakeSecond:
            if (m_state == State::HearsSecond) m_second = m_analyzer.loudest();
            break;
        case Listen: m_state = State::Monitors; break;
        case Learn:
            if (!m_filter.isReady()) return;  // nothing to learn from
            // These taps were designed for the current rate. Keeping it lets them be fitted again
            // when the rate changes, and getParameter reports it.
            m_filterRate = g_sampleRate;
            m_state = State::Learned;
            return applyFilter();
        case Play: m_state = State::Plays; break;
    }
}

void ToneMatching::run(std::span<float> left, std::span<float> right) noexcept {
    // Without taps, Play passes the sound through the monitor, whose gain is 1 in this state.
    const bool plays = m_state == State::Plays && m_filter.size() > 0;
    m_channels[0].process(plays, left);
    m_channels[1].process(plays, right);
    if (m_state == State::HearsFirst || m_state == State::HearsSecond) {
        // Hears the blocks after the monitor gain. A steady gain scales all bins alike, and
        // learnTone evens out the level.
        m_analyzer.analyse(left, right);
    }
}

void ToneMatching::Channel::process(bool plays, std::span<float> block) noexcept {
    isFiltered.choose(plays);
    // Parts of at most 256 samples, as playFiltered has a buffer of that size on the stack.
    inParts<256>(block, [this](std::span<float> part) {
        isFiltered.process(part, [this](bool filters, Start& start, std::span<float> sound) {
            if (!filters) return monitor.scale(sound);
            // True only once for each Start: the first filtered part drops what the filter still
            // holds from earlier playing, and the later ones go on without a break.
            if (!std::exchange(start.isOver, true)) forget();
            playFiltered(sound);
        });
    });
}

void ToneMatching::Channel::forget() noexcept {
    filter.clear();
    // Sets the mix at its targets, so that it doesn't glide there from old values.
    mix.arrive();
}

// The filter and the bands overwrite the sound, so the input is copied first for the mix. The
// bands thus shape only the filtered share.
void ToneMatching::Channel::playFiltered(std::span<float> sound) noexcept {
    std::array<float, 256> before;
    std::ranges::copy(sound, before.begin());
    filter.process(sound);
    tone.process(sound);
    mix.process(sound, before.data());
}

int32_t ToneMatching::realtimeDataSize(int32_t dataId) {
    return dataId >= 0 && dataId <= 2 ? kBytes : 0;
}

bool ToneMatching::getRealtimeData(int32_t dataId, void* buffer, int32_t bufferSize) {
    if (!buffer || realtimeDataSize(dataId) == 0 || bufferSize < kBytes) return false;
    constexpr float kSilence = 1e-10f;
    // The size check above has let through only 0 to 2, so what remains here is the ratio.
    Spectrum shown = dataId == 0 ? m_first : dataId == 1 ? m_second : toneRatio(m_first, m_second);
    // The small offset keeps the logarithm away from zero: an empty bin shows about -200 dB.
    for (float& bin : shown) bin = kDbPerOctave * fastLog2(bin + kSilence);
    std::memcpy(buffer, shown.data(), kBytes);
    return true;
}

int32_t ToneMatching::getBinaryDataSize(int32_t dataId) {
    return dataId == FilterData ? kBytes : 0;
}

bool ToneMatching::getBinaryData(int32_t dataId, void* buffer, int32_t bufferSize) {
    return dataId == FilterData && m_filter.size() > 0 && m_filter.copyTo(buffer, bufferSize);
}

void ToneMatching::prepareBinaryData(int32_t dataId, const void* data, int32_t size) {
    if (size != kBytes) return;
    if (dataId == FirstTone || dataId == SecondTone) {
        m_brought.prepare(data, size);
        // Tones come in dB and are kept as amplitudes, like those of the analyzer: 0 dB becomes 1
        // and -20 dB becomes 0.1.
        for (float& bin : m_brought.next()) bin = dbToGain(bin);
    } else if (dataId == FilterData && m_filter.prepare(data, size)) {
        // Fitted with the filter rate known at this moment. Once the taps are in use, setting
        // FilterRate fits them again.
        prepareFilter(m_filter.next(), m_filterRate);
    }
}

bool ToneMatching::setBinaryData(int32_t dataId, const void* data, int32_t size) {
    if (size != kBytes || dataId < FilterData || dataId > SecondTone) return false;
    BinaryFloats& brought = dataId == FilterData ? m_filter : m_brought;
    // Data prepared beforehand is already waiting, and only the swap is left; otherwise all the
    // work happens here.
    if (!brought.isReady()) prepareBinaryData(dataId, data, size);
    if (!brought.isReady()) return false;
    if (dataId == FilterData) {
        applyFilter();
        return true;
    }
    brought.apply();
    // The size check above guarantees 2048 floats, exactly one spectrum.
    std::ranges::copy(brought.floats(), (dataId == FirstTone ? m_first : m_second).begin());
    (dataId == FirstTone ? m_hasFirst : m_hasSecond) = true;
    return true;
}
