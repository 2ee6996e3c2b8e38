/*
 * Runs work on sound devices in detached threads, so that a slow close doesn't hold up its caller.
 * One set of counts under a lock tells how many jobs run and how many of them close a device.
 * change edits the counts and wakes the two waiting functions, which give up at a limit.
 */
#include "audio/devices/deviceThreads.h"

#include <condition_variable>
#include <mutex>
#include <thread>

namespace {

using Clock = std::chrono::steady_clock;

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

template <class Edit>
void change(const Edit& edit) {
    const std::lock_guard held(jobs().lock);
    edit(jobs());
    jobs().news.notify_all();
}

}  // namespace

void runDeviceJob(std::packaged_task<void()> job) {
    // Counted before the thread starts, so that a wait right afterwards already sees the job.
    change([](Jobs& all) { ++all.running; });
    std::thread([job = std::move(job)]() mutable {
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

void closeDevice(std::unique_ptr<AudioDevice> device, std::shared_ptr<AudioSystem> itsSystem) {
    if (!device) return;
    // Stops on the caller's thread; only the destruction goes to a job, which keeps the system
    // alive until the device is gone.
    device->stop();
    runClosingJob(std::packaged_task<void()>(
        [device = std::move(device), kept = std::move(itsSystem)]() mutable { device.reset(); }));
}

void awaitClosedDevices(const std::atomic<bool>& isAbandoned) {
    std::unique_lock held(jobs().lock);
    // Measured from the last close, not from now: a wait that begins 0.4 s after it lasts 0.6 s at
    // most.
    const Clock::time_point limit = jobs().lastClose + std::chrono::seconds(1);
    jobs().news.wait_until(held, limit, [&] { return jobs().closing == 0 || isAbandoned; });
}

bool awaitDeviceJobs(std::chrono::milliseconds limit) {
    std::unique_lock held(jobs().lock);
    // False when jobs still run at the limit.
    return jobs().news.wait_until(held, jobs().lastClose + limit,
                                  [] { return jobs().running == 0; });
}
