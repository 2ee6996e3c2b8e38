/*
 * Measures the sound as it plays and lowers its own gain when a peak would come out above 0.5.
 * Switching Listen on raises the fader and arms a measurement; run() starts it with the next
 * block, and measure() then brings the fader down peak by peak, for a set time or without end.
 * Every gain goes through moveFader(), which turns a fader position into decibels by a law whose
 * points are hidden parameters. The control side reads mode, position and decibels from atomics
 * that the audio thread writes too.
 */
#include <atomic>
#include <utility>

#include "core/text/formatWide.h"
#include "dsp/envelopes/Glide.h"
#include "dsp/math/gain.h"
#include "dsp/math/peakOf.h"
#include "effects/dynamics/level/FaderLaw.h"
#include "effects/families.h"
#include "effects/frame/MeteredFx.h"
#include "effects/frame/knobLaws.h"

namespace {

// The law has six points but only four position parameters, as its ends stay at 1 and 0; all six
// have a gain.
enum Param { Auto, Time, Gain, FirstPosition, FirstGain = FirstPosition + 4 };
enum Mode { Off, Timed, Continuous };

constexpr float kWantedPeak = 0.5f;

Mode modeOf(float value) { return value > 1.5f ? Continuous : value > 0.5f ? Timed : Off; }
// Whole seconds from 2 to 10: 0.25 gives 4.
float secondsOf(float value) { return 2.0f + std::round(8.0f * turned(value)); }

std::wstring autoText(float value) { return value > 0.5f ? L"On" : L"Off"; }
std::wstring modeText(float value) {
    constexpr const wchar_t* kNames[] = {L"Off", L"Timed", L"Always"};
    return kNames[modeOf(value)];
}
std::wstring timeText(float value) { return formatWide(L"%1.1f sec", secondsOf(value)); }

constexpr ParamRow lawRow(float initial, std::span<const float> range) {
    return {.label = "Law", .initial = initial, .control = Control::Hidden, .range = range};
}

// clang-format off
constexpr float kModes[] = {Off, Timed, Continuous};
// Neighbouring ranges meet but do not overlap, so points inside them run downwards in both
// position and gain, as the search in FaderLaw needs.
constexpr float kLawRanges[][2] = {
    {0.75f, 1}, {0.5f, 0.75f}, {0.25f, 0.5f}, {0, 0.25f},
    {0, 12}, {-6, 0}, {-12, -6}, {-24, -12}, {-48, -24}, {-100, -48},
};
constexpr ParamRow kControls[] = {
    ParamRow{"Listen", Off, Control::List, autoText, autoText, 1, kModes}.shownAs(modeText),
    {"Time", 0.25f, Control::Knob, timeText},
    {"Gain", 0.85f},
    lawRow(0.7f, kLawRanges[0]), lawRow(0.5f, kLawRanges[1]), lawRow(0.3f, kLawRanges[2]), lawRow(0.2f, kLawRanges[3]),
    lawRow(6, kLawRanges[4]),   lawRow(-6, kLawRanges[5]),  lawRow(-12, kLawRanges[6]),
    lawRow(-24, kLawRanges[7]), lawRow(-36, kLawRanges[8]), lawRow(-60, kLawRanges[9]),
};
constexpr MeterRow kMeters[] = {
    {"In L", 0, -60, 6}, {"In R", 1, -60, 6}, {"Out L", 2, -60, 6}, {"Out R", 3, -60, 6},
};
// clang-format on

/// The peak of the blocks since it was last read: a single block is shorter than a low note's wave.
class HeldPeak {
public:
    void add(float peak) noexcept {
        // A read only marks the peak, and the next block then replaces it. Blocks of 0.2 and 0.6
        // read as 0.6, also when read twice; a block of 0.3 after that gives 0.3.
        m_peak = std::exchange(m_wasRead, false) ? peak : std::max(m_peak, peak);
    }
    float readDb() noexcept {
        m_wasRead = true;
        return std::clamp(gainToDb(m_peak), -72.0f, 6.0f);
    }

private:
    float m_peak = 0.0f;
    bool m_wasRead = false;
};

/// A fader that sets itself: while it listens, it comes down until the loudest peak lies at -6 dB.
/// The audio thread then changes the first and the third parameter, so those are atomics.
class fxAutoGain final : public MeteredFx<4, StereoFx> {
public:
    fxAutoGain() : MeteredFx(kControls) {
        setDefaults();
        setDefaults({Gain});  // now that its law is there
    }
    void onSampleRateChanged() override { reset(); }
    void reset() override {
        // A timed measurement counts frames, which mean another length after a change of sample
        // rate; the endless one has no count to lose.
        if (m_isMeasuring && !m_isContinuous) stop();
    }

