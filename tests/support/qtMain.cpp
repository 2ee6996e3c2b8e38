#include <gtest/gtest.h>

#include <QGuiApplication>

int main(int argc, char** argv) {
    // No display and no graphics card are needed, here or in a build farm.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QT_QUICK_BACKEND", "software");
    testing::InitGoogleTest(&argc, argv);
    QGuiApplication application(argc, argv);
    return RUN_ALL_TESTS();
}
