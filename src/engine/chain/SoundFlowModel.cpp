#include "engine/chain/SoundFlowModel.h"

#include <algorithm>
#include <chrono>
#include <thread>

#include "core/threads/FlushDenormals.h"
#include "dsp/math/allFinite.h"
#include "dsp/math/smoothStep.h"

namespace {

using Clock = std::chrono::steady_clock;
using namespace std::chrono_literals;

// How a chain comes back, in frames. First it hears the guitar swell, but isn't heard itself: its
// compressors find their gain and its delays fill. At 44,100 Hz these are 5, 15 and 5 ms.
constexpr int kSwell = 220;
constexpr int kUnheard = 660;
constexpr int kRise = 220;
constexpr int kFall = 220;

/// Up from silence within `length` frames, of which `done` have passed.
void rise(std::span<float> sound, int done, int length) noexcept {
    for (float& sample : sound) {
        sample *= smoothStep(static_cast<float>(done++) / static_cast<float>(length));
    }
}

/// Down to silence within kFall frames, of which `done` have passed.
void fall(std::span<float> sound, int done) noexcept {
    for (float& sample : sound) sample *= smoothStep(static_cast<float>(kFall - done++) / kFall);
}

}  // namespace

SoundFlowModel::SoundFlowModel() { m_manager.RegisterEffects(); }

SoundFlowModel::~SoundFlowModel() {
    RemoveAll();  // while the descriptors are alive
}

void SoundFlowModel::SetFormat(const SystemParam& newFormat, uint32_t mask) {
    m_muted = !newFormat.audiobusConnected && newFormat.routeType == RouteClass::BuiltIn;
    Fxs().PushFormat(newFormat, mask);
}

int SoundFlowModel::Process(const ProcessBuffers& buffers) noexcept {
    const FlushDenormals flushed;
    m_lastBlock = Clock::now().time_since_epoch().count();
    const FadeState state = m_fadeState;
    if (state == kFadedOut) {
        for (int32_t c = 0; c < buffers.channels; ++c) {
            buffers.outputs[c].resize(buffers.frames());
            std::ranges::fill(buffers.outputs[c].span(), 0.0f);
        }
        return 1;
    }
    TakeInput(buffers, state);
    ProcessBuffers chain = buffers;
    chain.inputs = m_input.data();
    if (!Fxs().Process(chain)) {
        for (int32_t c = 0; c < buffers.channels; ++c) copyBuffer(m_input[c], buffers.outputs[c]);
    }
    Fade(buffers, state);
    return 1;
}

/// The guitar plays on the first channel. Others in the tree still need the buffers as they came.
/// It fades as the chain does: an echo would repeat the tick of a sound that was cut off.
void SoundFlowModel::TakeInput(const ProcessBuffers& buffers, FadeState state) noexcept {
    const AutoBuffer& guitar = buffers.inputs[0];
    const bool silent = m_muted || !allFinite(guitar.span());
    for (int32_t c = 0; c < buffers.channels; ++c) {
        copyBuffer(guitar, m_input[c]);
        if (silent) std::ranges::fill(m_input[c].span(), 0.0f);
        if (state == kFadingIn) rise(m_input[c].span(), m_fadedIn, kSwell);
        if (state == kFadingOut) fall(m_input[c].span(), m_fadedOut);
    }
}

void SoundFlowModel::Fade(const ProcessBuffers& buffers, FadeState state) noexcept {
    if (state == kFadingIn) {
        for (int32_t c = 0; c < buffers.channels; ++c) {
            rise(buffers.outputs[c].span(), m_fadedIn - kUnheard, kRise);
        }
        m_fadedOut = 0;  // a fall that a dead device never finished
        m_fadedIn += buffers.frames();
        if (m_fadedIn < kUnheard + kRise) return;
        m_fadedIn = 0;
        // Another wish may have come in meanwhile; then that one holds.
        m_fadeState.compare_exchange_strong(state, kSteady);
    } else if (state == kFadingOut) {
        for (int32_t c = 0; c < buffers.channels; ++c) {
            fall(buffers.outputs[c].span(), m_fadedOut);
        }
        m_fadedOut += buffers.frames();
        if (m_fadedOut < kFall) return;
        m_fadedOut = 0;
        m_fadeState.compare_exchange_strong(state, kFadedOut);
    }
}

bool SoundFlowModel::IsPlaying() const noexcept {
    const Clock::time_point last{Clock::duration{m_lastBlock}};
    return Clock::now() - last < 200ms;  // longer than any device's period
}

void SoundFlowModel::FadeOut() noexcept {
    FadeState steady = kSteady;
    m_fadeState.compare_exchange_strong(steady, kFadingOut);
}

void SoundFlowModel::FadeOutAndWait() {
    treadles.Leave();
    if (IsFadedOut()) return;
    const bool wasPlaying = IsPlaying();
    for (int ms = 0; ms < 500 && IsPlaying() && !IsFadedOut(); ++ms) {
        FadeOut();  // again, as the chain may be fading in
        std::this_thread::sleep_for(1ms);
    }
    m_fadeState = kFadedOut;  // also when nobody plays
    Fxs().BeginEdits();
    if (!wasPlaying) return;
    for (CFx& fx : Fxs()) fx.ForgetChanges();
}

void SoundFlowModel::FadeIn() {
    if (!IsFadedOut()) return;
    treadles.Return();
    Fxs().EndEdits();
    for (CFx& fx : Fxs()) fx.Settle();
    if (!m_suspended) m_fadeState = kFadingIn;
}

void SoundFlowModel::Suspend() {
    if (std::exchange(m_suspended, true)) return;
    FadeOutAndWait();
    Fxs().Suspend();
    FadeIn();  // only settles, so that the way back is short
}

void SoundFlowModel::Resume() {
    if (!std::exchange(m_suspended, false)) return;
    treadles.Leave();
    FadeIn();
}

void SoundFlowModel::InsertAllFx() {
    Clear();
    for (auto& [name, category] : m_manager.GetCategories()) {
        const auto& descriptors = category.GetDescriptors();
        if (!descriptors.empty()) Fxs().Insert(Fxs().Count(), descriptors.front()->CreateFx());
    }
    SelectDefaultFx();
}

void SoundFlowModel::Mend() {
    for (CFx& fx : Fxs()) fx.Mend();
}
