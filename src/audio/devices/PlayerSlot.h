#pragma once

#include <algorithm>

#include "audio/devices/AudioDevice.h"
#include "core/threads/CppLock.h"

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
