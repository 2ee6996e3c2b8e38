#pragma once

#include <functional>
#include <memory>
#include <vector>

/// A subscription token. Whoever wants to go on being called keeps it; letting go of it ends the
/// calls.
using Registration = std::shared_ptr<void>;

/// A list of observer callbacks, called in the order in which they came. Anyone may come or leave
/// while they are being called: who left is not called any more, who came is called from the next
/// time on. Main thread.
template <class... Args>
class Observers {
public:
    using Callback = std::function<void(Args...)>;

    [[nodiscard]] Registration add(Callback callback) {
        std::erase_if(m_callbacks, [](const auto& one) { return one.expired(); });
        auto kept = std::make_shared<Callback>(std::move(callback));
        m_callbacks.push_back(kept);
        return kept;
    }
    void call(const Args&... args) const {
        for (const auto& one : std::vector(m_callbacks)) {
            if (const auto callback = one.lock()) (*callback)(args...);
        }
    }

private:
    std::vector<std::weak_ptr<Callback>> m_callbacks;
};
