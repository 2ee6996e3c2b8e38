#pragma once

#include <semaphore.h>

#include <cstdint>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>

#include "core/threads/BoundedQueue.h"

/// Does file work of a tool that records, one task after another in the order posted.
class DiskThread {
public:
    DiskThread();
    /// Does what was posted first.
    ~DiskThread();

    /// Any thread but the audio thread.
    void post(std::function<void()> task);
    /// The audio thread: neither allocates nor waits. False when kMostTasks are waiting already.
    [[nodiscard]] bool postFromRender(void (*task)(void* owner), void* owner) noexcept;
    /// Returns when all that was posted before is done. Not for a task or the audio thread.
    void waitUntilIdle();

    static constexpr std::size_t kMostTasks = 256;

private:
    struct RenderTask {
        uint64_t ticket;
        void (*run)(void*);
        void* owner;
    };
    struct Task {
        uint64_t ticket;
        std::function<void()> run;
    };

    std::function<void()> takeOldest();

    std::atomic<uint64_t> m_tickets = 0;  // they order the tasks of the two queues
    std::atomic<uint64_t> m_done = 0;
    BoundedQueue<RenderTask> m_renderTasks{kMostTasks};
    std::mutex m_lock;  // around m_tasks
    std::deque<Task> m_tasks;
    sem_t m_posted;
    std::thread m_thread;
};
