#include "app/desktop/SingleInstance.h"

#include <gtest/gtest.h>

#include <QCoreApplication>
#include <QElapsedTimer>

#include "support/TempHome.h"

TEST(SingleInstance, theSecondHandsOverWhatItWasToOpen) {
    SingleInstance first;
    EXPECT_FALSE(first.handOver({}));
    QList<QStringList> heard;
    first.listen([&heard](const QStringList& urls) { heard += urls; });

    EXPECT_TRUE(SingleInstance().handOver({"file:///a b.mp3", "file:///ü.m4a"}));
    EXPECT_TRUE(SingleInstance().handOver({}));
    for (QElapsedTimer timer; heard.size() < 2;) {
        if (!timer.isValid()) timer.start();
        ASSERT_LT(timer.elapsed(), 5000);
        QCoreApplication::processEvents();
    }
    EXPECT_EQ(heard, QList({QStringList{"file:///a b.mp3", "file:///ü.m4a"}, QStringList{}}));
    first.giveWay();
    EXPECT_FALSE(SingleInstance().handOver({}));
}
