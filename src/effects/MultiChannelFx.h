#pragma once

#include <atomic>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "core/threads/CppLock.h"
#include "effects/frame/IFxCommon.h"

namespace DSPLib {

/// Any effect on any number of channels, safe to play while it is edited. An effect for one channel
/// runs once for each; an effect that takes all channels runs once.
///
/// Here lives the one lock of an effect. The audio thread holds it for a block; the main thread
/// takes it in everything that touches the sound, and only for as long as copying and swapping
/// take.
class MultiChannelFx : public IFxCommon {
public:
    using Create = std::function<std::unique_ptr<IFxCommon>()>;

    /// Throws std::invalid_argument, "invalid fxid", for a key that the registry doesn't know.
    explicit MultiChannelFx(const std::string& fxid);
    /// For effects that aren't in the registry.
    explicit MultiChannelFx(Create create);

    /// Both steps: the long one without the lock.
    void setParameter(int32_t index, float value) override;
    float getParameter(int32_t index) override { return first().getParameter(index); }
    std::wstring getParameterText(int32_t index) override {
        return first().getParameterText(index);
    }
    std::wstring getParameterText(int32_t index, float value) override {
        return first().getParameterText(index, value);
    }
    int32_t getParameterCount() override { return first().getParameterCount(); }
    void reset() override;
    std::wstring getParameterName(int32_t index) override {
        return first().getParameterName(index);
    }
    void applySampleRate() override;
    void setSampleRate(float rate) override;  // and applies it
    ParameterRange getParameterRange(int32_t index) override {
        return first().getParameterRange(index);
    }
    std::span<const ParamRow> parameterRows() const override {
        return m_pBaseFx.front()->parameterRows();
    }
    std::span<const MeterRow> meterRows() const override { return m_pBaseFx.front()->meterRows(); }
    std::vector<float> panelStops(int32_t index) override { return first().panelStops(index); }
    std::wstring panelText(int32_t index, float value) override {
        return first().panelText(index, value);
    }
    /// As many channels as setChannels was told.
    void process(const ProcessParam& param) override;
    void setEnabled(bool on) override;
    void standBy() override;
    float getTempo() override { return first().getTempo(); }
    void setTempo(float bpm) override;
    void onTempoChanged() override {}
    void getChannelType(int32_t* type) override { *type = 2; }

    // The blocks of all instances, one after another; what is set goes to every instance.
    bool getRealtimeData(int32_t dataId, void* buffer, int32_t bufferSize) override;
    int32_t realtimeDataSize(int32_t dataId) override;
    bool getBinaryData(int32_t dataId, void* buffer, int32_t bufferSize) override;
    int32_t getBinaryDataSize(int32_t dataId) override;
    bool setBinaryData(int32_t dataId, const void* data, int32_t size) override;

    // The same for the instance of one channel.
    void setParameter(int32_t index, float value, int32_t channel);
    float getParameter(int32_t index, int32_t channel);
    std::wstring getParameterText(int32_t index, int32_t channel);
    std::wstring getParameterText(int32_t index, float value, int32_t channel);
    bool getRealtimeData(int32_t dataId, void* buffer, int32_t bufferSize, int32_t channel);
    int32_t realtimeDataSize(int32_t dataId, int32_t channel);
    bool getBinaryData(int32_t dataId, void* buffer, int32_t bufferSize, int32_t channel);
    int32_t getBinaryDataSize(int32_t dataId, int32_t channel);
    bool setBinaryData(int32_t dataId, const void* data, int32_t size, int32_t channel);

    /// Any count above 0. When an effect for one channel gets a second instance, all start anew
    /// with the same values, so that their LFOs and their noise run together.
    void setChannels(int32_t channels);
    /// The rate that the effect was designed for.
    float sampleRate() const noexcept { return m_rate; }
    int32_t instances() const noexcept { return static_cast<int32_t>(m_pBaseFx.size()); }
    /// Whether the effect itself takes two channels.
    bool isStereo() const noexcept { return m_iChannelType == 2; }

    /// Any number of channels: those that have no instance get a copy of the last one's sound.
    void processAndSpread(const ProcessParam& param) noexcept;
    /// Runs over silence until glides and switch have arrived, while nobody plays through it.
    void settle() noexcept;

    /// Starts afresh, as if it had only ever heard silence: no sound remembered, every glide at its
    /// target. A new effect with the same values takes the place of the old one; it costs the main
    /// thread a few milliseconds.
    void clear();
    /// The effect wrote something that isn't a number. It is silent until the main thread clears
    /// it.
    bool isBroken() const noexcept { return m_broken; }
    /// It is off, and has played long enough since then for the fade of the switch to be over.
    bool isResting() const noexcept { return !m_bEnabled && m_framesToFade <= 0; }

private:
    using Instances = std::vector<std::unique_ptr<IFxCommon>>;

    MultiChannelFx(Create create, Instances instances);

    IFxCommon& first() noexcept { return *m_pBaseFx.front(); }
    IFxCommon& instance(int32_t channel);
    /// Fresh instances with the values of those that there are.
    Instances copies(std::size_t count);
    void runEach(const ProcessParam& param);
    void guard(const ProcessParam& param) noexcept;

    static constexpr int32_t kFadeFrames = 1024;  // longer than a switch needs at any rate

    Create m_create;
    int32_t m_iChannelType = 1;
    int32_t m_iChannels = 1;
    std::atomic<bool> m_bEnabled = false;
    std::atomic<int32_t> m_framesToFade = kFadeFrames;  // once it is off
    float m_rate = 0.0f;
    /// What a fresh instance needs, by id, in the order in which it came: later data may undo it.
    std::vector<std::pair<int32_t, std::vector<char>>> m_binaryData;
    Instances m_pBaseFx;
    bool m_fadeIn = false;
    std::atomic<bool> m_broken = false;
    CppLock m_lock;
};

}  // namespace DSPLib
