#pragma once

#include "dsp/envelopes/MixGlide.h"
#include "dsp/fades/Crossfade.h"
#include "dsp/fir/LiveFir.h"
#include "effects/builder/responses/BandTone.h"
#include "effects/builder/responses/BinaryFloats.h"
#include "effects/builder/responses/ToneMatchAnalyzer.h"
#include "effects/frame/TableFx.h"

/// Listens to two sounds, learns the filter between their tones and plays through it.
///
/// Binary data, 2048 floats each: 0 the filter's taps, 1 and 2 the tones of the two sounds in dB
/// (only written). Realtime data: 0 and 1 the two tones, 2 their ratio, in dB.
class ToneMatching final : public StereoFx {
public:
    ToneMatching();
    void onSampleRateChanged() override;
    float getParameter(int32_t index) override;

    bool getRealtimeData(int32_t dataId, void* buffer, int32_t bufferSize) override;
    int32_t realtimeDataSize(int32_t dataId) override;
    void prepareBinaryData(int32_t dataId, const void* data, int32_t size) override;
    bool setBinaryData(int32_t dataId, const void* data, int32_t size) override;
    int32_t getBinaryDataSize(int32_t dataId) override;
    bool getBinaryData(int32_t dataId, void* buffer, int32_t bufferSize) override;

private:
    enum class State { HearsFirst, HearsSecond, Monitors, Learned, Plays, Rests };
    struct Start {
        bool isOver = false;
    };
    struct Channel {
        LiveFir filter;
        BandTone tone;
        MixGlide mix;
        Glide monitor;
        Crossfade<bool, Start> isFiltered;

        void process(bool plays, std::span<float> block) noexcept;
        void forget() noexcept;
        void playFiltered(std::span<float> sound) noexcept;
    };

    void prepare(int param, float value) override;
    void apply(int param, float value) override;
    void run(std::span<float> left, std::span<float> right) noexcept override;

    void obey(int command) noexcept;
    void listen(State to, bool& captured) noexcept;
    bool canLearn() const noexcept;
    /// The sound passes with a gain of its own while the second one is heard, else as it is.
    void aimMonitor() noexcept;
    void prepareFilter(std::span<const float> taps, float rateHz);
    void applyFilter() noexcept;

    State m_state = State::HearsFirst;
    ToneMatchAnalyzer m_analyzer;
    ToneMatchAnalyzer::Spectrum m_first{};
    ToneMatchAnalyzer::Spectrum m_second{};
    bool m_hasFirst = false;
    bool m_hasSecond = false;

    BinaryFloats m_filter;  // none until learned or brought
    float m_filterRate = -1.0f;
    BinaryFloats m_brought;  // a tone on its way in
    std::array<Channel, 2> m_channels;
};
