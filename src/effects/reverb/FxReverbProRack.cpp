/*
 * Runs each channel through its own FDNReverb and then sets width, balance and the share of wet
 * sound. Panel values arrive in apply, which passes them to both engines or turns them into filter
 * designs and gains. Applying Type loads a row of kRooms into the engines and also moves other
 * knobs, so the order in which parameters are applied matters. Sound is cut into chunks of 64
 * frames; each goes through low cut, engine and shelves, in stereo also through offset and
 * widening, and is then mixed with the dry input.
 */
#include "core/formatWide.h"
#include "dsp/Glide.h"
#include "dsp/TableFx.h"
#include "dsp/gain.h"
#include "dsp/toInt.h"
#include "effects/reverb/FDNReverb.h"
#include "effects/reverb/units.h"
#include "effects/rows.h"

namespace {

enum Param {
    Type,
    LowCut,
    PreDelay,
    Early,
    Presence,
    Late,
    Decay,
    HighDecay,
    Width,
    Balance,
    LowHz,
    LowGain,
    HighHz,
    HighGain,
    Mix,
};

/// What a knob of the panel makes of one of the engine.
struct Range {
    // Written most first, so {0.8f, 0.3f} runs from 0.3 at knob 0 to 0.8 at knob 1, and the middle
    // gives 0.3 + 0.5 * 0.5 = 0.55.
    float most, least;
    float at(float knob) const noexcept { return least + (most - least) * knob; }
};
struct Room {
    const wchar_t* name;
    // A knob position for Early, sent on unscaled, whereas the ranges below scale knobs that load
    // puts at 0.5.
    float early;
    Range decay, highDecay, late;
    FDNReverb::Values engine;
};

// clang-format off
constexpr Room kRooms[] = {
    {L"Ambient Hall", 0.55f, {0.8f,  0.3f},   {0.6f,  0.08f}, {0.5f,    0},
     {0.65f, 0.55f, 0.25f,
      0, 0.18f, 0.74f, 0.082f, 0.51f, 0, 0.096f, 0.096f, 0.38f,
      0.47f, 0.37f, 0.6f, 0.2f, 0.51f, 0, 0.56f, 0.38f, 0.6f,
      0.7f, 0.13f, 0.73f, 1, 0.25f, 0.5f}},
    {L"Medium Hall",  0.55f, {0.3f,  0.08f},  {0.3f,  0.05f}, {0.5f,    0},
     {0.65f, 0.55f, 0.28f,
      0, 0.18f, 0.74f, 0.082f, 0.51f, 0, 0.1f, 0.1f, 0.38f,
      0.22f, 0.37f, 0.8f, 0.2f, 0.51f, 0, 0.164f, 0.38f, 0.51f,
      0.12f, 0.06f, 0.7f, 1, 0.25f, 0.5f}},
    {L"Natural Hall", 0.55f, {0.5f,  0.1f},   {0.4f,  0.05f}, {0.5f,    0},
     {0.7f, 0.55f, 0,
      0, 0.18f, 0.74f, 0.82f, 0.51f, 0, 0.1f, 0.1f, 0.38f,
      0.22f, 0.37f, 0.67f, 0.2f, 0.5f, 0, 0.16f, 0.38f, 0.44f,
      0.25f, 0.12f, 0.7f, 1, 0.25f, 0.5f}},
    {L"Long Plate",   0.4f,  {0.9f,  0.5f},   {0.6f,  0.1f},  {0.5f,    0},
     {0.63f, 0.4f, 0.07f,
      0, 0.18f, 0.74f, 0.082f, 0.51f, 0, 0.095f, 0.095f, 0.74f,
      0.36f, 0.37f, 0.67f, 0.26f, 0.56f, 0.28f, 0.56f, 0.38f, 0.78f,
      0.81f, 0.16f, 0.62f, 1, 0.25f, 0.5f}},
    {L"Rich Plate",   0.4f,  {0.6f,  0.22f},  {0.4f,  0.05f}, {0.5f,    0},
     {0.63f, 0.4f, 0.2f,
      0, 0.18f, 0.74f, 0.08f, 0.51f, 0, 0.095f, 0.096f, 0.74f,
      0.38f, 0.37f, 0.67f, 0.26f, 0.56f, 0.28f, 0.56f, 0.38f, 0.78f,
      0.31f, 0.08f, 0.65f, 1, 0.25f, 0.5f}},
    {L"Short Plate",  0.4f,  {0.3f,  0.07f},  {0.2f,  0.02f}, {0.5f,    0},
     {0.63f, 0.4f, 0.2f,
      0, 0.18f, 0.74f, 0.082f, 0.51f, 0, 0.095f, 0.095f, 0.74f,
      0.38f, 0.37f, 0.67f, 0.26f, 0.56f, 0.28f, 0.56f, 0.38f, 0.78f,
      0.11f, 0.04f, 0.65f, 1, 0.25f, 0.5f}},
    {L"Studio A",     0,     {0.15f, 0.04f},  {0.12f, 0.03f}, {0.8125f, 0.1875f},
     {0.66f, 0, 0.4f,
      0, 0.18f, 0.74f, 0.12f, 0.5f, 0, 0.068f, 0.095f, 0.38f,
      0.34f, 0.38f, 0.6f, 0.2f, 0.5f, 0, 0.45f, 0.38f, 0.52f,
      0.04f, 0.02f, 0.68f, 1, 0.25f, 0.5f}},
    {L"Studio B",     0,     {0.2f,  0.055f}, {0.16f, 0.03f}, {0.8125f, 0.1875f},
     {0.66f, 0, 0.3f,
      0, 0.18f, 0.74f, 0.12f, 0.5f, 0, 0.07f, 0.095f, 0.38f,
      0.34f, 0.39f, 0.67f, 0.2f, 0.5f, 0, 0.45f, 0.38f, 0.56f,
      0.055f, 0.03f, 0.68f, 1, 0.25f, 0.5f}},
};
// clang-format on

const Room* roomOf(float value) noexcept {
    // An index outside the table yields null, which load takes as no change and typeText shows as
    // a plain number.
    const int32_t type = codeIndex(value, 10.0f);
    return type >= 0 && type < std::ssize(kRooms) ? &kRooms[type] : nullptr;
}
std::wstring typeText(float value) {
    const Room* room = roomOf(value);
    return room ? room->name : text::tenths(value);
}
// From -16 dB at 0 up to 0 dB at 1, where the shelf at 80 Hz no longer cuts.
float lowCutDb(float value) noexcept { return 16.0f * value - 16.0f; }
std::wstring lowCutText(float value) {
    const float db = lowCutDb(value);
    return formatWide(db > -10.0f ? L"%1.2fdB" : L"%1.1fdB", db);
}
std::wstring preDelayText(float value) {
    // FDNReverb turns the same knob into at most 0.1 seconds, so this factor and kLongestWetDelay
    // have to change together.
    const float ms = 100.0f * value;
    return formatWide(ms < 10.0f ? L"%1.1fms" : L"%1.0fms", ms);
}
std::wstring earlyText(float value) {
    const float db = 18.0f * value - 9.0f;
    return formatWide(db > 0.0f ? L"+%1.1fdB" : L"%1.1fdB", db);
}
std::wstring percentText(float value) { return formatWide(L"%1.0f%%", 100.0f * value); }
/// Of the side that is turned down.
float balanceDb(float value) noexcept {
    // Symmetric around 0.5, which gives 0 dB; 0.25 and 0.75 both give 24 * 0.25 - 12 = -6 dB.
    return 24.0f * (value > 0.5f ? 1.0f - value : value) - 12.0f;
}
std::wstring balanceText(float value) {
    // Has to name the side that apply turns down: L above the middle, R below it.
    return formatWide(value < 0.5f ? L"R:%.1fdB" : L"L:%.1fdB", balanceDb(value));
}
float lowHz(float value) noexcept { return 1980.0f * value + 20.0f; }
std::wstring lowHzText(float value) {
    const float hz = lowHz(value);
    return formatWide(hz < 100.0f ? L"%1.2fHz" : hz < 1000.0f ? L"%1.1fHz" : L"%1.0fHz", hz);
}
float highHz(float value) noexcept { return 4000.0f * value + 4000.0f; }
std::wstring highHzText(float value) { return formatWide(L"%1.0fHz", highHz(value)); }
float shelfDb(float value) noexcept { return 24.0f * value - 12.0f; }
std::wstring shelfText(float value) {
    const float db = shelfDb(value);
    return formatWide(db <= -10.0f ? L"%1.1fdB"
                      : db < 0.0f  ? L"%1.2fdB"
                      : db < 10.0f ? L"+%1.2fdB"
                                   : L"+%1.1fdB",
                      db);
}

// One value for each room, in the order of kRooms.
constexpr float kTypes[] = {0.0f, 0.15f, 0.25f, 0.35f, 0.45f, 0.55f, 0.65f, 0.75f};
constexpr ParamRow centred(const char* label, ParamText text) {
    ParamRow row = knobRow(label, 0.5f, text);
    row.control = Control::CentredKnob;
    return row;
}
constexpr ParamRow kRows[] = {
    {.label = "Type",
     .initial = 0.3f,
     .control = Control::List,
     .text = typeText,
     .given = typeText,
     .rangeType = 1,
     .range = kTypes},
    knobRow("Low Cut", 0.5f, lowCutText),
    knobRow("Pre-Delay", 0.25f, preDelayText),
    knobRow("Early", 0.4f, earlyText),
    knobRow("Presence", 0.5f),
    knobRow("Late", 0.5f),
    knobRow("Decay", 0.5f),
    knobRow("High Decay", 0.5f),
    knobRow("Width", 0.5f, percentText),
    centred("Balance", balanceText),
    knobRow("Low Freq", 0.5f, lowHzText),
    centred("Low Gain", shelfText),
    knobRow("High Freq", 0.5f, highHzText),
    centred("High Gain", shelfText),
    knobRow("Mix", 0.25f, percentText),
};

/// The level of the last 50 ms.
class LevelMeter {
public:
    void process(std::span<const float> sound) noexcept {
        for (const float sample : sound) {
            // Frames are counted across calls, so the window does not depend on the block size. At
            // 48 kHz it closes after 2400 frames, and db gives the previous peak until then.
            if (static_cast<float>(m_frames) >= 0.05f * g_sampleRate) {
                m_db = gainToDb(m_peak);
                m_peak = 0.0f;
                m_frames = 0;
                continue;
            }
            m_peak = std::max(m_peak, std::abs(sample));
            ++m_frames;
        }
    }
    float db() const noexcept { return m_db; }

private:
    int32_t m_frames = 0;
    float m_peak = 0.0f;
    float m_db = 0.0f;
};

/// A studio rack: an engine for each channel, and the width between them.
class FxReverbProRack final : public StereoFx {
public:
    FxReverbProRack() : StereoFx(kRows) {
        tune();
        // Pre-Delay, Early, Late, Decay and High Decay are left out, because applying Type sets
        // them through load.
        setDefaults(
            {LowCut, LowHz, LowGain, HighHz, HighGain, Mix, Type, Width, Balance, Presence});
    }

