/*
 * Runs a biquad over blocks and moves to a new design without a jump. process splits a block into
 * parts: a glide or a crossfade while a change is under way, and the SIMD form otherwise. The last
 * two inputs and outputs are kept up to date beside the ringing, so that the sound can pass
 * between the single-sample recursion and the SIMD form. processPrecise has a state of its own and
 * applies a new design at once.
 */
#include "dsp/filters/FiltBiquad.h"

#include <algorithm>
#include <utility>

#include "dsp/math/smoothStep.h"

// Like the other designs, this goes through setCoefficients, which ignores an unchanged result.
// Asking for the same design again therefore starts no glide.
void FiltBiquad::designPeaking(float gainDb, float freqHz, float q) noexcept {
    setCoefficients(biquad::peaking(gainDb, freqHz, q));
}

void FiltBiquad::designLowPass(float gainDb, float freqHz, float q) noexcept {
    setCoefficients(biquad::lowPass(gainDb, freqHz, q));
}

void FiltBiquad::designHighPass(float gainDb, float freqHz, float q) noexcept {
    setCoefficients(biquad::highPass(gainDb, freqHz, q));
}

void FiltBiquad::designBandPass(float gainDb, float freqHz, float q) noexcept {
    setCoefficients(biquad::bandPass(gainDb, freqHz, q));
}

void FiltBiquad::designLowShelf(float gainDb, float freqHz, float slope) noexcept {
    setCoefficients(biquad::lowShelf(gainDb, freqHz, slope));
}

void FiltBiquad::designHighShelf(float gainDb, float freqHz, float slope) noexcept {
    setCoefficients(biquad::highShelf(gainDb, freqHz, slope));
}

void FiltBiquad::designFirstOrderShelf(double dcGain, double nyquistGain, double freqHz) noexcept {
    setCoefficients(biquad::firstOrderShelf(dcGain, nyquistGain, freqHz));
}

void FiltBiquad::process(const float* in, float* out, int32_t frames) noexcept {
    while (frames > 0) {
        // A design that comes during a crossfade waits for its end; one that comes during a glide
        // starts a new glide from the coefficients reached so far. After a change, 600 frames are
        // split into 256 and 344.
        if (m_isNew && !m_startsAfresh) startGlide();
        const int32_t part = m_toGlide > 0 ? std::min(frames, m_toGlide) : frames;
        if (m_toGlide == 0) {
            run(in, out, part);
        } else {
            m_startsAfresh ? fade(in, out, part) : glide(in, out, part);
        }
        in += part;
        out += part;
        frames -= part;
    }
}

void FiltBiquad::startGlide() noexcept {
    m_isNew = false;
    m_toGlide = m_wasHeard ? kGlide : 0;
    // Two octaves away, a filter would swing out with what its output does now.
    const double ratio = (1.0 + m_now.a1 + m_now.a2) / (1.0 + m_c.a1 + m_c.a2);
    m_startsAfresh = m_wasHeard && (ratio > 16.0 || 16.0 * ratio < 1.0);
    m_next = m_c;
    m_heardByNext = {};
    if (!m_wasHeard) m_now = m_c;
}

void FiltBiquad::run(const float* in, float* out, int32_t frames) noexcept {
    m_wasHeard = true;
    // Read before processing, which may overwrite the input. A part of one frame takes its older
    // values from the previous state.
    const float x2 = frames > 1 ? in[frames - 2] : m_heard.x1;
    const float y2 = m_heard.y1;
    m_heard = {in[frames - 1], x2, 0.0f, 0.0f};
    lanes().process(in, out, frames, m_ringing);
    m_heard.y1 = out[frames - 1];
    m_heard.y2 = frames > 1 ? out[frames - 2] : y2;
}

void FiltBiquad::glide(const float* in, float* out, int32_t frames) noexcept {
    // Spread over the frames still to go, so a glide cut up by short blocks keeps its pace and
    // arrives on time.
    const double share = 1.0 / m_toGlide;
    const BiquadCoefficients step = {(m_c.b0 - m_now.b0) * share, (m_c.b1 - m_now.b1) * share,
                                     (m_c.b2 - m_now.b2) * share, (m_c.a1 - m_now.a1) * share,
                                     (m_c.a2 - m_now.a2) * share};
    for (int32_t i = 0; i < frames; ++i) {
        m_now.b0 += step.b0;
        m_now.b1 += step.b1;
        m_now.b2 += step.b2;
        m_now.a1 += step.a1;
        m_now.a2 += step.a2;
        out[i] = static_cast<float>(m_heard.next(m_now, in[i]));
    }
    m_toGlide -= frames;
    // Removes the rounding errors that the additions have gathered.
    if (m_toGlide == 0) m_now = m_c;
    m_ringing = m_heard.ringing(m_c);
}

/// The new filter begins in silence, and the sound crossfades to it.
void FiltBiquad::fade(const float* in, float* out, int32_t frames) noexcept {
    for (int32_t i = 0; i < frames; ++i) {
        const double x = in[i];
        const double before = m_heard.next(m_now, x), after = m_heardByNext.next(m_next, x);
        // The old filter's share, before smoothing, falls from 255 / 256 to 0 at the last frame.
        const float left = smoothStep(static_cast<float>(--m_toGlide) / kGlide);
        out[i] = static_cast<float>(after + left * (before - after));
    }
    if (m_toGlide > 0) return;
    m_startsAfresh = false;
    // The new filter's own memory takes over, so the SIMD form goes on from what was just heard.
    m_now = m_next;
    m_heard = m_heardByNext;
    m_ringing = m_heard.ringing(m_now);
}

double FiltBiquad::Heard::next(const BiquadCoefficients& c, double x) noexcept {
    const double y = c.b0 * x + c.b1 * x1 + c.b2 * x2 - c.a1 * y1 - c.a2 * y2;
    x2 = std::exchange(x1, x);
    y2 = std::exchange(y1, y);
    return y;
}

BiquadLanes::Ringing FiltBiquad::Heard::ringing(const BiquadCoefficients& c) const noexcept {
    const double next = c.b1 * x1 + c.b2 * x2 - c.a1 * y1 - c.a2 * y2;
    // One more sample of silence: the input at x1 has moved on to b2, and y1 to a2.
    const double after = c.b2 * x1 - c.a1 * next - c.a2 * y1;
    return {static_cast<float>(next), static_cast<float>(after - next)};
}

void FiltBiquad::processPrecise(const float* in, float* out, int32_t frames) noexcept {
    // The first state is the next output without input, the second leads to the one after.
    const double after = m_s2 - m_c.a1 * m_s1;
    BiquadLanes::Ringing ringing{static_cast<float>(m_s1), static_cast<float>(after - m_s1)};
    lanes().process(in, out, frames, ringing);
    m_s1 = ringing.next;
    // The first conversion solved for the second state. With a1 = -1.5 and states 1 and -0.7, the
    // step is -0.2, and 0.8 - 1.5 gives -0.7 again.
    m_s2 = (m_s1 + ringing.step) + m_c.a1 * m_s1;
}
