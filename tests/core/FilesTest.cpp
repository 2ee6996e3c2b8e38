/*
 * Checks that writing, copying, moving and replacing files either succeeds whole or leaves the old
 * state, and how folders, names and numbers are handled. Two C library functions are replaced for
 * the whole program, and two switches make them fail as on file systems with fewer abilities. A
 * test that turns a switch off must turn it on again, as later tests share it. Some tests need
 * root or a mount and are skipped without it.
 */
#include "core/files/files.h"

#include <gtest/gtest.h>
#include <sys/fsuid.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <sys/xattr.h>
#include <unistd.h>

#include <atomic>

#include "core/files/FileSaver.h"
#include "core/files/excludeFromBackup.h"
#include "core/files/folders.h"
#include "core/files/safeName.h"
#include "core/text/numbers.h"
#include "support/SmallDisk.h"
#include "support/TempHome.h"
#include "support/shell.h"

namespace fs = std::filesystem;

namespace {

bool renamesWithFlags = true;
std::atomic<bool> knowsRights = true;  // asked by savers, too

}  // namespace

/// In the place of the C library's: NFS, some FUSE and older ZFS know no flags.
extern "C" int renameat2(int fromFolder, const char* from, int toFolder, const char* to,
                         unsigned flags) noexcept {
    // Without flags this is a plain rename, which such file systems do know, so it always goes
    // through.
    if (flags == 0 || renamesWithFlags) {
        // Asks the kernel directly, since calling the function by its name would end up here
        // again.
        return static_cast<int>(syscall(SYS_renameat2, fromFolder, from, toFolder, to, flags));
    }
    errno = EINVAL;
    return -1;
}

/// A stick that was mounted for everyone refuses it.
extern "C" int fchmod(int file, mode_t mode) noexcept {
    if (knowsRights) return static_cast<int>(syscall(SYS_fchmod, file, mode));
    errno = EPERM;
    return -1;
}

namespace {

constexpr std::uintmax_t kLimit = 1 << 20;

// Gives a word instead of an error, so that a failed read shows up in a comparison.
std::string contentOf(const fs::path& file) {
    const auto content = readWhole(file, kLimit);
    return content ? *content : "unreadable";
}

// Counts hidden entries too, so drafts left behind are noticed, but nothing inside subfolders.
std::size_t entriesOf(const fs::path& folder) {
    return static_cast<std::size_t>(std::distance(fs::directory_iterator(folder), {}));
}

}  // namespace