    void onSampleRateChanged() override {
        for (Side& side : m_sides) side.engine.onSampleRateChanged();
        tune();
        // A type brings its own values along, which the player may have changed.
        const std::vector<float> all{values().begin(), values().end()};
        // LowCut, LowHz and HighHz design the filters anew for the new rate. Type calls load,
        // which moves five knobs, so the copy above has to be taken first.
        applyAgain({Type, LowCut, LowHz, HighHz});
        // Presence is not a knob that load moves, but the room's table has replaced the engine's
        // value for it, so it is sent again too.
        for (const int param : {PreDelay, Early, Presence, Late, Decay, HighDecay}) {
            setParameter(param, all[static_cast<std::size_t>(param)]);
        }
    }
    void reset() override {
        for (Side& side : m_sides) side.engine.reset();
        m_offset.clear();
    }

    bool getRealtimeData(int32_t dataId, void* buffer, int32_t size) override {
        // Only id 0 exists, and its buffer has to hold a float; otherwise nothing is written.
        if (dataId != 0 || !buffer || size < realtimeDataSize(0)) return false;
        *static_cast<float*>(buffer) = std::clamp(m_meter.db(), -20.0f, 3.0f);
        return true;
    }
    int32_t realtimeDataSize(int32_t dataId) override { return dataId == 0 ? sizeof(float) : 0; }

private:
    static constexpr float kOffsetSeconds = 0.002f;  // the right channel comes later
    // Also the size of wet and m_mixes, so playChunk must not be given more frames.
    static constexpr std::size_t kChunk = 64;

