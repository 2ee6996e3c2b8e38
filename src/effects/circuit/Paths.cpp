/*
 * Sums parallel branches: each awake branch runs its stages on a copy of the input, its gain
 * scales the result, and the total replaces the sound. Before that, the wanted gains decide which
 * branches wake or go to sleep. A newly woken one runs at its old gain until its warm-up has
 * elapsed, and no gain gets a new target until then.
 */
#include "effects/circuit/Paths.h"

#include <algorithm>

#include "dsp/sampleRate.h"

namespace {
constexpr float kWarmUpSeconds = 0.04f;  // five time constants of a DC blocker at 20 Hz
}

void Path::clear() noexcept {
    for (CircuitStage* stage : m_stages) stage->clear();
}

void Path::run(CircuitSignal& signal) noexcept {
    for (CircuitStage* stage : m_stages) stage->run(signal);
}

Paths::Paths() {
    for (AutoBuffer* buffer : {&m_work, &m_sum}) buffer->reserve(CircuitSignal::kUsualFrames);
}

void Paths::clear() noexcept {
    for (Branch& branch : m_branches) {
        branch.isAwake = false;
        branch.warmUpFrames = 0;
        branch.gain.arrive();
    }
    m_wasHeard = false;
}

void Paths::run(CircuitSignal& signal) noexcept {
    followControls();
    m_wasHeard = true;
    for (AutoBuffer* buffer : {&m_work, &m_sum}) {
        buffer->resize(static_cast<int32_t>(signal.now.size()));
    }
    std::ranges::fill(m_sum.span(), 0.0f);
    for (Branch& branch : m_branches) {
        if (branch.isAwake) addToSum(branch, signal.now);
    }
    std::ranges::copy(m_sum.span(), signal.now.begin());
}

void Paths::followControls() noexcept {
    bool isWarmingUp = false;
    for (Branch& branch : m_branches) {
        if (branch.path->wantedGain() != 0.0f) {
            if (!branch.isAwake) wake(branch);
        } else if (branch.gain.isSilent()) {
            branch.isAwake = false;
            // Sleep also drops a warm-up that was cut short, or a path that is no longer wanted
            // would hold back the other gains.
            branch.warmUpFrames = 0;
        }
        isWarmingUp |= branch.warmUpFrames > 0;
    }
    if (isWarmingUp) return;  // all gains wait, so that a crossfade has no hole
    for (Branch& branch : m_branches) {
        const float wanted = branch.path->wantedGain();
        branch.gain.set(wanted);
    }
}

void Paths::wake(Branch& branch) const noexcept {
    branch.path->clear();
    branch.isAwake = true;
    // The first run after a clear has no earlier sound to fade from, so nothing waits, and a path
    // without stages has no offset to lose. Otherwise 44,100 Hz gives about 1,764 frames.
    if (m_wasHeard && !branch.path->isDirect()) {
        branch.warmUpFrames = static_cast<int32_t>(kWarmUpSeconds * g_sampleRate);
    }
}

void Paths::addToSum(Branch& branch, std::span<const float> input) noexcept {
    const std::span<float> work = m_work.span();
    std::ranges::copy(input, work.begin());
    m_signal.now = m_signal.block = work;
    branch.path->run(m_signal);
    branch.gain.scale(work);
    std::ranges::transform(work, m_sum.span(), m_sum.buffer(), std::plus<>());
    branch.warmUpFrames = std::max(0, branch.warmUpFrames - m_work.size);
}
