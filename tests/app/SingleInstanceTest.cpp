#include "app/desktop/SingleInstance.h"

#include <gtest/gtest.h>

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QTest>
#include <future>

#include "support/TempHome.h"

TEST(SingleInstance, theSecondHandsOverWhatItWasToOpen) {
    std::optional<SingleInstance> kept(std::in_place);
    SingleInstance& first = *kept;
    EXPECT_FALSE(first.handOver({}));
    QList<QStringList> heard;
    first.listen([&heard](const QStringList& urls) {
        heard += urls;
        return Result<void>();
    });

    EXPECT_TRUE(SingleInstance().handOver({"file:///a b.mp3", "file:///ü.m4a"}));
    EXPECT_TRUE(SingleInstance().handOver({}));
    for (QElapsedTimer timer; heard.size() < 2;) {
        if (!timer.isValid()) timer.start();
        ASSERT_LT(timer.elapsed(), 5000);
        QCoreApplication::processEvents();
    }
    EXPECT_EQ(heard, QList({QStringList{"file:///a b.mp3", "file:///ü.m4a"}, QStringList{}}));
    first.giveWay();
    kept.reset();
    EXPECT_FALSE(SingleInstance().handOver({}));
}

TEST(SingleInstance, theSecondWaitsForAFirstThatIsStillStarting) {
    SingleInstance first;
    ASSERT_FALSE(first.handOver({}));
    auto second =
        std::async(std::launch::async, [] { return SingleInstance().handOver({"song"}); });
    EXPECT_EQ(second.wait_for(std::chrono::milliseconds(200)), std::future_status::timeout);
    QStringList heard;
    first.listen([&heard](const QStringList& urls) {
        heard = urls;
        return Result<void>();
    });
    EXPECT_TRUE(QTest::qWaitFor([&heard] { return heard == QStringList{"song"}; }));
    EXPECT_TRUE(second.get());
}

TEST(SingleInstance, theSecondLearnsWhatCameOfItsRequest) {
    SingleInstance first;
    ASSERT_FALSE(first.handOver({}));
    first.listen([](const QStringList& words) {
        return words.size() == 1 ? Result<void>() : Failure{"Too many."};
    });
    for (const QStringList& words : {QStringList{"one"}, QStringList{"one", "two"}}) {
        auto outcome = std::async(std::launch::async, [&words] {
            SingleInstance second;
            second.handOver(words);
            return second.awaitOutcome();
        });
        ASSERT_TRUE(QTest::qWaitFor(
            [&outcome] {
                return outcome.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
            },
            20000));
        const Result<void> done = outcome.get();
        EXPECT_EQ(done ? "done" : done.error(), words.size() == 1 ? "done" : "Too many.");
    }
}
