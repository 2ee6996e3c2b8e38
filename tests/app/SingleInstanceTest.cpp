#include "app/desktop/SingleInstance.h"

#include <gtest/gtest.h>
#include <sys/file.h>
#include <sys/fsuid.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QTest>
#include <cerrno>
#include <future>

#include "core/files/files.h"
#include "core/files/folders.h"
#include "support/TempHome.h"

namespace {
bool knowsLocks = true;
}

/// A network drive may have no service for locks.
extern "C" int flock(int file, int operation) noexcept {
    if (knowsLocks) return static_cast<int>(syscall(SYS_flock, file, operation));
    errno = ENOLCK;
    return -1;
}

TEST(SingleInstance, theSecondHandsOverWhatItWasToOpen) {
    std::optional<SingleInstance> kept(std::in_place);
    SingleInstance& first = *kept;
    EXPECT_FALSE(first.handOver({}));
    QList<QStringList> heard;
    first.listen([&heard](const QStringList& urls) {
        heard += urls;
        return Result<void>();
    });

    qputenv("XDG_ACTIVATION_TOKEN", "of the menu");
    EXPECT_TRUE(SingleInstance().handOver({"file:///a b.mp3", "file:///ü.m4a"}));
    qunsetenv("XDG_ACTIVATION_TOKEN");
    EXPECT_TRUE(SingleInstance().handOver({}));
    for (QElapsedTimer timer; heard.size() < 2;) {
        if (!timer.isValid()) timer.start();
        ASSERT_LT(timer.elapsed(), 5000);
        QCoreApplication::processEvents();
    }
    EXPECT_EQ(heard, QList({QStringList{"file:///a b.mp3", "file:///ü.m4a"}, QStringList{}}));
    EXPECT_EQ(qgetenv("XDG_ACTIVATION_TOKEN"), "of the menu") << "else it can't come forward";
    qunsetenv("XDG_ACTIVATION_TOKEN");
    first.giveWay();
    kept.reset();
    EXPECT_FALSE(SingleInstance().handOver({}));
}

/// Whoever listened in its place would get the names of the songs, and keep Voxari from starting.
TEST(SingleInstance, onlyItsOwnUserCanListenWhereItIsReached) {
    SingleInstance first;
    ASSERT_FALSE(first.handOver({}));
    first.listen([](const QStringList&) { return Result<void>(); });
    const auto lock = parseJson(*readWhole(libPath() / "voxari.lock", 1 << 20));
    ASSERT_TRUE(lock);
    const std::filesystem::path socket = stringIn(member(*lock, "socket"));
    EXPECT_TRUE(std::filesystem::is_socket(socket)) << socket;
    struct stat folder {};
    ASSERT_EQ(stat(socket.parent_path().c_str(), &folder), 0) << socket;
    EXPECT_EQ(folder.st_uid, geteuid());
    EXPECT_EQ(folder.st_mode & S_IWOTH, 0u);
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

/// All that have one data folder, whatever their displays are called.
TEST(SingleInstance, theSecondSaysWhereTheWindowIsThatItCantBringForward) {
    const auto setScreen = [](const char* x11, const char* wayland) {
        qputenv("DISPLAY", x11);
        qputenv("WAYLAND_DISPLAY", wayland);
    };
    const struct {
        const char *x11, *wayland, *told;
    } kCases[] = {{":2.0", "", ""}, {"", "wayland-1", ""}, {":3", "", "another screen"}};
    setScreen(":2", "wayland-1");
    std::optional<SingleInstance> first(std::in_place);
    ASSERT_FALSE(first->handOver({}));
    first->listen([](const QStringList&) { return Result<void>(); });
    for (const auto& [x11, wayland, told] : kCases) {
        setScreen(x11, wayland);
        SingleInstance second;
        EXPECT_TRUE(second.handOver({}));
        knowsLocks = false;
        EXPECT_TRUE(SingleInstance().handOver({})) << "on a disk without locks";
        knowsLocks = true;
        const auto window = second.findWindow();
        EXPECT_EQ(bool(window), !*told) << x11 << wayland;
        EXPECT_NE((window ? "" : window.error()).find(told), std::string::npos);
    }
    first.reset();

    QFile lock(QString::fromStdString(libPath() / "voxari.lock"));
    ASSERT_TRUE(lock.open(QIODevice::WriteOnly));
    ASSERT_EQ(flock(lock.handle(), LOCK_EX), 0);
    lock.write(R"({"boot": "another", "computer": "studio"})");
    lock.flush();
    SingleInstance second;
    EXPECT_TRUE(second.handOver({}));
    EXPECT_NE(second.findWindow().error().find("computer \"studio\""), std::string::npos);
    lock.close();
    EXPECT_FALSE(SingleInstance().handOver({})) << "what is written in it locks nobody out";
    qunsetenv("DISPLAY");
    qunsetenv("WAYLAND_DISPLAY");
}

TEST(SingleInstance, isAloneAlsoWithALockFileThatRootHasLeft) {
    using std::filesystem::perms;
    const std::filesystem::path file = libPath() / "voxari.lock";
    ASSERT_TRUE(writeWhole(file, "{}"));
    std::filesystem::permissions(file, perms::owner_read | perms::others_read);
    for (const auto& folder : {tempHome.path, libPath()}) {
        std::filesystem::permissions(folder, perms::all);
    }
    const int user = setfsuid(65534);  // root may write everything
    SingleInstance only;
    const bool isHandedOver = only.handOver({});
    setfsuid(static_cast<uid_t>(user));
    EXPECT_FALSE(isHandedOver);
    QFile lock(QString::fromStdString(file));
    ASSERT_TRUE(lock.open(QIODevice::ReadOnly));
    EXPECT_NE(flock(lock.handle(), LOCK_EX | LOCK_NB), 0);
    EXPECT_NE(lock.readAll(), "{}") << "tells where the window is";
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
