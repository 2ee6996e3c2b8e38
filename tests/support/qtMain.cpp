#include <gtest/gtest.h>

#include <QGuiApplication>

namespace {

/// No event loop runs here, so what a test left to deleteLater would live on into the next.
class DeferredDeletion : public testing::EmptyTestEventListener {
    void OnTestEnd(const testing::TestInfo&) override {
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
};

}  // namespace

int main(int argc, char** argv) {
    // No display and no graphics card are needed, here or in a build farm.
    if (qEnvironmentVariableIsSet("VOXARI_TEST_WEB_CONSOLE")) {  // it alone needs one
        QCoreApplication::setAttribute(Qt::AA_ShareOpenGLContexts);
    } else {
        qputenv("QT_QPA_PLATFORM", "offscreen");
    }
    qputenv("QT_QUICK_BACKEND", "software");
    qputenv("DBUS_SESSION_BUS_ADDRESS", "disabled:");  // keeps tests out of the desktop's keyring
    testing::InitGoogleTest(&argc, argv);
    QGuiApplication application(argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new DeferredDeletion);
    return RUN_ALL_TESTS();
}
