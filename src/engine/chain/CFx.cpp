/*
 * Wraps one DSP effect as a stage of the chain and keeps its switch, trim and treadle state. For
 * sound, Process collects the channel pointers, runs the effect and then applies the gliding trim.
 * On the main thread, changes to switch, rate, values or channels set m_changed, by which Settle
 * knows whether the effect has anything to catch up on. Without an effect, sound is copied through
 * and there are no parameters.
 */
#include "engine/chain/CFx.h"

#include <algorithm>
#include <array>

#include "core/debugOutput.h"
#include "core/text/formatWide.h"
#include "engine/graph/AudioProcessorGroup.h"

void CFx::ActivateFx() {
    if (active) return;
    Activate();
    // Clear also drops m_changed, so the mark has to be set after it.
    if (m_effect && m_effect->isResting()) Clear();
    if (m_effect) m_effect->setEnabled(true);
    m_changed = true;
    notify(&IFxObserver::OnFxActiveStateChanged, this);
}

void CFx::Deactivate() {
    if (!active) return;
    // Named with its class, as the plain name would call this very method again.
    AudioProcessor::Deactivate();
    if (m_effect) m_effect->setEnabled(false);
    m_changed = true;
    notify(&IFxObserver::OnFxActiveStateChanged, this);
}

void CFx::Clear() {
    if (m_effect) m_effect->clear();
    m_changed = false;
}

int CFx::Process(const ProcessBuffers& buffers) noexcept {
    // The pointer arrays below have room for kMaxChannels only.
    const int32_t channels = std::min(buffers.channels, kMaxChannels);
    const int32_t frames = buffers.frames();
    std::array<float*, kMaxChannels> ins{}, outs{}, sides{};
    for (int32_t c = 0; c < channels; ++c) {
        ins[c] = buffers.inputs[c].buffer();
        outs[c] = buffers.outputs[c].resize(frames);
        if (buffers.sideChainInputs) sides[c] = buffers.sideChainInputs[c].buffer();
    }
    ProcessLocked({channels, frames, ins.data(), outs.data(),
                   buffers.sideChainInputs ? sides.data() : nullptr});
    ApplyTrim(buffers);
    return 1;
}

void CFx::ApplyTrim(const ProcessBuffers& buffers) noexcept {
    // Switched off, the target is 1, so the sound passing through glides back to its own level.
    m_trimHeard.set(active ? m_trim.load() : 1.0f);
    if (m_trimHeard.restsAt(1.0f)) return;
    const bool isStereo = buffers.channels > 1;
    m_trimHeard.scale(buffers.outputs[0].span(),
                      isStereo ? buffers.outputs[1].span() : std::span<float>());
}

void CFx::ProcessLocked(const IFxCommon::ProcessParam& param) noexcept {
    if (m_effect) return m_effect->processAndSpread(param);
    for (int32_t c = 0; c < param.iChannels; ++c) {
        // With one buffer for both, the sound is already in place.
        if (param.ppInputs[c] == param.ppOutputs[c]) continue;
        std::copy_n(param.ppInputs[c], param.iFrames, param.ppOutputs[c]);
    }
}

std::string CFx::GetName() { return toUtf8(GetDescriptorId()); }

void CFx::SetFormat(const SystemParam& newFormat, uint32_t mask) {
    if (!m_effect) return;
    const auto rate = static_cast<float>(newFormat.sampleRate);
    // A chain that was given no format yet must not change the rate of the whole program.
    const bool known = newFormat.sampleRate != SystemParam{}.sampleRate;
    // The same rate again changes nothing, so it must not cause another settling.
    if ((mask & kRateChanged) && known && rate != m_effect->sampleRate()) {
        m_effect->setSampleRate(rate);
        m_changed = true;
    }
    if (mask & kTempoChanged) m_effect->setTempo(newFormat.tempo);
}

int CFx::GetParameterCount() { return m_effect ? m_effect->getParameterCount() : 0; }

float CFx::GetParameter(int index) {
    return HasParameter(index) ? m_effect->getParameter(index) : 0.0f;
}

std::wstring CFx::GetParameterText(int index) {
    return HasParameter(index) ? m_effect->getParameterText(index) : std::wstring{};
}

void CFx::SetParameter(int index, float value) {
    // A value set by other means than the foot becomes the stored one.
    if (m_beforeFoot && m_beforeFoot->first == index) m_beforeFoot.reset();
    // An index that the effect lacks is dropped without the log entry that HasParameter would
    // write.
    if (m_effect && index >= 0 && index < GetParameterCount()) {
        m_effect->setParameter(index, value);
        m_changed = true;
    }
    notify(&IFxObserver::OnFxParameterValueChanged, this, index);
}

void CFx::MoveTreadle(int index, float position) {
    // Read first, because SetParameter forgets it. With 0.3 set and the foot moving to 0.8, then
    // 0.9, the stored value stays 0.3 throughout. Only one treadle is remembered: moving another
    // index takes its place.
    const float stored = StoredParameter(index);
    SetParameter(index, position);
    m_beforeFoot = {index, stored};
}

float CFx::StoredParameter(int index) {
    const bool isUnderFoot = m_beforeFoot && m_beforeFoot->first == index;
    return isUnderFoot ? m_beforeFoot->second : GetParameter(index);
}

bool CFx::HasParameter(int index) {
    if (m_effect && index >= 0 && index < GetParameterCount()) return true;
    debugOutput(__FILE__, __LINE__,
                "Trying to assign parameter value which index exceeds fx's total parameter count.");
    debugOutput(__FILE__, __LINE__,
                "%ls's total parameter count is %d,but trying to assign param index:%d",
                GetDescriptorId().c_str(), GetParameterCount(), index);
    return false;
}

void CFx::ResetFx() {
    if (m_effect) m_effect->reset();
}

void CFx::SetChannels(int channels) {
    // The chain calls this for every effect whenever it arranges channels, so an unchanged count
    // must not mark a change.
    if (channels == m_channels) return;
    m_channels = channels;
    if (m_effect) m_effect->setChannels(channels);
    m_changed = true;
}

void CFx::Settle() {
    if (m_effect && m_changed) m_effect->settle();
    m_changed = false;
    // Outside the condition, since SetTrim doesn't set m_changed.
    m_trimHeard.arrive();
}

void CFx::Mend() {
    if (!m_effect || !m_effect->isBroken()) return;
    const auto now = std::chrono::steady_clock::now();
    // Counted from the last mending: breaks at 10.0 s and 10.6 s switch the effect off, while at
    // 10.0 s and 11.5 s it is merely cleared twice.
    const bool again = now - m_mended < std::chrono::seconds(1);
    m_mended = now;
    if (again) {
        Deactivate();
        debugOutput(__FILE__, __LINE__, "%s broke twice and was switched off", GetName().c_str());
    }
    m_effect->clear();
    // Last, so that observers meet an effect that is already off and cleared.
    if (again) notify(&IFxObserver::OnFxFailed, this);
}
