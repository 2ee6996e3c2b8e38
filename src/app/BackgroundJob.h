#pragma once

#include <QObject>
#include <functional>
#include <memory>
#include <stop_token>
#include <thread>

/// Does slow work on a thread of its own, and brings its progress and its result to the main
/// thread. Works run one after another, in the order in which they were started. Main thread.
///
///     m_job.start([from, to](const auto&) { return copyFile(from, to); },
///                 [this](Result<void> copied) { ... });
class BackgroundJob {
public:
    /// What a work sees of its job, on its own thread.
    struct Control {
        std::stop_token stop;                        // requested by cancel()
        std::function<void(float fraction)> report;  // 0 to 1, as often as it likes
    };

    BackgroundJob() = default;
    /// Cancels, and waits until the work has returned. Nobody is told any more.
    ~BackgroundJob();

    /// `work` takes a Control, and must own or outlive all that it uses. `done` gets what it
    /// returns, usually a Result, also if it was cancelled.
    template <class Work, class Done>
    void start(Work work, Done done) {
        run([work = std::move(work), done = std::move(done)](const Control& control) mutable {
            auto result = std::make_shared<decltype(work(control))>(work(control));
            return [done = std::move(done), result]() mutable { done(std::move(*result)); };
        });
    }
    /// Asks all works that were started so far to return early.
    void cancel();
    /// Until the last `done` is called; within that, it is false.
    bool isRunning() const { return m_running > 0; }

    /// Told of each new hundredth that a work reports; for `Dialogs.progress`.
    std::function<void(float fraction)> progressed;

private:
    using Task = std::function<std::function<void()>(const Control&)>;

    void run(Task task);
    void post(std::function<void()> call);

    QObject m_mainThread;  // what was posted to it goes with it
    std::stop_source m_stop;
    int m_running = 0;
    std::jthread m_thread;  // of the last work, which holds that of the one before
};
