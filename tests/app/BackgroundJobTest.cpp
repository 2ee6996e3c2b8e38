#include "app/BackgroundJob.h"

#include <gtest/gtest.h>

#include <QTest>

#include "core/Result.h"

namespace {

Result<int> untilCancelled(const BackgroundJob::Control& control) {
    while (!control.stop.stop_requested()) std::this_thread::yield();
    return Failure{"cancelled"};
}

}  // namespace

TEST(BackgroundJob, bringsProgressAndResultToTheMainThread) {
    const auto main = std::this_thread::get_id();
    BackgroundJob job;
    std::vector<float> fractions;
    job.progressed = [&](float fraction) {
        EXPECT_EQ(std::this_thread::get_id(), main);
        fractions.push_back(fraction);
    };
    job.start(
        [](const auto& control) {
            for (int i = 0; i <= 10000; ++i) control.report(static_cast<float>(i) / 10000.0f);
            return std::make_unique<std::thread::id>(std::this_thread::get_id());
        },
        [&](std::unique_ptr<std::thread::id> worker) {
            EXPECT_NE(*worker, main);
            EXPECT_EQ(std::this_thread::get_id(), main);
        });
    EXPECT_TRUE(job.isRunning());
    ASSERT_TRUE(QTest::qWaitFor([&] { return !job.isRunning(); }));
    EXPECT_EQ(fractions.size(), 101u);
    EXPECT_EQ(fractions.back(), 1.0f);
}

TEST(BackgroundJob, cancelsOnlyWhatWasStartedBeforeAndIsSilentOnceGone) {
    std::vector<std::string> told;
    {
        BackgroundJob job;
        job.start(untilCancelled, [&](Result<int> result) { told.push_back(result.error()); });
        job.cancel();
        job.start([](const auto& control) { return control.stop.stop_requested(); },
                  [&](bool cancelled) { told.push_back(cancelled ? "cancelled" : "done"); });
        ASSERT_TRUE(QTest::qWaitFor([&] { return !job.isRunning(); }));
        job.start(untilCancelled, [&](Result<int>) { told.push_back("too late"); });
    }
    QCoreApplication::processEvents();
    EXPECT_EQ(told, (std::vector<std::string>{"cancelled", "done"}));
}
