/*
 * Checks how stored values convert and reach their observers, then how a settings file outlives
 * kills, damage, missing rights and a missing folder. The preference tests share one store through
 * static calls, so each uses keys of its own. The file tests often use a temporary SettingsFile,
 * which must have written its value by the time it is destroyed, because the next statement reads
 * the file through a new object. Each of them also has its own file name under tempHome, since
 * copies such as `.previous` and `.broken` stay beside the file.
 */
#include "core/AppPreference.h"

#include <gtest/gtest.h>
#include <sys/fsuid.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cmath>
#include <csignal>
#include <optional>
#include <thread>

#include "core/SettingsFile.h"
#include "core/events/PlayerNews.h"
#include "core/files/files.h"
#include "support/TempHome.h"

TEST(AppPreference, convertsWhatIsStored) {
    EXPECT_EQ(AppPreference::intValueOf("Never.Written", 7), 7);
    EXPECT_EQ(AppPreference::stringValueOf("Never.Written", "x"), "x");

    // The number at the start counts and the rest is dropped: "440.5 Hz" gives 440 as an integer
    // and 440.5 as a float.
    AppPreference::setStringValue("440.5 Hz", "Text");
    EXPECT_EQ(AppPreference::intValueOf("Text", 0), 440);
    EXPECT_EQ(AppPreference::floatValueOf("Text", 0.0f), 440.5f);
    EXPECT_TRUE(AppPreference::boolValueOf("Text", false));
    // A stored text without a number reads as 0, not as the 5 passed in, which is only for keys
    // without a value.
    AppPreference::setStringValue("on", "Text");
    EXPECT_EQ(AppPreference::intValueOf("Text", 5), 0);

    // 3e9 lies above INT32_MAX (2147483647), so reading it as an integer must clamp. The NaN set
    // after it must not change that result.
    AppPreference::setFloatValue(3e9f, "Number");
    AppPreference::setFloatValue(NAN, "Number");
    EXPECT_EQ(AppPreference::intValueOf("Number", 0), INT32_MAX);
    AppPreference::setBoolValue(true, "Switch");
    EXPECT_EQ(AppPreference::intValueOf("Switch", 0), 1);
}

TEST(AppPreference, aRowInThePanesGivesTheDefaultUntilThePlayerHasChosen) {
    constexpr char kQuality[] = "Main.HighSoundQuality";
    EXPECT_EQ(settingOf<std::string>("Main.InputChannel"), "Left");
    EXPECT_TRUE(settingOf<bool>(kQuality));
    AppPreference::setBoolValue(false, kQuality);
    EXPECT_FALSE(settingOf<bool>(kQuality));
    // The observer is called once on construction, with the stored false. After the removal, the
    // announcement brings the row's default, true, so a default must be looked up again at each
    // announcement.
    std::vector<bool> seen;
    const AppBoolSettingObserver observer([&seen](bool value) { seen.push_back(value); }, kQuality);
    AppPreference::removeValueOf(kQuality);
    AppPreference::announce(kQuality);
    EXPECT_EQ(seen, (std::vector{false, true}));
}

TEST(AppPreference, observersFollowTheirKeyWhenItIsAnnounced) {
    std::vector<int> seen;
    const auto note = [&seen](int value) { seen.push_back(value); };
    // The constructor already calls `note`, which gives the first 3. Once the value is removed, an
    // announcement delivers 0 and not that 3 again.
    AppIntSettingObserver observer(note, "Followed", 3, true);
    AppPreference::setIntValue(4, "Followed");
    EXPECT_EQ(seen, std::vector({3}));  // setting alone tells nobody
    AppPreference::announce("Followed");
    AppPreference::announce("Another");
    AppPreference::removeValueOf("Followed");
    AppPreference::announce("Followed");
    EXPECT_EQ(seen, std::vector({3, 4, 0}));
    // An invalidated observer hears nothing more, though the object still exists: the count stays
    // at three.
    observer.invalidate();
    AppPreference::announce("Followed");
    EXPECT_EQ(seen.size(), 3u);
}

TEST(Observers, mayLeaveAndJoinWhileTheyAreCalled) {
    Observers<int> observers;
    std::string calls;
    // Declared after `observers` and `calls`, so they are destroyed before what they refer to.
    Registration first, second, joined;
    first = observers.add([&](int) {
        calls += 'a';
        first.reset();
        second.reset();
        joined = observers.add([&](int) { calls += 'c'; });
    });
    second = observers.add([&](int) { calls += 'b'; });
    // In the first round `first` removes itself and `second`, so 'b' must not follow, and `joined`
    // has to wait for the next round. The second round then calls only `joined`. Calling it at
    // once would give "acc".
    observers.call(1);
    observers.call(1);
    EXPECT_EQ(calls, "ac");
}

