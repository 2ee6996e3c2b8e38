/*
 * Lets the loudness of the sound push its own bias, as charge building up in a circuit does. Each
 * stage works in chunks: it scales the sound by the drive, follows the mean magnitude of the
 * result, and adds a shift made from that envelope plus a fixed offset. ShiftedClipper and
 * SoftKnee then clip the shifted sound, while BiasShift leaves it unclipped. prepare() must come
 * before run(), since it gives the envelope its rate; clear() empties the envelope and ends the
 * glides.
 */
#include "effects/circuit/envelopeCurves.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "dsp/amp/clippers.h"
#include "dsp/envelopes/Glide.h"
#include "dsp/filters/FiltOnePole.h"
#include "dsp/math/hotLoop.h"
#include "dsp/math/inParts.h"
#include "dsp/math/shareOfStep.h"

namespace {

// Bounds the buffers on the stack; longer signals are cut into parts of at most this size.
constexpr std::size_t kChunk = 256;
using Chunk = std::array<float, kChunk>;

HOT_LOOP void magnitudes(const float* sound, float* out, std::size_t frames) noexcept {
    for (std::size_t i = 0; i < frames; ++i) out[i] = std::abs(sound[i]);
}

/// Follows the mean magnitude of the sound. The attack is no slower than the release.
class Envelope {
public:
    explicit Envelope(const EnvelopeTimes& times) : m_times(times) {}
    // Until this is called both shares are 0 and the envelope does not move. The times become
    // counts of samples at the oversampled rate, and those become the share of the way covered
    // with each sample.
    void adoptRate(float rateHz) noexcept {
        m_attack = shareOfStep(rateHz * m_times.attackSeconds);
        m_release = shareOfStep(rateHz * m_times.releaseSeconds);
        m_filter.setLowPassCoefficient(m_attack);
    }
    void clear() noexcept { m_filter.clear(); }
    void follow(std::span<const float> sound, float* out) noexcept {
        magnitudes(sound.data(), out, sound.size());
        // With equal times the follower is a plain low-pass, so the filter can do the whole block.
        if (m_attack == m_release) {
            return m_filter.processLowPass(out, out, static_cast<int32_t>(sound.size()));
        }
        // In double, as a slow release changes the value by so little per sample that floats would
        // round much of it away.
        const double attack = m_attack, release = m_release;
        double now = m_filter.smoothedValue();
        for (float& value : std::span(out, sound.size())) {
            // The larger result picks the right speed by itself. With shares of 0.5 and 0.1 and an
            // envelope at 0.4, a sample of 1 gives 0.7 or 0.46, so the attack wins; a sample of 0
            // gives 0.2 or 0.36, so the release does. This holds only while the attack share is
            // not the smaller one.
            now = std::max(now * (1.0 - attack) + value * attack,
                           now * (1.0 - release) + value * release);
            value = static_cast<float>(now);
        }
        // Handed back to the filter, so that both branches go on from the same state.
        m_filter.setSmoothedValue(static_cast<float>(now));
    }

private:
    EnvelopeTimes m_times;
    float m_attack = 0.0f;
    float m_release = 0.0f;
    FiltOnePole m_filter;
};

// The push levels off below 1 however loud the sound gets: 1 becomes 0.5 and 3 becomes 0.75. The
// offset is added afterwards and is not held back.
HOT_LOOP void shiftBias(float* sound, const float* envelope, const float* offset,
                        std::size_t frames, float weight) noexcept {
    for (std::size_t i = 0; i < frames; ++i) {
        const float push = weight * envelope[i];
        sound[i] += push / (push + 1.0f) + offset[i];
    }
}

class BiasShift : public CircuitStage {
public:
    using CircuitStage::CircuitStage;
    void prepare(const StageNumbers&) override { m_envelope.adoptRate(rateHz()); }
    void set(const StageNumbers& n) noexcept override {
        const auto [drive, weight, offset, _] = n;
        m_drive.set(drive);
        // Unlike drive and offset, the weight takes effect at once.
        m_weight = weight;
        m_offset.set(offset);
    }
    void clear() noexcept override {
        m_envelope.clear();
        for (Glide* setting : {&m_drive, &m_offset}) setting->arrive();
    }
    void run(CircuitSignal& signal) noexcept override {
        inParts<kChunk>(signal.now, [this](std::span<float> part) {
            Chunk envelope, offset;
            // The drive comes before the envelope, so a higher drive also shifts the bias further.
            m_drive.scale(part);
            m_envelope.follow(part, envelope.data());
            m_offset.fill({offset.data(), part.size()});
            shiftBias(part.data(), envelope.data(), offset.data(), part.size(), m_weight);
        });
    }

private:
    Glide m_drive{m_oversampling * 0.006f};
    Glide m_offset{m_oversampling * 0.012f};
    float m_weight = 0.0f;
    Envelope m_envelope{{}};
};

// A BiasShift followed by a clipper. The inner stage is not known to anyone else, so each call has
// to be passed on to it; without prepare() its envelope would have no rate.
class ShiftedClipper : public CurveStage {
public:
    explicit ShiftedClipper(float oversampling) : m_shift(oversampling) {}
    void prepare(const StageNumbers& n) override { m_shift.prepare(n); }
    void set(const StageNumbers& n) noexcept override { m_shift.set(n); }
    void clear() noexcept override {
        m_shift.clear();
        m_before = {};
    }
    void run(CircuitSignal& signal) noexcept override {
        m_shift.run(signal);
        bend(m_before, signal.now, clipByTransistors);
    }

private:
    BiasShift m_shift;
    SampleBefore m_before;
};

class SoftKnee : public CurveStage {
public:
    SoftKnee(const EnvelopeTimes& times, float oversampling)
        : CurveStage(oversampling), m_envelope(times) {}
    void prepare(const StageNumbers&) override { m_envelope.adoptRate(rateHz()); }
    void set(const StageNumbers& n) noexcept override {
        const auto [drive, feedback, offset, level] = n;
        m_drive.set(drive);
        m_feedback.set(feedback);
        m_offset.set(offset);
        m_level.set(level);
    }
    void clear() noexcept override {
        m_envelope.clear();
        m_before = {};
        for (Glide* setting : {&m_drive, &m_feedback, &m_offset, &m_level}) setting->arrive();
    }
    void run(CircuitSignal& signal) noexcept override {
        inParts<kChunk>(signal.now, [this](std::span<float> part) {
            Chunk shift, offset;
            m_drive.scale(part);
            m_envelope.follow(part, shift.data());
            // Scales the envelope, not the sound: this sets how far loudness pushes the bias.
            m_feedback.scale({shift.data(), part.size()});
            m_offset.fill({offset.data(), part.size()});
            for (std::size_t i = 0; i < part.size(); ++i) part[i] += shift[i] + offset[i];
            // m_before outlives the chunk, so the clipper sees no seam between two parts.
            bend(m_before, part, clipAtKnee);
            // After the clipping, so the level changes only the loudness and not the amount of
            // distortion.
            m_level.scale(part);
        });
    }

private:
    // The bias is slower than the gains, or it would thump.
    Glide m_drive{m_oversampling * 0.004f};
    Glide m_feedback{m_oversampling * 0.012f};
    Glide m_offset{m_oversampling * 0.012f};
    Glide m_level{m_oversampling * 0.004f};
    Envelope m_envelope;
    SampleBefore m_before;
};

}  // namespace

std::unique_ptr<CircuitStage> makeEnvelopeCurve(const Stage& stage, float oversampling) {
    switch (stage.kind) {
        case Stage::Kind::BiasShift: return std::make_unique<BiasShift>(oversampling);
        case Stage::Kind::ShiftedClipper: return std::make_unique<ShiftedClipper>(oversampling);
        // The only stage here that takes its envelope times from the description; the other two
        // use the default ones.
        case Stage::Kind::SoftKnee: return std::make_unique<SoftKnee>(stage.envelope, oversampling);
        default: return nullptr;
    }
}
