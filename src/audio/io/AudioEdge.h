#pragma once

#include <zita-resampler/resampler.h>

#include <atomic>
#include <chrono>
#include <vector>

#include "audio/devices/AudioDevice.h"
#include "audio/devices/StereoQueue.h"
#include "audio/io/QKAudioIORenderer.h"

/// Stands between the device and the tree of processors, which runs at a rate of its own and in
/// blocks of constant length. Adds less than one such block, and 1 ms where the rates differ.
class AudioEdge : public DevicePlayer {
public:
    explicit AudioEdge(QKAudioIORenderer& renderer) : m_renderer(renderer) {}

    /// Before the device starts. False when there is no way from its rate to ours.
    bool prepare(const DeviceFormat& device, int32_t rateHz);
    /// The length of the blocks.
    int32_t blockFrames() const noexcept { return m_blockFrames; }
    /// What it adds to that of the device.
    double delaySeconds() const noexcept { return m_delaySeconds; }

    void playBlock(const DeviceBlock& block) noexcept override;

    /// Counts the periods played.
    uint32_t periods() const noexcept { return m_periods; }
    /// The thread that the device plays on; 0 before it has.
    int32_t threadId() const noexcept { return m_threadId; }

private:
    void playPart(const DeviceBlock& block) noexcept;
    void takeInput(const DeviceBlock& block) noexcept;
    void render() noexcept;
    void giveOutput(const DeviceBlock& block) noexcept;
    AudioTimeStamp nextTime() noexcept;

    QKAudioIORenderer& m_renderer;
    DeviceFormat m_device;
    int32_t m_rateHz = 44100;
    int32_t m_blockFrames = 256;
    double m_delaySeconds = 0.0;
    Resampler m_toTree;
    Resampler m_toDevice;
    std::vector<float> m_period;  // left and right in turn, at the device's rate
    StereoQueue m_in;             // at ours
    StereoQueue m_out;
    std::vector<float> m_left;
    std::vector<float> m_right;
    double m_sampleTime = 0.0;
    std::chrono::steady_clock::time_point m_lastBlock{};
    std::atomic<uint32_t> m_periods = 0;
    std::atomic<int32_t> m_threadId = 0;
};

/// The largest power of two, from 32 to 256, that fits the device's period.
int32_t blockFramesFor(const DeviceFormat& device, int32_t rateHz) noexcept;