TEST(Files, aFullDiskKeepsTheOldContentAndTheSource) {
    const SmallDisk disk;
    if (!disk) GTEST_SKIP() << "mounting isn't allowed here";
    const fs::path file = disk.path / "song";
    const fs::path elsewhere = tempHome.path / "long song";
    // More than the small disk can hold, while "old" fits.
    const std::string tooLong(100'000, 'x');
    ASSERT_TRUE(writeWhole(file, "old"));
    ASSERT_TRUE(writeWhole(elsewhere, tooLong));

    // Each attempt has to fail without touching the target. The move must also keep its source,
    // which may go only after the copy is complete.
    EXPECT_FALSE(writeWhole(file, tooLong));
    EXPECT_FALSE(copyFile(elsewhere, file));
    EXPECT_FALSE(moveFile(elsewhere, file));
    EXPECT_EQ(contentOf(file), "old");
    EXPECT_EQ(contentOf(elsewhere), tooLong);
    EXPECT_EQ(entriesOf(disk.path), 1u) << "a part of a file was left behind";

    // A rename can't cross file systems, so this has to copy and then remove the source.
    ASSERT_TRUE(moveFile(file, elsewhere));  // from one disk to another
    EXPECT_EQ(contentOf(elsewhere), "old");
    EXPECT_FALSE(fs::exists(file));
}

TEST(Files, stayThePlayersIfTheProgramIsStartedWithSudo) {
    if (geteuid() != 0) GTEST_SKIP() << "only root gives files away";
    constexpr uid_t kPlayer = 4321;
    const fs::path home = tempHome.path / "home", secret = tempHome.path / "secret";
    fs::create_directory(home);
    ASSERT_EQ(chown(home.c_str(), kPlayer, kPlayer), 0);
    // Belongs to root and lies outside the home. Reading it later shows that root's rights to read
    // remain while new files go to the player.
    ASSERT_TRUE(writeWhole(secret, "of root", Readers::OwnerOnly));
    const std::string homeBefore = std::getenv("HOME") ? std::getenv("HOME") : "/";
    setenv("HOME", home.c_str(), 1);
    const auto write = [&] {
        fs::create_directories(home / "loops/new");
        std::ofstream(home / "loops/take") << "sound";
        EXPECT_TRUE(writeWhole(home / "settings.json", "{}", Readers::OwnerOnly));
        EXPECT_EQ(contentOf(secret), "of root");
    };
    // The change applies to the calling thread and those it starts. A thread of its own keeps the
    // test's thread as root, and the inner one shows that the change is inherited.
    std::thread([&] {
        makeFilesAsOwnerOfHome();
        std::thread(write).join();
    }).join();
    setenv("HOME", homeBefore.c_str(), 1);
    // `loops` and `settings.json` in the home, `new` and `take` in `loops`: four, so no draft is
    // left.
    EXPECT_EQ(entriesOf(home) + entriesOf(home / "loops"), 4u);
    for (const fs::path& made : fs::recursive_directory_iterator(home)) {
        struct stat status = {};
        ASSERT_EQ(stat(made.c_str(), &status), 0);
        EXPECT_EQ(status.st_uid, kPlayer) << made;
        EXPECT_EQ(status.st_gid, kPlayer) << made;
    }
}

TEST(Files, areWrittenAndCopiedWhereNobodyHasRights) {
    const fs::path folder = tempHome.path / "stick";
    fs::create_directories(folder / "bank");
    // From here on fchmod fails with EPERM, which neither writing nor copying may take as a
    // failure. The results are kept and checked only after the switch is back.
    knowsRights = false;
    const auto written = writeWhole(folder / "bank/preset", "loud");
    const auto copied = copyFolder(folder, tempHome.path / "copy of stick");
    knowsRights = true;
    EXPECT_TRUE(written) << written.error();
    EXPECT_TRUE(copied) << copied.error();
    EXPECT_EQ(contentOf(tempHome.path / "copy of stick/bank/preset"), "loud");
}

TEST(Files, aLinkThatGoesInCirclesIsAReason) {
    const fs::path folder = tempHome.path / "circles";
    fs::create_directory(folder);
    // The link points to itself, so following it fails with ELOOP, whose text is expected as the
    // reason.
    fs::create_symlink("circle", folder / "circle");
    const auto copied = copyFolder(folder, tempHome.path / "copy of circles");
    ASSERT_FALSE(copied);
    EXPECT_EQ(copied.error(), "Too many levels of symbolic links");
}

TEST(Files, whatCouldNotBeSavedIsSavedWhenItCan) {
    const fs::path folder = tempHome.path / "drive that is away";
    FileSaver saver(folder / "mixer", [] { return "louder"; });
    // The only change that is noted. The first wait ends when saving has failed for want of the
    // folder, the second when the saver has succeeded by trying again on its own.
    saver.noteChange();
    while (saver.outcome()) std::this_thread::yield();
    fs::create_directory(folder);
    while (!saver.outcome()) std::this_thread::yield();
    EXPECT_EQ(contentOf(folder / "mixer"), "louder");
}

TEST(Files, readsOnlyPlainFilesOfTheExpectedSize) {
    const fs::path folder = tempHome.path;
    ASSERT_TRUE(writeWhole(folder / "four", "four"));
    // Opening a pipe that has no writer would normally block, so it must be refused without
    // waiting.
    ASSERT_EQ(mkfifo((folder / "pipe").c_str(), 0600), 0);
    // The limit is inclusive: four bytes pass with 4 and are refused with 3.
    EXPECT_TRUE(readWhole(folder / "four", 4));
    EXPECT_FALSE(readWhole(folder / "four", 3));
    EXPECT_FALSE(readWhole(folder / "pipe", kLimit));
    EXPECT_FALSE(readWhole(folder, kLimit));
    EXPECT_EQ(readWhole(folder / "none", kLimit).error(), "No such file or directory");
}

TEST(Files, renamingNeverReplaces) {
    const fs::path folder = tempHome.path / "banks";
    fs::create_directories(folder / "full" / "inside");
    fs::create_directories(folder / "empty");
    // A plain rename would replace an empty folder without an error, so this needs a rename that
    // refuses any existing target.
    EXPECT_FALSE(renameIfFree(folder / "full", folder / "empty"));
    EXPECT_TRUE(fs::exists(folder / "full" / "inside"));
    EXPECT_TRUE(renameIfFree(folder / "full", folder / "new"));
    EXPECT_TRUE(fs::exists(folder / "new" / "inside"));
}

TEST(Files, aFolderIsReplacedWholeOnAnyFileSystem) {
    // As long as a disk allows.
    const fs::path home = tempHome.path / "folders", old = home / std::string(255, 'x');
    // The second round lets renames with flags fail, so the folder has to be replaced without an
    // exchange in one step.
    for (const bool canExchange : {true, false}) {
        SCOPED_TRACE(canExchange);
        for (const char* name : {"tracks/1", "tracks/2"}) {
            fs::create_directories((old / name).parent_path());
            ASSERT_TRUE(writeWhole(old / name, "old"));
        }
        renamesWithFlags = canExchange;
        {
            // The inner block destroys the draft before the entries are counted, so that what it
            // cleans up is gone by then.
            const Draft next(old);
            fs::create_directories(next.path() / "tracks");
            EXPECT_TRUE(writeWhole(next.path() / "tracks/1", "next"));
            EXPECT_TRUE(writeWhole(next.path() / "names", "next"));
            EXPECT_EQ(namesIn(home), std::vector{old.filename().string()}) << "drafts are hidden";
            const auto replaced = next.finish();
            EXPECT_TRUE(replaced) << replaced.error();
        }
        renamesWithFlags = true;
        EXPECT_EQ(contentOf(old / "tracks/1") + contentOf(old / "names"), "nextnext");
        // `tracks` and `names`, and in `tracks` only `1`: three. The old `tracks/2` must not
        // survive, since the folder is replaced and not merged.
        EXPECT_EQ(entriesOf(old) + entriesOf(old / "tracks"), 3u);
        EXPECT_EQ(entriesOf(home), 1u);
        fs::remove_all(old);
    }
}

TEST(Files, aFolderThatCantBeRemovedIsReplacedAgainAndAgain) {
    if (geteuid() != 0) GTEST_SKIP() << "only root can have another user's folder";
    const fs::path folder = tempHome.path / "projects", song = folder / "song";
    fs::create_directories(song);
    ASSERT_TRUE(writeWhole(song / "track", "root's"));
    // The other user owns the outer folder and may rename `song`, but `song` and its track stay
    // root's, so that user can't empty it.
    ASSERT_EQ(chown(folder.c_str(), 65534, 65534), 0);
    // Others may pass through the folder but not list it.
    fs::permissions(tempHome.path, fs::perms(0711));
    const int user = setfsuid(65534);
    // The first round leaves root's old folder behind under some other name, and the second must
    // not stumble over it.
    for (const char* const take : {"first", "second"}) {
        const Draft next(song);
        std::error_code error;
        EXPECT_TRUE(fs::create_directory(next.path(), error)) << take;
        EXPECT_TRUE(writeWhole(next.path() / "track", take));
        EXPECT_TRUE(next.finish());
        EXPECT_EQ(contentOf(song / "track"), take);
    }
    setfsuid(static_cast<uid_t>(user));
}

TEST(excludeFromBackup, marksWhatExists) {
    const fs::path folder = docPath() / "takes";
    EXPECT_FALSE(excludeFromBackup(folder));
    fs::create_directories(folder);
    if (!excludeFromBackup(folder)) GTEST_SKIP() << "this disk keeps no marks";
    char mark[8] = {};
    // The mark is stored without a terminating zero, so its length is 5. The zeroed buffer
    // supplies the end for the comparison below.
    EXPECT_EQ(getxattr(folder.c_str(), "user.xdg.robots.backup", mark, sizeof mark), 5);
    EXPECT_STREQ(mark, "false");
}

TEST(SafeName, isOneComponentOrNothing) {
    // A good name comes back unchanged, with its outer spaces, leading dots and signs such as *
    // and ?.
    for (const char* name : {"Gig Set", " Blues ", "Grün 🎸", ".5 Gain", "...", "a:b*?"}) {
        EXPECT_EQ(safeName(name), name);
    }
    for (const std::string& name :
         {std::string(), std::string("  "), std::string("."), std::string(".."), std::string("a/b"),
          std::string("..\\b"), std::string("a\nb"), std::string("a\0b", 3), std::string("a\xFF"),
          std::string(201, 'a')}) {
        EXPECT_FALSE(safeName(name)) << name;
    }
}

TEST(Numbers, keepTheirPointInEveryLocale) {
    // Makes sure that the locale in use writes a comma. With a point the rest would prove nothing.
    char printed[8];
    std::snprintf(printed, sizeof printed, "%.1f", 0.5);
    ASSERT_STREQ(printed, "0,5");

    EXPECT_EQ(formatNumber(0.5), "0.500000");
    EXPECT_EQ(formatNumber(-12.0), "-12.000000");
    EXPECT_EQ(parseNumber(" +0.25 dB"), 0.25);
    EXPECT_EQ(parseNumber("1e-3"), 1e-3);
    // 1e999 is too large for a double and gives no value, while integers out of range are clamped
    // below.
    for (const char* text : {"", "+", "x1", "nan", "-inf", "1e999"}) {
        EXPECT_EQ(parseNumber(text), std::nullopt) << text;
    }
    EXPECT_EQ(parseInteger("7.9"), 7);
    EXPECT_EQ(parseInteger("-"), std::nullopt);
    EXPECT_EQ(parseInteger("2147483648"), INT32_MAX);
    EXPECT_EQ(parseInteger("-99999999999"), INT32_MIN);
}

TEST(Folders, areMadeWhereTheEnvironmentSays) {
    for (const fs::path& folder : {docPath(), libPath(), configPath(), cachePath(), tmpPath()}) {
        EXPECT_TRUE(fs::is_directory(folder));
        // Found at position 0, so the path begins with the temporary home.
        EXPECT_EQ(folder.string().find(tempHome.path.string()), 0u) << folder;
    }
}

/// Says where a copy of this program finds its resources.
TEST(Folders, DISABLED_printResources) {
    ASSERT_TRUE(writeWhole(std::getenv("VOXARI_TEST_ANSWER"), resourcePath().string()));
}

TEST(Folders, resourcesAreFoundFromTheProgram) {
    // An installed program, then builds one and two folders below the source.
    const std::pair<const char*, const char*> kLayouts[] = {
        {"usr/bin", "usr/share/voxari/resources"},
        {"source/build/bin", "source/resources"},
        {"source/build/asan/bin", "source/resources"},
    };
    const fs::path answer = tempHome.path / "answer";
    setenv("VOXARI_TEST_ANSWER", answer.c_str(), 1);
    for (const auto& [programs, resources] : kLayouts) {
        const fs::path program = tempHome.path / programs / "program";
        fs::create_directories(program.parent_path());
        fs::create_directories(tempHome.path / resources);
        // A real copy, so that the started program lies within the layout under test.
        fs::copy_file("/proc/self/exe", program);
        const std::string command = quoted(program) +
                                    " --gtest_also_run_disabled_tests --gtest_brief=1"
                                    " --gtest_filter=*DISABLED_printResources >/dev/null";
        // The copy writes its answer to the file named in the environment. A status of 0 shows
        // that it ran and could write.
        EXPECT_EQ(std::system(command.c_str()), 0);
        EXPECT_EQ(contentOf(answer), tempHome.path / resources);
    }
}

TEST(Files, whatAKillLeftGoesAndNothingElse) {
    const fs::path folder = tempHome.path / "killed";
    fs::create_directories(folder / "bank/.voxari-pack01/inside");
    // "Ab12Cd" and "pack01" have six characters after the prefix and go, even from a subfolder and
    // with content. "notes" has five and stays, so the prefix alone doesn't make a draft.
    for (const char* name : {".voxari-Ab12Cd", "bank/.voxari-notes", "bank/song"}) {
        ASSERT_TRUE(writeWhole(folder / name, ""));
    }
    removeDrafts(folder);
    EXPECT_EQ(entriesOf(folder), 1u);
    EXPECT_EQ(entriesOf(folder / "bank"), 2u);
    EXPECT_TRUE(fs::exists(folder / "bank/.voxari-notes"));
}
