/*
 * Runs device jobs on detached threads and counts them, so that others can wait for them with a
 * time limit. A closing job counts twice, as closing and as running, since it goes through
 * runDeviceJob. Both waits share one lock and one condition, and their deadlines run from the last
 * call of runClosingJob, not from the start of the wait.
 */
#include "core/threads/deviceThreads.h"

#include <condition_variable>
#include <mutex>
#include <thread>

namespace {

using Clock = std::chrono::steady_clock;

constexpr auto kPatience = std::chrono::seconds(1);  // with devices that are being closed

struct Jobs {
    std::mutex lock;
    std::condition_variable news;
    int running = 0;
    int closing = 0;
    Clock::time_point lastClose{};
};

Jobs& jobs() {
    static auto* const all = new Jobs;  // a job that hangs outlives the program's statics
    return *all;
}

// Every change of the counts goes through here, so none can miss the lock or the wake-up that the
// waits depend on.
template <class Edit>
void change(const Edit& edit) {
    const std::lock_guard held(jobs().lock);
    edit(jobs());
    jobs().news.notify_all();
}

}  // namespace

void runDeviceJob(std::packaged_task<void()> job) {
    // Counted before the thread exists; otherwise a wait that begins right now could overlook the
    // job.
    change([](Jobs& all) { ++all.running; });
    std::thread([job = std::move(job)]() mutable {
        // An exception in the job goes to its future, so the count below is still taken back.
        job();
        job = {};  // what it holds goes before it counts as done
        change([](Jobs& all) { --all.running; });
    }).detach();
}

void runClosingJob(std::packaged_task<void()> job) {
    change([](Jobs& all) {
        ++all.closing;
        all.lastClose = Clock::now();
    });
    runDeviceJob(std::packaged_task<void()>([job = std::move(job)]() mutable {
        job();
        change([](Jobs& all) { --all.closing; });
    }));
}

void awaitClosedDevices(const std::atomic<bool>& isAbandoned) {
    std::unique_lock held(jobs().lock);
    // Returns at once when nothing is closing. A close that begins during the wait doesn't extend
    // the deadline, which is worked out once.
    jobs().news.wait_until(held, jobs().lastClose + kPatience,
                           [&] { return jobs().closing == 0 || isAbandoned; });
}

bool awaitDeviceJobs(std::chrono::milliseconds patience) {
    std::unique_lock held(jobs().lock);
    // If the last close began 400 ms ago, a patience of 1,000 ms leaves 600. With the deadline
    // already past, it just reports whether jobs are running.
    return jobs().news.wait_until(held, jobs().lastClose + patience,
                                  [] { return jobs().running == 0; });
}