    float getParameter(int32_t index) override {
        if (index == Auto) return m_mode;
        return index == Gain ? m_position.load() : TableFx::getParameter(index);
    }
    using TableFx::getParameterText;
    std::wstring getParameterText(int32_t index) override {
        if (index == Auto) return autoText(m_isArmed ? Timed : Off);
        return index == Gain ? formatWide(L"%1.1f dB", m_gainDb.load())
                             : TableFx::getParameterText(index);
    }
    std::span<const MeterRow> meterRows() const override { return kMeters; }

private:
    void apply(int param, float value) override {
        if (param == Auto) {
            m_mode = value;
            m_isArmed = modeOf(value) != Off;
            m_isContinuous = modeOf(value) == Continuous;
            // The fader only comes down while it listens, so it starts high: at the top for a
            // timed run, and at 0.85 for the endless one, which is 0 dB with the default law.
            if (m_isArmed) moveFader(m_isContinuous ? 0.85f : 1.0f);
        } else if (param == Gain) {
            moveFader(value);
        } else if (param >= FirstGain) {
            m_law.gainsDb[param - FirstGain] = std::clamp(value, -200.0f, 24.0f);
        } else if (param >= FirstPosition) {
            // Adds 1 because the first point is fixed. A changed law reaches the gain only when
            // the fader next moves.
            m_law.positions[param - FirstPosition + 1] = turned(value);
        }
    }

    void moveFader(float position) noexcept {
        m_position = position;
        m_gainDb = m_law.dbAt(position);
        // The bottom is silence, although the law's lowest gain is finite.
        m_gain.set(position == 0.0f ? 0.0f : dbToGain(m_gainDb));
    }

    /// One that was armed again meanwhile starts anew.
    void stop() noexcept {
        m_isMeasuring = false;
        m_measured = 0;
        if (!m_isArmed) m_mode = Off;
    }

    void run(std::span<float> left, std::span<float> right) noexcept override {
        if (!m_isMeasuring && m_isArmed) {
            m_isMeasuring = true;
            m_isArmed = false;
        }
        m_peaks[0].add(peakOf(left));
        if (!right.empty()) m_peaks[1].add(peakOf(right));

        // measure() has already scaled the frames it counts, so scaling goes on behind them and no
        // frame gets the gain twice.
        const std::size_t heard = m_isMeasuring ? measure(left, right) : 0;
        scale(left, right, heard, left.size());

        m_peaks[2].add(peakOf(left));
        if (!right.empty()) m_peaks[3].add(peakOf(right));
    }

    /// Plays the frames that belong to the measurement, and tells how many they were.
    std::size_t measure(std::span<float> left, std::span<float> right) noexcept {
        const auto whole = static_cast<std::size_t>(secondsOf(value(Time)) * g_sampleRate);
        // Stays at 0 instead of wrapping around when Time was shortened below what is already
        // measured.
        const std::size_t rest = whole - std::min(whole, m_measured);
        const std::size_t frames = m_isContinuous ? left.size() : std::min(left.size(), rest);
        std::size_t played = 0;
        if (isTooLoud(std::max(peakOf(left), peakOf(right)))) {
            for (std::size_t i = 0; i < frames; ++i) {
                const float peak =
                    std::max(std::abs(left[i]), right.empty() ? 0.0f : std::abs(right[i]));
                if (!isTooLoud(peak)) continue;
                // The frames before the peak still get the old gain. With peaks at 100 and 300
                // this scales 0 to 100 and 100 to 300, and the call after the loop does the rest.
                scale(left, right, std::exchange(played, i), i);
                lowerFor(peak);
            }
        }
        scale(left, right, played, frames);
        if (m_isContinuous) return frames;
        m_measured += frames;
        if (frames == rest) {
            m_isArmed = false;
            stop();
        }
        return frames;
    }

    /// By the gain that it is heading for: the gliding one would lower it again and again.
    bool isTooLoud(float peak) const noexcept { return m_gain.target() * peak > kWantedPeak; }

    void lowerFor(float peak) noexcept {
        const float position = m_law.positionOf(gainToDb(kWantedPeak / peak));
        // Moves only downwards; at the lower end of the law the position cannot fall further, and
        // the fader stays.
        if (m_law.dbAt(position) < m_gainDb) moveFader(position);
    }

    /// Both channels get the same gain.
    void scale(std::span<float> left, std::span<float> right, std::size_t from,
               std::size_t to) noexcept {
        m_gain.scale(left.subspan(from, to - from),
                     right.empty() ? right : right.subspan(from, to - from));
    }

    float reading(int32_t dataId) noexcept override { return m_peaks[dataId].readDb(); }

    FaderLaw m_law = {.positions = {1.0f}, .gainsDb = {}};
    std::atomic<float> m_mode = Off;
    std::atomic<float> m_position = 0.0f;
    std::atomic<float> m_gainDb = 0.0f;
    std::atomic<bool> m_isArmed = false;  // a measurement begins with the next block
    bool m_isContinuous = false;
    bool m_isMeasuring = false;
    std::size_t m_measured = 0;  // frames
    Glide m_gain;
    std::array<HeldPeak, 4> m_peaks;  // left and right of the input, then of the output
};

constexpr EffectEntry kEffects[] = {
    {"Ulvo2.AutoGain", make<fxAutoGain>, Category::NG, "Auto Gain", "Gain that sets itself",
     Figure::Boost},
};

}  // namespace

std::span<const EffectEntry> autoGainEffects() { return kEffects; }
