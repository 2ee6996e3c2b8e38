/*
 * Runs one or more instances of an effect behind one lock, so that blocks can play while values
 * change. Parameters and binary data are prepared before the lock is taken and set under it. A
 * block goes through process and processAndSpread to the instances, then to guard, which silences
 * output that isn't finite and marks the effect as broken. Growing and clearing build new
 * instances through copies without the lock, swap them in under it and let the old ones die after
 * it.
 */
#include "effects/MultiChannelFx.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <source_location>
#include <stdexcept>

#include "core/threads/FlushDenormals.h"
#include "dsp/math/allFinite.h"
#include "dsp/sampleRate.h"
#include "effects/frame/SecondBranch.h"
#include "effects/registry.h"

namespace DSPLib {
namespace {

constexpr int32_t kSettleCalls = 500, kSettleFrames = 32;

/// A mistake of the caller stops the program and says where it was made.
void expect(bool holds, const char* message,
            std::source_location at = std::source_location::current()) {
    if (holds) return;
    std::fprintf(stderr, "%s: %s: %s\n", at.file_name(), at.function_name(), message);
    std::abort();
}

std::span<float> channel(float* samples, int32_t frames) {
    return {samples, static_cast<std::size_t>(frames)};
}

/// A chain has one branch, and no channels for a second.
std::unique_ptr<IFxCommon> onOneBranch(std::unique_ptr<IFxCommon> fx) {
    // A null effect gives a null routing and passes through, so the constructor can still reject
    // it.
    if (auto* routing = dynamic_cast<SecondBranch*>(fx.get())) routing->setHasSecondBranch(false);
    return fx;
}

}  // namespace

// The key is captured by value, because m_create is called again for later copies.
MultiChannelFx::MultiChannelFx(const std::string& fxid)
    : MultiChannelFx([fxid] { return createEffect(fxid); }) {}

MultiChannelFx::MultiChannelFx(Create create) : MultiChannelFx(std::move(create), {}) {}

MultiChannelFx::MultiChannelFx(Create create, Instances instances)
    : m_create(std::move(create)), m_rate(g_sampleRate), m_pBaseFx(std::move(instances)) {
    // With a list handed over, as clear does, nothing is created here. Otherwise the first
    // instance comes from m_create, since create has been moved from.
    if (m_pBaseFx.empty()) m_pBaseFx.push_back(onOneBranch(m_create()));
    if (!m_pBaseFx.front()) throw std::invalid_argument("invalid fxid");
    first().getChannelType(&m_iChannelType);
}

void MultiChannelFx::setParameter(int32_t index, float value) {
    if (!std::isfinite(value)) return;
    // Two passes: the long step runs for all instances before the lock, and then all take the
    // value under one lock, so no block hears some of them changed and others not.
    for (const auto& fx : m_pBaseFx) fx->prepareParameter(index, value);
    const ScopeLock held(m_lock);
    for (const auto& fx : m_pBaseFx) fx->setParameter(index, value);
}

void MultiChannelFx::reset() {
    const ScopeLock held(m_lock);
    for (const auto& fx : m_pBaseFx) fx->reset();
}

void MultiChannelFx::applySampleRate() {
    const ScopeLock held(m_lock);
    for (const auto& fx : m_pBaseFx) fx->applySampleRate();
    m_rate = g_sampleRate;
}

void MultiChannelFx::setSampleRate(float rate) {
    for (const auto& fx : m_pBaseFx) fx->setSampleRate(rate);
    applySampleRate();
}

void MultiChannelFx::setEnabled(bool on) {
    const ScopeLock held(m_lock);
    m_bEnabled = on;
    for (const auto& fx : m_pBaseFx) fx->setEnabled(on);
}

void MultiChannelFx::standBy() {
    const ScopeLock held(m_lock);
    m_bEnabled = false;
    for (const auto& fx : m_pBaseFx) fx->standBy();
}

void MultiChannelFx::setTempo(float bpm) {
    const ScopeLock held(m_lock);
    for (const auto& fx : m_pBaseFx) fx->setTempo(bpm);
}

void MultiChannelFx::setChannels(int32_t channels) {
    expect(channels > 0, "channel count should larger than 0");
    const auto count = isStereo() ? std::size_t{1} : static_cast<std::size_t>(channels);
    // Declared before the lock and so destroyed after it: the instances that end up here are freed
    // while the audio thread can play on.
    Instances changed;
    if (count > m_pBaseFx.size()) changed = copies(count);
    // When channels are taken away, this keeps push_back from allocating under the lock.
    changed.reserve(m_pBaseFx.size());
    const ScopeLock held(m_lock);
    m_iChannels = channels;
    if (count > m_pBaseFx.size()) m_pBaseFx.swap(changed);
    while (m_pBaseFx.size() > count) {
        changed.push_back(std::move(m_pBaseFx.back()));  // goes after the lock
        m_pBaseFx.pop_back();
    }
}

MultiChannelFx::Instances MultiChannelFx::copies(std::size_t count) {
    Instances fresh;
    for (std::size_t i = 0; i < count; ++i) {
        // Instances beyond the present ones take the last as their model: from 2 to 4, the models
        // are 0, 1, 1, 1.
        IFxCommon& model = *m_pBaseFx[std::min(i, m_pBaseFx.size() - 1)];
        auto fx = onOneBranch(m_create());
        for (int32_t p = 0; p < model.getParameterCount(); ++p) {
            fx->setParameter(p, model.getParameter(p));
        }
        // A created effect lacks the data that was set since, so it is replayed in its stored
        // order, on top of the parameters.
        for (const auto& [id, data] : m_binaryData) {
            fx->setBinaryData(id, data.data(), static_cast<int32_t>(data.size()));
        }
        fx->setTempo(model.getTempo());
        if (m_bEnabled) fx->setEnabled(true);
        fresh.push_back(std::move(fx));
    }
    return fresh;
}

void MultiChannelFx::clear() {
    // A second MultiChannelFx, out of reach of the audio thread, so it can settle while the old
    // instances play on. After the swap it owns the old ones and frees them once the lock,
    // declared later, is released.
    MultiChannelFx fresh(m_create, copies(m_pBaseFx.size()));
    fresh.m_iChannels = m_iChannels;
    fresh.setEnabled(true);
    fresh.settle();
    if (!m_bEnabled) {
        // Settling switched on may have broken an effect that is off. Then unsettled copies
        // replace the instances, and the flag is cleared so that it isn't taken over.
        if (fresh.m_broken.exchange(false)) fresh.m_pBaseFx = copies(m_pBaseFx.size());
        fresh.standBy();
    }
    const ScopeLock held(m_lock);
    m_pBaseFx.swap(fresh.m_pBaseFx);
    m_rate = fresh.m_rate;
    // Reads the old m_broken, so it must come before the next line. Sound that was playing, or was
    // cut off by the break, comes back with a fade.
    m_fadeIn = m_bEnabled || m_broken;
    m_broken = fresh.isBroken();
}

void MultiChannelFx::settle() noexcept {
    const FlushDenormals flushed;
    std::array<std::array<float, kSettleFrames>, 2> in, out;
    std::array<float*, 2> ins{in[0].data(), in[1].data()}, outs{out[0].data(), out[1].data()};
    // The input is zeroed in every round, so an effect that writes into it still gets silence the
    // next time.
    for (int i = 0; i < kSettleCalls; ++i) {
        in = {};
        processAndSpread({2, kSettleFrames, ins.data(), outs.data(), ins.data()});
    }
}

void MultiChannelFx::process(const ProcessParam& param) {
    expect(param.iChannels == m_iChannels, "channels must match");
    processAndSpread(param);
}

void MultiChannelFx::processAndSpread(const ProcessParam& param) noexcept {
    const ScopeLock held(m_lock);
    // While the effect is on, the count stays at 1024. Once off, blocks of 256 frames bring it to
    // 768, 512, 256 and 0, where isResting holds.
    m_framesToFade = m_bEnabled ? kFadeFrames : std::max(0, m_framesToFade - param.iFrames);
    if (m_broken) {
        for (int32_t c = 0; c < param.iChannels; ++c) {
            std::ranges::fill(channel(param.ppOutputs[c], param.iFrames), 0.0f);
        }
        return;
    }
    isStereo() ? first().process(param) : runEach(param);
    guard(param);
}

void MultiChannelFx::runEach(const ProcessParam& param) {
    const int32_t own = std::min(param.iChannels, static_cast<int32_t>(m_pBaseFx.size()));
    for (int32_t c = 0; c < own; ++c) {
        float** side = param.ppSideChainInputs ? param.ppSideChainInputs + c : nullptr;
        m_pBaseFx[static_cast<std::size_t>(c)]->process(
            {1, param.iFrames, param.ppInputs + c, param.ppOutputs + c, side});
    }
    // With one instance and two channels, output 0 is copied to output 1.
    for (int32_t c = own; c < param.iChannels; ++c) {
        std::copy_n(param.ppOutputs[own - 1], param.iFrames, param.ppOutputs[c]);
    }
}

void MultiChannelFx::guard(const ProcessParam& param) noexcept {
    bool finite = true;
    for (int32_t c = 0; c < param.iChannels; ++c) {
        finite = finite && allFinite(channel(param.ppOutputs[c], param.iFrames));
    }
    if (finite && !m_fadeIn) return;
    for (int32_t c = 0; c < param.iChannels; ++c) {
        for (int32_t i = 0; i < param.iFrames; ++i) {
            float& sample = param.ppOutputs[c][i];
            // The fade-in lasts one block: of 256 frames, the first is silent and frame 128 has
            // half its level. One bad sample in one channel silences them all.
            sample =
                finite ? sample * static_cast<float>(i) / static_cast<float>(param.iFrames) : 0.0f;
        }
    }
    m_fadeIn = false;
    m_broken = !finite;
}

IFxCommon& MultiChannelFx::instance(int32_t channel) {
    // A stereo effect has a single instance, so only channel 0 passes, even with two channels set.
    expect(channel >= 0 && static_cast<std::size_t>(channel) < m_pBaseFx.size(),
           "access out of bound channel");
    return *m_pBaseFx[static_cast<std::size_t>(channel)];
}

int32_t MultiChannelFx::realtimeDataSize(int32_t dataId) {
    const ScopeLock held(m_lock);
    int32_t sum = 0;
    for (const auto& fx : m_pBaseFx) sum += fx->realtimeDataSize(dataId);
    return sum;
}

bool MultiChannelFx::getRealtimeData(int32_t dataId, void* buffer, int32_t bufferSize) {
    // A buffer of another size stops the program. realtimeDataSize takes the lock itself, so it is
    // asked before held exists.
    expect(bufferSize == realtimeDataSize(dataId), "bufferSize==realtimeDataSize(dataId)");
    const ScopeLock held(m_lock);
    auto* to = static_cast<char*>(buffer);
    bool all = true;
    for (const auto& fx : m_pBaseFx) {
        const int32_t size = fx->realtimeDataSize(dataId);
        // &= has no short circuit: after a failure the others still write, each at its own place.
        // With two instances of 64 bytes, the second starts at byte 64.
        all &= fx->getRealtimeData(dataId, to, size);
        to += size;
    }
    return all;
}

int32_t MultiChannelFx::getBinaryDataSize(int32_t dataId) {
    const ScopeLock held(m_lock);
    int32_t sum = 0;
    for (const auto& fx : m_pBaseFx) sum += fx->getBinaryDataSize(dataId);
    return sum;
}

bool MultiChannelFx::getBinaryData(int32_t dataId, void* buffer, int32_t bufferSize) {
    expect(bufferSize == getBinaryDataSize(dataId), "bufferSize==getBinaryDataSize(dataId)");
    const ScopeLock held(m_lock);
    auto* to = static_cast<char*>(buffer);
    bool all = true;
    for (const auto& fx : m_pBaseFx) {
        const int32_t size = fx->getBinaryDataSize(dataId);
        all &= fx->getBinaryData(dataId, to, size);
        to += size;
    }
    return all;
}

bool MultiChannelFx::setBinaryData(int32_t dataId, const void* data, int32_t size) {
    for (const auto& fx : m_pBaseFx) fx->prepareBinaryData(dataId, data, size);
    bool all = true;
    {
        const ScopeLock held(m_lock);
        for (const auto& fx : m_pBaseFx) all &= fx->setBinaryData(dataId, data, size);
    }
    const auto* bytes = static_cast<const char*>(data);
    if (!all) return false;
    // The newer data goes to the end even if the id was there: ids set as 1, 2, 1 are kept as 2,
    // 1, the order in which copies replays them.
    std::erase_if(m_binaryData, [&](const auto& earlier) { return earlier.first == dataId; });
    m_binaryData.emplace_back(dataId, std::vector<char>(bytes, bytes + size));
    return true;
}

void MultiChannelFx::setParameter(int32_t index, float value, int32_t channel) {
    if (!std::isfinite(value)) return;
    // Stops the program for a channel without an instance. A value set here survives clear, where
    // copies reads each instance's own values.
    IFxCommon& fx = instance(channel);
    fx.prepareParameter(index, value);
    const ScopeLock held(m_lock);
    fx.setParameter(index, value);
}

float MultiChannelFx::getParameter(int32_t index, int32_t channel) {
    return instance(channel).getParameter(index);
}

std::wstring MultiChannelFx::getParameterText(int32_t index, int32_t channel) {
    return instance(channel).getParameterText(index);
}

std::wstring MultiChannelFx::getParameterText(int32_t index, float value, int32_t channel) {
    return instance(channel).getParameterText(index, value);
}

bool MultiChannelFx::getRealtimeData(int32_t dataId, void* buffer, int32_t size, int32_t channel) {
    IFxCommon& fx = instance(channel);
    const ScopeLock held(m_lock);
    return fx.getRealtimeData(dataId, buffer, size);
}

int32_t MultiChannelFx::realtimeDataSize(int32_t dataId, int32_t channel) {
    IFxCommon& fx = instance(channel);
    const ScopeLock held(m_lock);
    return fx.realtimeDataSize(dataId);
}

bool MultiChannelFx::getBinaryData(int32_t dataId, void* buffer, int32_t size, int32_t channel) {
    IFxCommon& fx = instance(channel);
    const ScopeLock held(m_lock);
    return fx.getBinaryData(dataId, buffer, size);
}

int32_t MultiChannelFx::getBinaryDataSize(int32_t dataId, int32_t channel) {
    IFxCommon& fx = instance(channel);
    const ScopeLock held(m_lock);
    return fx.getBinaryDataSize(dataId);
}

bool MultiChannelFx::setBinaryData(int32_t dataId, const void* data, int32_t size,
                                   int32_t channel) {
    IFxCommon& fx = instance(channel);
    // As in the setter for all, the long step comes before the lock.
    fx.prepareBinaryData(dataId, data, size);
    const ScopeLock held(m_lock);
    return fx.setBinaryData(dataId, data, size);
}

}  // namespace DSPLib