namespace {
const std::filesystem::path kSettings = tempHome.path / "killed.json";
}

/// Runs in a process of its own, until it is killed.
TEST(SettingsFile, DISABLED_writesUntilKilled) {
    // The path comes from the parent through the environment, which survives exec. kSettings isn't
    // used here, as this process works it out anew from its own tempHome.
    SettingsFile settings(std::getenv("VOXARI_TEST_SETTINGS"));
    // A long text makes each write take longer, so that a kill is more likely to fall into the
    // middle of one.
    const std::string padding(20'000, 'x');
    for (int count = 1;; ++count) {
        settings.set("padding", padding + std::to_string(count));
        settings.set("count", count);
        (void)settings.flush();
    }
}

TEST(SettingsFile, isWholeWheneverTheProgramIsKilled) {
    setenv("VOXARI_TEST_SETTINGS", kSettings.c_str(), 1);
    setenv("TMPDIR", tempHome.path.c_str(), 1);  // what the killed leave behind goes with the rest
    int kills = 0;
    // Delays of 20, 27 and so on up to 69 ms give eight kills at different moments of the writing.
    for (int delayMs = 20; delayMs < 70; delayMs += 7) {
        // Without this, the wait below would end at once on the file of the round before.
        std::filesystem::remove(kSettings);
        const pid_t child = fork();
        if (child == 0) {
            // Starts the program afresh, because a forked copy has only the thread that called
            // fork.
            execl("/proc/self/exe", "test_core", "--gtest_filter=*DISABLED_writesUntilKilled",
                  "--gtest_also_run_disabled_tests", "--gtest_brief=1", nullptr);
            // Reached only if exec fails. _exit ends the child without running the exit handlers
            // copied from the parent.
            _exit(1);
        }
        while (!std::filesystem::exists(kSettings)) std::this_thread::yield();
        std::this_thread::sleep_for(std::chrono::milliseconds(delayMs));
        kill(child, SIGKILL);
        // Besides reaping the child, this makes sure that it is gone before the file is read.
        waitpid(child, nullptr, 0);
        const auto text = readWhole(kSettings, 1 << 20);
        ASSERT_TRUE(text);
        const auto values = parseJson(*text);
        ASSERT_TRUE(values) << values.error();
        // A file with a positive count shows that the child was killed after real writing. The
        // check at the end needs at least one.
        kills += member(*values, "count").asInt() > 0;
    }
    unsetenv("TMPDIR");
    EXPECT_GT(kills, 0);
}

TEST(SettingsFile, keepsAFileThatItCannotRead) {
    const std::filesystem::path file = tempHome.path / "damaged.json";
    // The closing brace is missing, so the text can't be parsed. It must be kept byte for byte
    // under another name before the new value takes its place.
    ASSERT_TRUE(writeWhole(file, "{\"a\": 1"));
    SettingsFile settings(file);
    settings.set("b", 2);
    ASSERT_TRUE(settings.flush());
    EXPECT_EQ(*readWhole(tempHome.path / "damaged.json.broken", 100), "{\"a\": 1");
    EXPECT_EQ(SettingsFile(file).value("b").asInt(), 2);

    // 17 MiB, or 17825792 bytes, which resize_file reaches without writing them. The name
    // `.broken` is taken by now, so this file has to become `.broken.2` instead of replacing the
    // first.
    const auto tooLarge = std::uintmax_t{17} << 20;
    std::filesystem::resize_file(file, tooLarge);
    SettingsFile(file).set("c", 3);
    EXPECT_EQ(std::filesystem::file_size(tempHome.path / "damaged.json.broken.2"), tooLarge);
}

TEST(SettingsFile, comesBackAsAtTheLastStartWhenItIsCutOff) {
    const std::filesystem::path file = tempHome.path / "cut.json",
                                copy = file.string() + ".previous";
    // The copy has to hold 1 afterwards: it is taken before 2 replaces 1, and not renewed before 3
    // replaces 2, because that is still the same start.
    SettingsFile(file).set("a", 1);
    SettingsFile(file).set("a", 2);  // in the same start as the next
    SettingsFile(file).set("a", 3);
    // The news are shared by the whole process, and earlier tests may have left lines, so they are
    // emptied first.
    PlayerNews& news = PlayerNews::sharedInstance();
    while (!news.line().empty()) news.next();
    // A text that breaks off and an empty file must both count as damaged.
    for (const int left : {9, 0}) {
        std::filesystem::resize_file(file, left);
        EXPECT_EQ(SettingsFile(file).value("a").asInt(), 1);
        EXPECT_EQ(news.line(), "\"cut.json\" was damaged. The last good copy is used.");
        EXPECT_EQ(SettingsFile(file).value("a").asInt(), 1) << "also from then on";
    }
    using std::filesystem::perms;
    EXPECT_EQ(status(copy).permissions(), perms::owner_read | perms::owner_write);
    // One step empties the news although the file was damaged twice, so a line that is still
    // waiting isn't added again.
    news.next();
    EXPECT_EQ(news.line(), "");

    const std::filesystem::path secrets = tempHome.path / "secrets.json";
    // The second round finds an existing file, which is when a copy would be made if copies were
    // wanted.
    for (const int token : {1, 2}) SettingsFile(secrets, Copies::None).set("token", token);
    EXPECT_FALSE(std::filesystem::exists(secrets.string() + ".previous"));
}

TEST(SettingsFile, comesBackAsAtTheEndOfTheFirstStart) {
    const std::filesystem::path file = tempHome.path / "first.json";
    SettingsFile(file).set("a", 1);
    // Stands for the end of the first start: only now is there a file to copy, as none existed
    // when the object was made.
    renewCopies();
    std::filesystem::resize_file(file, 3);
    renewCopies();  // and a damaged one replaces no copy
    EXPECT_EQ(SettingsFile(file).value("a").asInt(), 1);
    // A missing file is treated like a damaged one, and the copy answers for it.
    std::filesystem::remove(file);
    EXPECT_EQ(SettingsFile(file).value("a").asInt(), 1);
}

TEST(SettingsFile, leavesAloneWhatThePlayerMayNotRead) {
    const std::filesystem::path file = tempHome.path / "locked.json";
    SettingsFile(file).set("a", 1);
    const std::string before = *readWhole(file, 100);
    // Lets the other user pass through the folder, so that the file's own rights are all that
    // keeps it out.
    std::filesystem::permissions(tempHome.path, std::filesystem::perms::all);
    std::filesystem::permissions(file, std::filesystem::perms::none);
    // Changes only the identity used for file access, and only for this thread. The previous one
    // is returned, to be put back below.
    const int user = setfsuid(65534);  // root may read everything
    const bool isForbiddenToUs = isForbidden(file);
    // Optional, so that it can be made while reading is forbidden and destroyed after the rights
    // are back. It must remember that it never read the file, since by then nothing else would
    // stop it from writing.
    std::optional<SettingsFile> settings(file);
    setfsuid(static_cast<uid_t>(user));
    settings->set("b", 2);
    settings.reset();
    std::filesystem::permissions(file, std::filesystem::perms::owner_all);
    EXPECT_TRUE(isForbiddenToUs);
    EXPECT_EQ(*readWhole(file, 100), before);
}

TEST(SettingsFile, triesAgainWhatCouldNotBeWritten) {
    const std::filesystem::path folder = tempHome.path / "late";
    SettingsFile settings(folder / "settings.json");
    settings.set("a", 1);
    // The folder doesn't exist and isn't created by the flush. The value has to stay pending,
    // because the second flush succeeds without another `set`.
    EXPECT_FALSE(settings.flush());
    std::filesystem::create_directory(folder);
    EXPECT_TRUE(settings.flush());
    EXPECT_EQ(SettingsFile(folder / "settings.json").value("a").asInt(), 1);
}

TEST(Json, hostileTextsAreAnErrorAndNothingElse) {
    // An unclosed object, text after the end, nothing at all, nesting that would exhaust the stack
    // of a parser recursing without limit, and a number beyond the range of double.
    for (const std::string& text : {std::string("{"), std::string("{} x"), std::string(),
                                    std::string(100'000, '['), std::string("[1e9999]")}) {
        const auto value = parseJson(text);
        EXPECT_FALSE(value) << text.substr(0, 10);
    }
    // JSON has no infinity, so the formatter must write something in its place that the parser
    // accepts.
    Json::Value infinite;
    infinite["inside"][0] = HUGE_VAL;
    EXPECT_TRUE(parseJson(formatJson(infinite))) << formatJson(infinite);
}