    struct Side {
        FDNReverb engine;
        FiltBiquad lowCut, lowShelf, highShelf;
        std::array<float, kChunk> wet;
    };

    void apply(int param, float value) override {
        switch (param) {
            case Type: return load(roomOf(value));
            case LowCut:
                for (Side& side : m_sides) side.lowCut.designLowShelf(lowCutDb(value), 80.0f, 1.0f);
                return;
            case PreDelay: return toEngines(FDNReverb::WetDelay, value);
            case Early: return toEngines(FDNReverb::EarlyGain, value);
            case Presence: return toEngines(FDNReverb::Presence, value);
            // This range and the next two belong to the room, so a knob position means another
            // engine value after a change of Type. With Long Plate, Decay at 0.5 sends 0.5 + 0.4 *
            // 0.5 = 0.7.
            case Late: return toEngines(FDNReverb::LateGain, m_room->late.at(value));
            case Decay: return toEngines(FDNReverb::LowDecay, m_room->decay.at(value));
            case HighDecay: return toEngines(FDNReverb::HighDecay, m_room->highDecay.at(value));
            case Width:
                // Side and middle move in opposite directions: at 0.5 the side gain is +6 dB,
                // about 2, and the middle -6 dB, about 0.5. At 0 both are 1 and widen changes
                // nothing.
                m_sideGain = dbToGain(12.0f * value);
                m_midGain = dbToGain(-12.0f * value);
                return;
            case Balance: {
                const float gain = dbToGain(balanceDb(value));
                m_balance = value > 0.5f ? std::array{gain, 1.0f} : std::array{1.0f, gain};
                return;
            }
            case Mix: return m_mix.setTarget(value);
            // The four shelf parameters end here. A shelf needs frequency and gain together, so
            // designShelves reads the stored values instead of the one given.
            default: return designShelves();
        }
    }
    void tune() {
        // A read reaches back by the offset plus a whole chunk. At 44.1 kHz that is 2 ms and about
        // 1.5 ms, within the 12 ms reserved.
        m_offset.resize(kOffsetSeconds + 0.01f, g_sampleRate);
        m_mix.setTime(0.01f, g_sampleRate);
    }
    void toEngines(FDNReverb::Param param, float value) {
        for (Side& side : m_sides) side.engine.setParameter(param, value);
    }
    void load(const Room* room) {
        if (!room) return;
        // Set before the knobs below, because apply scales Late, Decay and HighDecay by the ranges
        // of m_room. The engines load before them too, or the table would overwrite what the knobs
        // send.
        m_room = room;
        for (Side& side : m_sides) side.engine.load(room->engine);
        setParameter(PreDelay, 0.25f);
        setParameter(Early, room->early);
        for (const Param param : {Late, Decay, HighDecay}) setParameter(param, 0.5f);
    }
    void designShelves() noexcept {
        for (Side& side : m_sides) {
            side.lowShelf.designLowShelf(shelfDb(value(LowGain)), lowHz(value(LowHz)), 0.7f);
            side.highShelf.designLowShelf(shelfDb(value(HighGain)), highHz(value(HighHz)), 0.7f);
        }
    }

