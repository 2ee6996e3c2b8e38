#pragma once

#include <atomic>

/// Stands for a JACK client whose server may go away, and dies after that client was closed.
/// Opening a client makes libjack free all that have lost their server, behind their owners'
/// backs. So nobody opens one while another's loss is pending. Any thread.
class JackLoss {
public:
    enum Owner { Sound, Midi };

    explicit JackLoss(Owner owner) : m_owner(owner) {}
    ~JackLoss() {
        if (m_isLost) --pending[m_owner];
    }

    void note() noexcept {
        if (!m_isLost.exchange(true)) ++pending[m_owner];
    }
    bool isLost() const noexcept { return m_isLost; }
    static bool isPending(Owner owner) noexcept { return pending[owner] > 0; }

private:
    static inline std::atomic<int> pending[2];
    const Owner m_owner;
    std::atomic<bool> m_isLost = false;
};
