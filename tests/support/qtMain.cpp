#include <gtest/gtest.h>

#include <QGuiApplication>

#include "core/events/PlayerNews.h"

namespace {

/// Takes away what a test would leave to the next.
class CleanUp : public testing::EmptyTestEventListener {
    void OnTestEnd(const testing::TestInfo&) override {
        // No event loop runs here, which would do it.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        for (auto& news = PlayerNews::sharedInstance(); !news.line().empty();) news.next();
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
    testing::UnitTest::GetInstance()->listeners().Append(new CleanUp);
    return RUN_ALL_TESTS();
}
