#include "app/BackgroundJob.h"

#include <algorithm>
#include <utility>

#include "core/text/numbers.h"

BackgroundJob::~BackgroundJob() {
    cancel();
    if (m_thread.joinable()) m_thread.join();
}

void BackgroundJob::cancel() { std::exchange(m_stop, {}).request_stop(); }

void BackgroundJob::post(std::function<void()> call) {
    QMetaObject::invokeMethod(&m_mainThread, std::move(call), Qt::QueuedConnection);
}

void BackgroundJob::run(Task task) {
    const auto report = [this, last = -1](float fraction) mutable {
        const int percent = std::clamp(toInt(fraction * 100.0f), 0, 100);
        if (std::exchange(last, percent) == percent) return;
        post([this, percent] {
            if (progressed) progressed(static_cast<float>(percent) / 100.0f);
        });
    };
    ++m_running;
    m_thread = std::jthread([this, before = std::move(m_thread), task = std::move(task),
                             control = Control{m_stop.get_token(), report}]() mutable {
        if (before.joinable()) before.join();
        post([this, done = task(control)] {
            --m_running;
            done();
        });
    });
}
