#pragma once

#include <algorithm>
#include <atomic>
#include <memory>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "audio/devices/AudioDevice.h"
#include "core/threads/deviceThreads.h"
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

    Access accessTo(const std::string& id, const std::string& /*openId*/) override {
        const std::scoped_lock held(m_lock);
        return id == m_heldByOpen ? Access::HeldByOpen
               : id == m_given    ? Access::Given
               : id == m_free     ? Access::Free
                                  : Access::Unknown;
    }

    void plugIn(std::vector<DeviceInfo> devices) {
        const std::scoped_lock held(m_lock);
        m_devices = std::move(devices);
    }
    /// Their ids, or "": one that never answers, one that opens and doesn't call for sound, one
    /// that opens only when no other is open, one that another program holds, one that it would
    /// give to us, and one that nobody holds, as the kernel tells.
    void hang(const std::string& id) { set(m_hanging, id); }
    void silence(const std::string& id) { set(m_silent, id); }
    void holdByOpen(const std::string& id) { set(m_heldByOpen, id); }
    void take(const std::string& id) { set(m_taken, id); }
    void give(const std::string& id) { set(m_given, id); }
    void free(const std::string& id) { set(m_free, id); }
    /// One period. False when no device is running.
    bool play(float input = 0.0f);
    /// For a test whose time goes faster than the machine's: plays until the threads that open and
    /// close devices have done their part, but not for long, as one may hang.
    void playWhileDevicesChange(float input);
    /// What came out last.
    float output() const { return m_output; }

    std::atomic<int> refusals = 0;  // so many times, no device opens
    std::atomic<int> attempts = 0;
    std::atomic<bool> alive = true;
    std::atomic<bool> endsWhenPulled = false;  // a device that isn't in the list any more
    std::atomic<bool> hangsAtClosing = false;
    std::atomic<int> starts = 0;
    std::atomic<bool> otherProgram = false;
    std::atomic<bool> sendsSound = true;  // it
    std::atomic<bool> hasNewRoute = false;
    std::atomic<bool> isRecorded = false;
    std::atomic<bool> isServer = false;
    std::atomic<bool> choosesCard = false;  // a server that would go over to another by itself
    std::atomic<int> heapUses = 0;          // by what plays
    DeviceFormat format{44100, 256};
    bool followsWish = true;
    std::atomic<int> periodsOfDelay = 1;
    AudioRoute route{"USBAudio", "USBAudio"};
    std::string lostCard;  // by the server
    DeviceFormat lastWish;

private:
    friend class FakeDevice;

    void set(std::string& mark, const std::string& id) {
        const std::scoped_lock held(m_lock);
        mark = id;
    }
    bool isThere(const std::string& id) {
        const std::scoped_lock held(m_lock);
        return std::ranges::count(m_devices, id, &DeviceInfo::id) > 0;
    }
    bool hangs(const std::string& id) {
        const std::scoped_lock held(m_lock);
        return id == m_hanging;
    }

    std::mutex m_lock;  // for all below
    std::string m_hanging, m_silent, m_heldByOpen, m_taken, m_given, m_free;
    int m_open = 0;
    std::vector<DeviceInfo> m_devices{{"fake", "Fake card"}};
    std::vector<std::pair<AudioDevice*, DevicePlayer*>> m_players;
    std::atomic<float> m_output = 0.0f;
    std::vector<float> m_left;
    std::vector<float> m_right;
};

/// Plays a fake card for as long as it lives, as fast as a real one. The window reports a card that
/// stands still in a dialog, which takes the next tap.
class RunningCard {
public:
    explicit RunningCard(std::shared_ptr<FakeAudio> audio, float input = 0.0f)
        : m_thread([audio = std::move(audio), input](const std::stop_token& end) {
              while (!end.stop_requested()) {
                  audio->play(input);
                  std::this_thread::sleep_for(std::chrono::milliseconds(5));
              }
          }) {}

private:
    const std::jthread m_thread;
};

class FakeDevice : public AudioDevice {
public:
    FakeDevice(FakeAudio& audio, std::string id, const DeviceFormat& format, bool isSilent)
        : m_audio(audio), m_id(std::move(id)), m_format(format), m_isSilent(isSilent) {
        ++m_audio.m_open;
    }
    ~FakeDevice() override {
        FakeDevice::stop();
        {
            const std::scoped_lock held(m_audio.m_lock);
            --m_audio.m_open;
        }
        while (m_audio.hangsAtClosing) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }

    DeviceFormat format() const override { return m_format; }
    int32_t delayFrames() const override { return m_audio.periodsOfDelay * m_format.frames; }
    AudioRoute route() override { return m_audio.route; }
    bool hasNewRoute() override { return m_audio.hasNewRoute.exchange(false); }
    void start(DevicePlayer& player) override {
        ++m_audio.starts;
        const std::scoped_lock held(m_audio.m_lock);
        if (!m_isSilent) m_audio.m_players.emplace_back(this, &player);
    }
    void stop() override {
        const std::scoped_lock held(m_audio.m_lock);
        std::erase_if(m_audio.m_players, [this](const auto& one) { return one.first == this; });
    }
    bool isAlive() override {
        return m_audio.alive && (!m_audio.endsWhenPulled || m_audio.isThere(m_id));
    }
    bool isServer() const override { return m_audio.isServer; }
    std::string lostCard() override { return m_audio.lostCard; }
    ServerNews news() const override {
        ServerNews news{.isRecorded = m_audio.isRecorded,
                        .waitingCard = m_audio.choosesCard ? "Guitar Link" : ""};
        if (m_audio.otherProgram) {
            news.otherPrograms = {{.name = "Drum machine with a name longer than any line",
                                   .sendsSound = m_audio.sendsSound}};
        }
        return news;
    }

private:
    FakeAudio& m_audio;
    const std::string m_id;
    const DeviceFormat m_format;
    const bool m_isSilent;
};

inline Result<std::unique_ptr<AudioDevice>> FakeAudio::open(const std::string& id,
                                                            const DeviceFormat& wish) {
    ++attempts;
    while (hangs(id)) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    const std::scoped_lock held(m_lock);
    lastWish = wish;
    if (refusals > 0) {
        --refusals;
        return Failure{"It is busy."};
    }
    if (id == m_taken) return Failure{"It is busy."};
    for (const DeviceInfo& one : m_devices) {
        if (one.id != id || (id == m_heldByOpen && m_open > 0)) continue;
        const DeviceFormat real = followsWish ? DeviceFormat{format.rateHz, wish.frames} : format;
        return std::unique_ptr<AudioDevice>(
            std::make_unique<FakeDevice>(*this, id, real, id == m_silent));
    }
    return Failure{"It isn't there."};
}

inline void FakeAudio::playWhileDevicesChange(float input) {
    for (int periods = 0; periods < 25; ++periods) {
        play(input);
        std::this_thread::sleep_for(std::chrono::microseconds(200));
        if (awaitDeviceJobs(std::chrono::milliseconds(0))) return;
    }
}

inline bool FakeAudio::play(float input) {
    const std::scoped_lock held(m_lock);
    if (m_players.empty()) return false;
    const int32_t frames = followsWish ? lastWish.frames : format.frames;
    const std::vector<float> in(static_cast<std::size_t>(frames), input);
    m_left.resize(in.size());
    m_right.resize(in.size());
    const HeapWatch heap;
    for (const auto& [device, player] : m_players) {
        player->playBlock({{in.data(), in.data()}, {m_left.data(), m_right.data()}, frames});
    }
    heapUses += heap.uses();
    m_output = m_left.back();
    return true;
}
