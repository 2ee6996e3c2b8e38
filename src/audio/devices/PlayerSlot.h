#pragma once

#include <algorithm>
#include <array>
#include <cstdint>

#include "core/threads/CppLock.h"

/// One period of a sound card: left and right in, left and right out.
struct DeviceBlock {
    std::array<const float*, 2> in;
    std::array<float*, 2> out;
    int32_t frames;
};

/// Plays on the thread of a device.
class DevicePlayer {
public:
    virtual ~DevicePlayer() = default;
    virtual void playBlock(const DeviceBlock& block) noexcept = 0;
};

/// Where a device that runs keeps its player, who can come and go without a word to the server.
class PlayerSlot {
public:
    /// Main thread. Returns when the player from before is left alone.
    void set(DevicePlayer* player) {
        const ScopeLock held(m_lock);
        m_player = player;
    }
    /// Audio thread. Silence without a player.
    void play(const DeviceBlock& block) noexcept {
        const bool free = m_lock.try_lock();
        if (free && m_player) {
            m_player->playBlock(block);
        } else {
            for (float* channel : block.out) std::fill_n(channel, block.frames, 0.0f);
        }
        if (free) m_lock.unlock();
    }

private:
    CppLock m_lock;
    DevicePlayer* m_player = nullptr;
};
