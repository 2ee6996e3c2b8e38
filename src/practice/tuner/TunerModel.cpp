/*
 * Runs the tuner on the audio thread and hands the main thread what a string was found to play.
 * Each reading passes through m_string and travels in m_news with the round it was heard in.
 */
#include "practice/tuner/TunerModel.h"

#include <algorithm>

int TunerModel::Process(const ProcessBuffers& buffers) noexcept {
    if (!active) return 0;
    listen(buffers.inputs[0].span());
    buffers.outputs[0].resize(buffers.frames());
    std::ranges::fill(buffers.outputs[0].span(), 0.0f);
    return 1;
}

void TunerModel::listen(std::span<const float> samples) noexcept {
    // listenAnew only raises the number; the audio thread, which owns this state, clears it here.
    if (const unsigned round = m_round; round != m_heardRound) {
        m_heardRound = round;
        tuner.Forget();
        m_string = {};
    }
    constexpr std::size_t kLessThanAHop = 1024;  // so that no reading is missed
    for (std::size_t at = 0; at < samples.size(); at += kLessThanAHop) {
        if (!tuner.Process(samples.subspan(at, std::min(kLessThanAHop, samples.size() - at))))
            continue;
        m_string.follow(tuner, m_silence);
        m_news.set({m_string.reading(), m_heardRound});
    }
}

TunerReading TunerModel::stringReading() noexcept {
    const News& news = m_news.get();
    // News from before the last listenAnew may still lie here and must not be shown.
    return news.round == m_round ? news.reading : TunerReading{};
}

void TunerModel::SetDetectionThreshold(float value) {
    // The slider's first position, 0.024, gives 0.003, the default of Thresholds.
    m_thresholds.faintest = 0.125f * value;
    tuner.SetThresholds(m_thresholds);
}

void TunerModel::SetNoHarmonicThreshold(float value) {
    m_thresholds.quietest = std::max(0.5f * value, 1e-6f);  // a divisor
    tuner.SetThresholds(m_thresholds);
}

/// The sound may be running unless the rate is a new one.
void TunerModel::SetFormat(const SystemParam& newFormat, uint32_t) {
    // A new rate sets up the spectrum again, which allocates, so no block may be running then.
    if (newFormat.sampleRate == m_rateHz) return;
    m_rateHz = newFormat.sampleRate;
    tuner.SetSampleRate(static_cast<float>(m_rateHz));
}
