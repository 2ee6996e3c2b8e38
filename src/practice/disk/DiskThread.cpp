#include "practice/disk/DiskThread.h"

#include <future>

DiskThread::DiskThread() {
    sem_init(&m_posted, 0, 0);
    m_thread = std::thread([this] {
        while (true) {
            if (sem_wait(&m_posted) != 0) continue;  // a signal came
            const auto task = takeOldest();
            if (!task) return;
            task();
            ++m_done;
        }
    });
}

DiskThread::~DiskThread() {
    sem_post(&m_posted);  // a call without a task ends the thread
    m_thread.join();
    sem_destroy(&m_posted);
}

void DiskThread::post(std::function<void()> task) {
    const std::lock_guard held(m_lock);
    m_tasks.push_back({m_tickets++, std::move(task)});
    sem_post(&m_posted);
}

bool DiskThread::postFromRender(void (*task)(void*), void* owner) noexcept {
    if (!m_renderTasks.push({m_tickets++, task, owner})) return false;
    sem_post(&m_posted);
    return true;
}

void DiskThread::waitUntilIdle() {
    if (const uint64_t finished = m_done; finished == m_tickets) return;
    const auto done = std::make_shared<std::promise<void>>();
    const auto reached = done->get_future();
    post([done] { done->set_value(); });
    reached.wait();
}

std::function<void()> DiskThread::takeOldest() {
    const std::lock_guard held(m_lock);
    const RenderTask* const fromRender = m_renderTasks.front();
    if (fromRender && (m_tasks.empty() || fromRender->ticket < m_tasks.front().ticket)) {
        return [task = *m_renderTasks.pop()] { task.run(task.owner); };
    }
    if (m_tasks.empty()) return {};
    auto task = std::move(m_tasks.front().run);
    m_tasks.pop_front();
    return task;
}