    void run(std::span<float> left, std::span<float> right) noexcept override {
        for (std::size_t done = 0; done < left.size(); done += kChunk) {
            const std::size_t size = std::min(kChunk, left.size() - done);
            // Mono comes as an empty right span and is passed on as it is, since taking a subspan
            // beyond its end is undefined.
            playChunk(left.subspan(done, size), right.empty() ? right : right.subspan(done, size));
        }
        m_meter.process(left);
    }
    void playChunk(std::span<float> left, std::span<float> right) noexcept {
        // The glide advances once per frame here and both channels read the result; stepping it
        // inside mix would move it twice as fast in stereo.
        for (std::size_t i = 0; i < left.size(); ++i) m_mixes[i] = m_mix.step();
        reverberate(m_sides[0], left);
        if (right.empty()) return mix(left, m_sides[0].wet, 1.0f);
        reverberate(m_sides[1], right);
        const std::span late{m_sides[1].wet.data(), right.size()};
        m_offset.write(late);
        const auto offset = static_cast<int32_t>(kOffsetSeconds * g_sampleRate);
        // The chunk is already in the line, so its length is added to the offset: at 48 kHz a full
        // chunk is read from 96 + 64 = 160 frames back.
        m_offset.readAhead(offset + static_cast<double>(late.size()), 0.0, late);
        widen(static_cast<int>(left.size()));
        mix(left, m_sides[0].wet, m_balance[0]);
        mix(right, m_sides[1].wet, m_balance[1]);
    }
    static void reverberate(Side& side, std::span<const float> in) noexcept {
        const auto frames = static_cast<int32_t>(in.size());
        float* wet = side.wet.data();
        // Goes to wet and not back to the input, because mix still needs the dry sound. The later
        // stages work in place.
        side.lowCut.process(in.data(), wet, frames);
        side.engine.processBlock(&wet, &wet, frames);
        side.lowShelf.process(wet, wet, frames);
        side.highShelf.process(wet, wet, frames);
    }
    void widen(int frames) noexcept {
        for (int i = 0; i < frames; ++i) {
            float& left = m_sides[0].wet[i];
            float& right = m_sides[1].wet[i];
            // The halves let unity gains give back the input: (L + R) / 2 + (L - R) / 2 = L.
            const float middle = 0.5f * m_midGain * (left + right);
            const float side = 0.5f * m_sideGain * (left - right);
            left = middle + side;
            right = middle - side;
        }
    }
    void mix(std::span<float> dry, const std::array<float, kChunk>& wet,
             float gain) const noexcept {
        for (std::size_t i = 0; i < dry.size(); ++i) {
            // A crossfade in one step: with a mix of 0.25, dry 1, wet 0.5 and a gain of 1, the
            // result is 1 + 0.25 * (0.5 - 1) = 0.875.
            dry[i] += m_mixes[i] * (gain * wet[i] - dry[i]);
        }
    }

    std::array<Side, 2> m_sides;
    // Never null, as load replaces it only with an entry of kRooms.
    const Room* m_room = &kRooms[0];
    DelayLine m_offset;
    float m_sideGain = 1.0f, m_midGain = 1.0f;
    std::array<float, 2> m_balance = {1.0f, 1.0f};
    Glide m_mix;
    std::array<float, kChunk> m_mixes;  // of the frames of a chunk
    LevelMeter m_meter;
};

// clang-format off
constexpr EffectEntry kEffects[] = {
    {"Ulvo2.ReverbProRack",   make<FxReverbProRack>, "RVB", "Eight Halls", "Reverb, studio rack", "plate"},
    {"VANTLE.ReverbProRack",  make<FxReverbProRack>, "RVB", "Eight Halls", "Reverb, studio rack", "plate", false},
};
// clang-format on

}  // namespace

std::span<const EffectEntry> rackReverbEffects() { return kEffects; }
