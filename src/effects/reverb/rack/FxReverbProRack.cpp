/*
 * Plays a stereo reverb as two separate mono engines, whose results are then related to each
 * other: the right one is delayed a little, the width is changed through sum and difference, and
 * the balance turns one side down. Knobs arrive in apply, which sets gains and filters here or
 * passes values on to both engines. Type loads a whole set of engine values and moves other knobs
 * with it, so it has to come before them whenever settings are restored. The audio runs in chunks
 * of at most kChunk frames, the room in Side::wet.
 */
#include "dsp/envelopes/MixGlide.h"
#include "dsp/envelopes/PeakMeter.h"
#include "effects/families.h"
#include "effects/frame/MeteredFx.h"
#include "effects/frame/knobLaws.h"
#include "effects/reverb/rack/FDNReverb.h"
#include "effects/reverb/rack/rackPanel.h"

namespace {

constexpr MeterRow kMeters[] = {vuMeter("Output", 0)};

/// A studio rack: an engine for each channel, and the width between them.
class FxReverbProRack final : public MeteredFx<1, StereoFx> {
public:
    FxReverbProRack() : MeteredFx(kRackRows) {
        tune();
        // PreDelay, Early, Late, Decay and HighDecay are not listed, since load sets them along
        // with Type.
        setDefaults(
            {LowCut, LowHz, LowGain, HighHz, HighGain, Mix, Type, Width, Balance, Presence});
    }

    void onSampleRateChanged() override {
        for (Side& side : m_sides) side.engine.onSampleRateChanged();
        tune();
        // A type brings its own values along, which the player may have changed.
        const std::vector<float> all{values().begin(), values().end()};
        // Type goes first because load overwrites the knobs given back below. LowHz and HighHz
        // bring the shelves to the new rate.
        applyAgain({Type, LowCut, LowHz, HighHz});
        // Without this, a Decay of 0.8 would stay at the 0.5 that load gives it.
        for (const int param : {PreDelay, Early, Presence, Late, Decay, HighDecay}) {
            setParameter(param, all[static_cast<std::size_t>(param)]);
        }
    }
    void reset() override {
        for (Side& side : m_sides) side.engine.reset();
        m_offset.clear();
    }

    std::span<const MeterRow> meterRows() const override { return kMeters; }

private:
    static constexpr float kOffsetSeconds = 0.002f;  // the right channel comes later
    static constexpr std::size_t kChunk = 64;

    struct Side {
        FDNReverb engine;
        FiltBiquad lowCut, lowShelf, highShelf;
        std::array<float, kChunk> wet;
    };

    float reading(int32_t) noexcept override { return onVuScale(m_meter.db()); }

    void apply(int param, float given) override {
        // Type is looked up by the value as given; the other knobs go through turned first.
        const float value = turned(given);
        switch (param) {
            case Type: return load(rackRoomOf(given));
            case LowCut:
                for (Side& side : m_sides)
                    side.lowCut.designLowShelf(rackLowCutDb(value), 80.0f, 1.0f);
                return;
            case PreDelay: return toEngines(FDNReverb::WetDelay, value);
            case Early: return toEngines(FDNReverb::EarlyGain, value);
            case Presence: return toEngines(FDNReverb::Presence, value);
            // The room decides what the knob's ends mean: with least 0.2 and most 0.6, a value of
            // 0.5 sends 0.4 to the engines.
            case Late: return toEngines(FDNReverb::LateGain, m_room->late.at(value));
            case Decay: return toEngines(FDNReverb::LowDecay, m_room->decay.at(value));
            case HighDecay: return toEngines(FDNReverb::HighDecay, m_room->highDecay.at(value));
            case Width:
                // The halves make up for widen, which forms sum and difference twice and so
                // doubles the sound. At 0 both gains are 0.5 and nothing changes; at 1 the
                // difference is 12 dB up and the sum 12 dB down.
                m_sideGain.set(0.5f * dbToGain(12.0f * value));
                m_midGain.set(0.5f * dbToGain(-12.0f * value));
                return;
            case Balance: {
                const float gain = dbToGain(rackBalanceDb(value));
                // Above the middle the left side is turned down, below it the right: 0.75 gives
                // the left -6 dB and leaves the right at 1.
                m_balance[0].set(value > 0.5f ? gain : 1.0f);
                m_balance[1].set(value > 0.5f ? 1.0f : gain);
                return;
            }
            case Mix: return m_mix.set(1.0f - value, value);
            // LowHz, LowGain, HighHz and HighGain end here; a change to one designs both shelves
            // anew.
            default: return designShelves();
        }
    }
    // The 10 ms beyond the offset leave room for the chunk that is written before it is read: at
    // 44.1 kHz the line holds about 529 frames, and playChunk reaches back 88 + 64 = 152.
    void tune() { m_offset.resize(kOffsetSeconds + 0.01f, g_sampleRate); }
    void toEngines(FDNReverb::Param param, float value) {
        for (Side& side : m_sides) side.engine.setParameter(param, value);
    }
    void load(const RackRoom* room) {
        // A value that stands for no room leaves the present room and its engine values in place.
        if (!room) return;
        // Set before the knobs below, as Late, Decay and HighDecay are worked out from the ranges
        // of m_room.
        m_room = room;
        for (Side& side : m_sides) side.engine.load(room->engine);
        setParameter(PreDelay, 0.25f);
        setParameter(Early, room->early);
        // The middle of the room's own ranges.
        for (const RackKnob param : {Late, Decay, HighDecay}) setParameter(param, 0.5f);
        setParameter(Presence, value(Presence));  // the player's, not the room's
    }
    void designShelves() noexcept {
        // Takes the stored values, so all four knobs count, whichever of them was moved.
        const auto knob = [this](int param) { return turned(value(param)); };
        for (Side& side : m_sides) {
            side.lowShelf.designLowShelf(rackShelfDb(knob(LowGain)), rackLowHz(knob(LowHz)), 0.7f);
            side.highShelf.designLowShelf(rackShelfDb(knob(HighGain)), rackHighHz(knob(HighHz)),
                                          0.7f);
        }
    }

