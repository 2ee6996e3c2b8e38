#pragma once

#include <atomic>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "audio/devices/AudioDevice.h"
#include "measure/HeapWatch.h"

/// Devices that do what a test tells them. They play when the test says so, on its thread.
class FakeAudio : public AudioSystem {
public:
    std::vector<DeviceInfo> list() override {
        const std::scoped_lock held(m_lock);
        return m_devices;
    }
    Result<std::unique_ptr<AudioDevice>> open(const std::string& id,
                                              const DeviceFormat& wish) override;

    void plugIn(std::vector<DeviceInfo> devices) {
        const std::scoped_lock held(m_lock);
        m_devices = std::move(devices);
    }
    /// One period. False when no device is running.
    bool play(float input = 0.0f);
    /// What came out last.
    float output() const { return m_output; }

    std::atomic<int> refusals = 0;  // so many times, no device opens
    std::atomic<int> attempts = 0;
    std::atomic<bool> alive = true;
    std::atomic<bool> startRefused = false;
    std::atomic<bool> hangsAtOpening = false;
    std::atomic<bool> hangsAtClosing = false;
    std::atomic<int> starts = 0;
    std::atomic<bool> otherProgram = false;
    std::atomic<bool> isServer = false;
    std::atomic<int> heapUses = 0;  // by what plays
    DeviceFormat format{44100, 256};
    bool followsWish = true;
    AudioRoute route{"USBAudio", "USBAudio"};
    DeviceFormat lastWish;

private:
    friend class FakeDevice;

    std::mutex m_lock;
    std::vector<DeviceInfo> m_devices{{"fake", "Fake card"}};
    DevicePlayer* m_player = nullptr;  // under the lock
    std::atomic<float> m_output = 0.0f;
    std::vector<float> m_left;
    std::vector<float> m_right;
};

class FakeDevice : public AudioDevice {
public:
    FakeDevice(FakeAudio& audio, const DeviceFormat& format) : m_audio(audio), m_format(format) {}
    ~FakeDevice() override {
        FakeDevice::stop();
        while (m_audio.hangsAtClosing) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }

    DeviceFormat format() const override { return m_format; }
    AudioRoute route() override { return m_audio.route; }
    Result<void> start(DevicePlayer& player) override {
        if (m_audio.startRefused) return Failure{"It doesn't start."};
        ++m_audio.starts;
        const std::scoped_lock held(m_audio.m_lock);
        m_audio.m_player = &player;
        m_isStarted = true;
        return {};
    }
    void stop() override {
        const std::scoped_lock held(m_audio.m_lock);
        if (std::exchange(m_isStarted, false)) m_audio.m_player = nullptr;
    }
    bool isAlive() override { return m_audio.alive; }
    bool isServer() const override { return m_audio.isServer; }
    std::vector<OtherProgram> otherPrograms() override {
        if (!m_audio.otherProgram) return {};
        return {{.name = "Drum machine", .sendsSound = true}};
    }

private:
    FakeAudio& m_audio;
    const DeviceFormat m_format;
    bool m_isStarted = false;
};

inline Result<std::unique_ptr<AudioDevice>> FakeAudio::open(const std::string& id,
                                                            const DeviceFormat& wish) {
    ++attempts;
    while (hangsAtOpening) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    const std::scoped_lock held(m_lock);
    lastWish = wish;
    if (refusals > 0) {
        --refusals;
        return Failure{"It is busy."};
    }
    for (const DeviceInfo& one : m_devices) {
        if (one.id != id) continue;
        const DeviceFormat real = followsWish ? DeviceFormat{format.rateHz, wish.frames} : format;
        return std::unique_ptr<AudioDevice>(std::make_unique<FakeDevice>(*this, real));
    }
    return Failure{"It isn't there."};
}

inline bool FakeAudio::play(float input) {
    const std::scoped_lock held(m_lock);
    if (!m_player) return false;
    const int32_t frames = followsWish ? lastWish.frames : format.frames;
    const std::vector<float> in(static_cast<std::size_t>(frames), input);
    m_left.resize(in.size());
    m_right.resize(in.size());
    const HeapWatch heap;
    m_player->playBlock({{in.data(), in.data()}, {m_left.data(), m_right.data()}, frames});
    heapUses += heap.uses();
    m_output = m_left.back();
    return true;
}