    void run(std::span<float> left, std::span<float> right) noexcept override {
        for (std::size_t done = 0; done < left.size(); done += kChunk) {
            const std::size_t size = std::min(kChunk, left.size() - done);
            // An empty right side means one channel; it is passed on as it is, because cutting a
            // piece out of it would reach beyond its end.
            playChunk(left.subspan(done, size), right.empty() ? right : right.subspan(done, size));
        }
        // The meter follows the left channel after dry and wet have been joined.
        m_meter.process(left);
    }
    void playChunk(std::span<float> left, std::span<float> right) noexcept {
        const std::span wetLeft{m_sides[0].wet.data(), left.size()};
        const std::span wetRight{m_sides[1].wet.data(), right.size()};
        // Both engines read the untouched input; left and right are first changed when the dry
        // gain is applied.
        reverberate(m_sides[0], left);
        if (!right.empty()) {
            reverberate(m_sides[1], right);
            m_offset.write(wetRight);
            const auto offset = static_cast<int32_t>(kOffsetSeconds * g_sampleRate);
            // The chunk has already been written, so its length is added to the offset to reach
            // the right frames.
            m_offset.readAhead(offset + static_cast<double>(right.size()), 0.0, wetRight);
            widen(wetLeft, wetRight);
            m_balance[0].scale(wetLeft);
            m_balance[1].scale(wetRight);
        }
        m_mix.wet.scale(wetLeft, wetRight);
        m_mix.dry.scale(left, right);
        std::ranges::transform(left, wetLeft, left.begin(), std::plus());
        std::ranges::transform(right, wetRight, right.begin(), std::plus());
    }
    // Leaves the input as it is: the first filter copies into wet, and the later stages work in
    // place there.
    static void reverberate(Side& side, std::span<const float> in) noexcept {
        const auto frames = static_cast<int32_t>(in.size());
        float* wet = side.wet.data();
        side.lowCut.process(in.data(), wet, frames);
        side.engine.processBlock(&wet, &wet, frames);
        side.lowShelf.process(wet, wet, frames);
        side.highShelf.process(wet, wet, frames);
    }
    void widen(std::span<float> left, std::span<float> right) noexcept {
        const auto toSumAndDifference = [&] {
            for (std::size_t i = 0; i < left.size(); ++i) {
                const float sum = left[i] + right[i];
                // The right sample needs the old left one, so the sum waits in a variable.
                right[i] = left[i] - right[i];
                left[i] = sum;
            }
        };
        toSumAndDifference();
        m_midGain.scale(left);
        m_sideGain.scale(right);
        // Back to left and right. With left 1, right 0 and a width of 0.5, the sum becomes about
        // 0.25 and the difference about 1, which gives 1.25 and -0.75.
        toSumAndDifference();
    }

    std::array<Side, 2> m_sides;
    // Gives the ranges a room to refer to before a type is loaded.
    const RackRoom* m_room = rackRoomOf(0.0f);
    DelayLine m_offset;
    Glide m_sideGain, m_midGain;
    std::array<Glide, 2> m_balance;
    MixGlide m_mix;
    PeakMeter m_meter;
};

// clang-format off
constexpr EffectEntry
    kEightHalls = {"Ulvo2.ReverbProRack", make<FxReverbProRack>, Category::RVB, "Eight Halls", "Reverb, studio rack", Figure::Plate};

constexpr EffectEntry kEffects[] = {
    kEightHalls, alsoAs("VANTLE.ReverbProRack", kEightHalls),
};
// clang-format on

}  // namespace

// The table is static, so the span stays valid for the whole run.
std::span<const EffectEntry> rackReverbEffects() { return kEffects; }
