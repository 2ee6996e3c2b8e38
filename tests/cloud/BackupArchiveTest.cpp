/*
 * Checks that a backup holds the banks and packs of the documents folder, and that restoring one
 * either succeeds wholly or leaves the files as they were. The tests write an archive with
 * writeBackup() or with Python's zipfile, unpack() it, look at banks(), then replace() and
 * discard(). The renameat2() defined here is linked in place of the C library's, and the variables
 * before it decide which rename fails or ends the process. All tests of the program share them, so
 * a test that changes them has to put the defaults back.
 */
#include <gtest/gtest.h>
#include <sys/fsuid.h>
#include <sys/syscall.h>
#include <sys/wait.h>

#include <QTemporaryDir>

#include "cloud/backup/backupArchive.h"
#include "core/files/folders.h"
#include "engine/presets/PresetManager.h"
#include "support/SmallDisk.h"
#include "support/TempHome.h"
#include "support/folderContent.h"
#include "support/python.h"

namespace fs = std::filesystem;
using namespace std::string_literals;

namespace {

// Counts down with each rename. At INT_MAX no test gets as far as a failure.
int renamesLeft = INT_MAX;
int renamesThatFail = 1;  // after those
bool isKilledThen = false;

}  // namespace

/// In the place of the C library's.
extern "C" int renameat2(int fromFolder, const char* from, int toFolder, const char* to,
                         unsigned flags) noexcept {
    // Calls go through while the count is above 0, then renamesThatFail of them fail, then they go
    // through again. With 2 left and 3 to fail, calls 1 and 2 work, 3 to 5 see 0, -1 and -2 and
    // fail, and call 6 sees -3 and works.
    const int left = renamesLeft--;
    if (left > 0 || left <= -renamesThatFail) {
        return static_cast<int>(syscall(SYS_renameat2, fromFolder, from, toFolder, to, flags));
    }
    // Ends the process at once, with no destructors and no cleaning up. The exit status 0 tells
    // the waiting parent that this rename was reached.
    if (isKilledThen) _exit(0);
    errno = EIO;
    return -1;
}

namespace {

bool always(float) { return true; }

// Gives each test its own home with the files of `mine` in its documents folder. The members
// depend on their order: the folder comes first, then the paths in it, then the environment
// variable, then docPath().
struct BackupArchive : testing::Test {
    BackupArchive() { fillFolder(documents, mine); }
    // The variable belongs to the whole process, so later tests need the common temporary home
    // back before this folder is deleted.
    ~BackupArchive() override { setenv("XDG_DATA_HOME", tempHome.path.c_str(), 1); }

    /// `script` finds the open archive as z, and `after` its bytes as b.
    void writeWithPython(const std::string& script, const std::string& after = "pass") {
        // Builds the archive in memory, so that `after` can still cut or change the finished bytes
        // before they reach the disk.
        python("import io, zipfile\nf = io.BytesIO()\nz = zipfile.ZipFile(f, \"w\")\n" + script +
               "\nz.close()\nb = f.getvalue()\n" + after + "\nopen(\"" + archive.string() +
               "\", \"wb\").write(b)");
    }

    // The icon holds a zero byte, which the s suffix keeps; as a plain literal the string would
    // end there. The tag is empty, to show that empty files survive too.
    const FolderContent mine = {{"Preset/Rock.bank/Preset.3.VoxariPreset", "rock"},
                                {"GlobalPresets/A/icon.png", "\x89PNG\0\xFF"s},
                                {"GlobalPresets/B/data.json", "{}"},
                                {"FactoryDefaultDistortions/P/tag", ""}};
    QTemporaryDir temporary;
    const fs::path home = temporary.path().toStdString();
    const fs::path archive = home / "a.zip";
    // Set from a member initializer because it has to happen before the next member calls
    // docPath(). The constructor's body would be too late.
    const bool isMoved = setenv("XDG_DATA_HOME", (home / "deep").c_str(), 1) == 0;
    const fs::path documents = docPath();
    const UnpackedBackup unpacked{documents};
};

// Banks lie at the top of the archive without their Preset folder, while packs keep theirs. The 8
// in the output is zip's number for deflated data, used even for the empty tag.
TEST_F(BackupArchive, holdsBanksThenAmpsThenPedalsForPython) {
    fs::remove_all(documents / "GlobalPresets/B");
    fillFolder(documents,
               {{"Songs/song.wav", "no"}, {"GlobalPresets/.voxari-abcdef/data.json", "no"}});
    // A link to a file and one to a folder, both named like banks or presets. Following either
    // would bring the song into the archive.
    fs::create_symlink(documents / "Songs/song.wav", documents / "Preset/Link.VoxariPreset");
    fs::create_directory_symlink(documents / "Songs", documents / "Preset/Link.bank");
    ASSERT_TRUE(writeBackup(documents, archive, always));
    EXPECT_EQ(python("import zipfile\nz = zipfile.ZipFile(\"" + archive.string() +
                     "\")\nfor i in z.infolist(): print(i.filename, i.compress_type, z.read(i))"),
              "Rock.bank/Preset.3.VoxariPreset 8 b'rock'\n"
              "GlobalPresets/A/icon.png 8 b'\\x89PNG\\x00\\xff'\n"
              "FactoryDefaultDistortions/P/tag 8 b''\n");
}

TEST_F(BackupArchive, bringsBackTheLongestNameButNotNothing) {
    // The 200 letters go in front of .bank, which makes a folder name of 205 characters.
    const std::string longest = std::string(".bank/Preset.0.VoxariPreset").insert(0, 200, 'x');
    const FolderContent banks = {{longest, "long"}};
    fillFolder(home / "other/Preset", banks);
    ASSERT_TRUE(writeBackup(home / "other", archive, always));
    ASSERT_TRUE(unpacked.unpack(archive, always));
    EXPECT_EQ(contentOf(unpacked.banks()), banks);

    // An archive that is empty, one with a foreign file and one with a pack alone are refused
    // alike, since none of them holds a preset.
    for (const char* without : {"pass", R"(z.writestr("readme.txt", "Hello"))",
                                R"(z.writestr("GlobalPresets/A/data.json", "{}"))"}) {
        writeWithPython(without);
        const auto done = unpacked.unpack(archive, always);
        ASSERT_FALSE(done);
        EXPECT_EQ(done.error(),
                  "There is no preset in the archive, so your banks stay as they are.");
    }
}

TEST_F(BackupArchive, isUnderstoodWithItsFolderAroundIt) {
    // The deeper preset comes before the other one on purpose. Taking all that precedes the first
    // preset's own bank as the outer folder would give "My backup/Rock.bank", one level too many.
    // The __MACOSX entry comes first and must not count as a preset either.
    writeWithPython(R"(
z.writestr("__MACOSX/My backup/Rock.bank/._Preset.3.VoxariPreset", "no")
z.writestr("My backup/GlobalPresets/B/data.json", "new")
z.writestr("My backup/Rock.bank/Older.bank/Preset.1.VoxariPreset", "deeper")
z.writestr("My backup/Rock.bank/Preset.3.VoxariPreset", "rock"))");
    ASSERT_TRUE(unpacked.unpack(archive, always));
    EXPECT_EQ(contentOf(unpacked.banks()),
              FolderContent({{"Rock.bank/Older.bank/Preset.1.VoxariPreset", "deeper"},
                             {"Rock.bank/Preset.3.VoxariPreset", "rock"}}));
    ASSERT_TRUE(unpacked.replace());
    EXPECT_EQ(contentOf(documents)["GlobalPresets/B/data.json"], "new");
}

TEST_F(BackupArchive, isNotWrittenIfItCouldNotBeRestored) {
    // A QTemporaryDir is open to its owner alone. Without this the other user below would fail at
    // the home folder and not at the one unreadable file.
    fs::permissions(home, fs::perms::all);
    fs::permissions(documents / "GlobalPresets/B/data.json", fs::perms::none);
    // Changes the user for file access alone and returns the one before. It is put back before any
    // expectation, so that a failure can't leave the process with the wrong user. For anyone but
    // root the call changes nothing, and the missing permissions already do the job.
    const int before = setfsuid(65534);  // root reads anything
    const auto written = writeBackup(documents, archive, always);
    setfsuid(static_cast<uid_t>(before));
    ASSERT_FALSE(written);
    EXPECT_EQ(written.error(), "\"GlobalPresets/B/data.json\" can't be read: Permission denied");

    fs::remove_all(documents / "GlobalPresets/B");
    // unpack() refuses a name with a backslash, so writing one must fail as well, and must leave
    // no archive behind.
    fillFolder(documents, {{"Preset/a\\b.bank/Preset.0.VoxariPreset", ""}});
    EXPECT_FALSE(writeBackup(documents, archive, always));
    EXPECT_FALSE(fs::exists(archive));
}

TEST_F(BackupArchive, ofPythonReplacesWholePacksAndSkipsTheRest) {
    // Has a folder entry, a bank with dots in its name, bytes that aren't UTF-8, a name with an
    // umlaut and a preset outside any bank. GlobalPresets/B is a file here, not a folder, so it
    // doesn't count as a pack and the existing B stays.
    writeWithPython(R"(
z.writestr("My.Band.bank/", "")
z.writestr("My.Band.bank/Preset.0.VoxariPreset", b"\xff\r\n")
z.writestr("Übung.bank/Preset.31.VoxariPreset", "ü", zipfile.ZIP_DEFLATED)
z.writestr("Preset.1.VoxariPreset", "top")
z.writestr("GlobalPresets/A/data.json", "new")
z.writestr("GlobalPresets/B", "no pack")
z.writestr("FactoryDefaultDistortions/Q/data.json", "pedal")
for skipped in "notes.txt", "Rock.bank/notes.txt", "GlobalPresetsOld/A/data.json": z.writestr(skipped, "no"))");
    ASSERT_TRUE(unpacked.unpack(archive, always));
    EXPECT_EQ(contentOf(unpacked.banks()),
              FolderContent({{"My.Band.bank/Preset.0.VoxariPreset", "\xFF\r\n"},
                             {"Übung.bank/Preset.31.VoxariPreset", "ü"},
                             {"Preset.1.VoxariPreset", "top"}}));
    ASSERT_TRUE(unpacked.replace());
    EXPECT_TRUE(unpacked.discard());
    // Pack A is replaced as a whole: its old icon.png moves to Sounds.before and isn't mixed with
    // the new data.json. B and P have no counterpart in the archive and stay where they are.
    const FolderContent packs = {
        {"GlobalPresets/A/data.json", "new"},
        {"GlobalPresets/B/data.json", "{}"},
        {"FactoryDefaultDistortions/P/tag", ""},
        {"FactoryDefaultDistortions/Q/data.json", "pedal"},
        {"Sounds.before/GlobalPresets/A/icon.png", mine.at("GlobalPresets/A/icon.png")},
        {"Sounds.before/Preset/Rock.bank/Preset.3.VoxariPreset", "rock"}};
    FolderContent now = contentOf(documents);
    // Drops the live banks, which were compared above. The replaced ones stay in the comparison,
    // as their paths start with Sounds.before.
    std::erase_if(now, [](const auto& file) { return file.first.starts_with("Preset"); });
    EXPECT_EQ(now, packs);
}

// Lets replace() be disturbed at its first rename, then at its second and so on: by one failure,
// by several in a row and by the end of the process. It does so for a restored archive and then
// for the way back to the replaced files. Whatever happens, the next start must find the old state
// or the new one, not a mixture.
TEST_F(BackupArchive, takesItsPlaceWhollyOrNotAtAllAndSoDoesTheWayBack) {
    fs::remove_all(documents);
    const FolderContent old = {{"Preset/Rock.bank/Preset.3.VoxariPreset", "old"},
                               {"GlobalPresets/A/data.json", "old"},
                               {"GlobalPresets/B/data.json", "old"},
                               {"FactoryDefaultDistortions/P/data.json", "old"},
                               {"Sounds.before/Preset/Jazz.bank/Preset.0.VoxariPreset", "older"},
                               {"Sounds.before/GlobalPresets/A/data.json", "older"},
                               {"Sounds.before/GlobalPresets/B/data.json", "older"}};
    writeWithPython(R"(
z.writestr("Blues.bank/Preset.1.VoxariPreset", "new")
for pack in "GlobalPresets/A", "GlobalPresets/B", "FactoryDefaultDistortions/P":
    z.writestr(pack + "/data.json", "new"))");
    for (const bool isWayBack : {false, true}) {
        // Starts from the same old files each time. The countdown is set after unpacking, so it
        // covers the renames of replace() and discard() alone.
        const auto replace = [&](int renames) {
            fs::remove_all(documents);
            fillFolder(documents, old);
            EXPECT_TRUE(isWayBack ? unpacked.takeReplaced() : unpacked.unpack(archive, always));
            renamesLeft = renames;
            const auto done = unpacked.replace();
            (void)unpacked.discard();
            renamesLeft = INT_MAX;
            return done;
        };
        // Goes through what follows a restart: settle() finishes or undoes what was left, then a
        // PresetManager is built on the result, and discard() removes the rest.
        const auto nextStart = [&] {
            EXPECT_TRUE(unpacked.settle());
            const PresetManager started;
            EXPECT_TRUE(unpacked.discard());
            return contentOf(documents);
        };
        ASSERT_TRUE(replace(INT_MAX));
        // The undisturbed run gives the state that the disturbed ones are compared with. The way
        // back is an exchange: the "older" files go live and the "old" ones take their place in
        // Sounds.before.
        const FolderContent replaced = nextStart();
        EXPECT_EQ(replaced.at("GlobalPresets/B/data.json"), isWayBack ? "older" : "new");
        EXPECT_EQ(replaced.at("Sounds.before/GlobalPresets/B/data.json"), "old");
        EXPECT_EQ(replaced.at("Sounds.before/Preset/Rock.bank/Preset.3.VoxariPreset"), "old");
        int steps = 0;
        // The child's exit status drives the loop. It is 0 as long as the child was ended at a
        // rename; once `steps` exceeds the renames there are, the child returns from replace() and
        // exits with 1 or 2, which ends the loop.
        for (int status = 0; status == 0; ++steps) {
            SCOPED_TRACE(testing::Message() << "way back " << isWayBack << ", step " << steps);
            const bool isDone(replace(steps));
            // Looked at before nextStart(), so the pack has to be right at once and not after
            // settle() alone.
            EXPECT_EQ(bytesOf(documents / "GlobalPresets/A/data.json"),
                      (isDone ? replaced : old).at("GlobalPresets/A/data.json"));
            EXPECT_EQ(nextStart(), isDone ? replaced : old);

            // More than one failure also hits the renames tried after the first error, so the
            // recovery within replace() and discard() runs into errors too.
            for (const int failures : {2, 3, 4, 5, 6, 8, 1000}) {
                SCOPED_TRACE(testing::Message() << failures << " renames fail");
                renamesThatFail = failures;
                const bool isReplaced(replace(steps));
                // The banks must not change once more at the next start, whatever replace() has
                // returned.
                const FolderContent banksAtOnce = contentOf(documents / "Preset");
                EXPECT_EQ(nextStart(), isReplaced ? replaced : old);
                EXPECT_EQ(banksAtOnce, contentOf(documents / "Preset"));
            }
            // The child below and the next step count on a single failure.
            renamesThatFail = 1;

            // The child works on the same folder but on its own copy of the counters. It leaves
            // with _exit, since a normal end would run destructors and delete the temporary folder
            // under the parent.
            const pid_t child = fork();
            if (child == 0) {
                isKilledThen = true;
                _exit(replace(steps) ? 1 : 2);
            }
            ASSERT_EQ(waitpid(child, &status, 0), child);
            const FolderContent left = nextStart();
            // With the process ended half way, nothing was reported, so both states are right as
            // long as they are whole.
            EXPECT_TRUE(left == replaced || left == old);
        }
        // With n renames in an undisturbed run the loop ends at n + 1, so this asks for at least 8
        // and shows that the function above was really called.
        EXPECT_GT(steps, 8);
    }
}

TEST_F(BackupArchive, bringsBackWhatAnEarlierVersionHasReplaced) {
    fillFolder(documents, {{"Preset.before/Jazz.bank/Preset.0.VoxariPreset", "older"},
                           {"Packs.before/GlobalPresets/A/icon.png", "older"}});
    // The order counts: settle() has to deal with the two older folder names before takeReplaced()
    // looks for replaced files.
    ASSERT_TRUE(unpacked.settle() && unpacked.takeReplaced() && unpacked.replace());
    EXPECT_EQ(contentOf(documents / "Preset"),
              FolderContent({{"Jazz.bank/Preset.0.VoxariPreset", "older"}}));
    EXPECT_EQ(bytesOf(documents / "GlobalPresets/A/icon.png"), "older");
}

TEST_F(BackupArchive, thatIsBadChangesNothing) {
    // Holds the entries to add, a change to the finished bytes and a word of the expected error.
    // 0o120777 in the upper 16 bits is the Unix mode of a symbolic link. "right" and "wrong" have
    // the same length, so only the checksum is off, and that in a file which would be skipped. The
    // 513 MiB of zeros make a small archive, so the unpacked size has to be what counts.
    const std::tuple<std::string, std::string, std::string> cases[] = {
        {R"(z.writestr("../../../Out.VoxariPreset", "x"))", "pass", "name"},
        {R"(z.writestr("GlobalPresets/../../../out", "x"))", "pass", "name"},
        {R"(z.writestr("a\\b.bank/Preset.0.VoxariPreset", "x"))", "pass", "name"},
        {"z.writestr(\"" + home.string() + "/Out.VoxariPreset\", \"x\")", "pass", "name"},
        {R"(i = zipfile.ZipInfo("GlobalPresets/L"); i.external_attr = 0o120777 << 16; z.writestr(i, "/"))",
         "pass", "link"},
        {"pass", "b = b[:-10]", "damaged"},
        {R"(z.writestr("skipped.txt", "right"))", R"(b = b.replace(b"right", b"wrong"))",
         "damaged"},
        {"pass", R"(b = b"<html>Welcome to our hotel</html>")", "damaged"},
        {"for i in range(20000): z.writestr(str(i), \"\")", "pass", "too much"},
        {"z.compression, z.compresslevel = zipfile.ZIP_DEFLATED, 1\n"
         "with z.open(\"zeros\", \"w\") as e:\n for i in range(513): e.write(bytes(1 << 20))",
         "pass", "too much"},
    };
    for (const auto& [script, after, reason] : cases) {
        SCOPED_TRACE(script + " " + after);
        // A good pack and a good preset come first, so there may be something to take back when
        // the bad part is found.
        writeWithPython(
            "z.writestr(\"GlobalPresets/A/icon.png\", \"new\")\n"
            "z.writestr(\"A.bank/Preset.0.VoxariPreset\", \"new\")\n" +
                script,
            after);
        const auto done = unpacked.unpack(archive, always);
        ASSERT_FALSE(done);
        EXPECT_NE(done.error().find(reason), std::string::npos) << done.error();
        // With the archive gone, home must hold exactly the files it started with. One more would
        // be a remnant of the unpacking.
        fs::remove(archive);
        EXPECT_EQ(contentOf(documents), mine);
        EXPECT_EQ(contentOf(home).size(), mine.size());
    }
}

TEST_F(BackupArchive, leavesNothingWhenItIsCancelledOrTheDiskIsFull) {
    // Cancels by returning false, from the moment half of the work is reported.
    const auto halfWay = [](float fraction) { return fraction < 0.5f; };
    EXPECT_FALSE(writeBackup(documents, archive, halfWay));
    EXPECT_EQ(contentOf(home).size(), mine.size());
    fillFolder(documents, {{"GlobalPresets/A/large", std::string(1 << 17, ' ')}});
    ASSERT_TRUE(writeBackup(documents, archive, always));
    EXPECT_FALSE(unpacked.unpack(archive, halfWay));
    EXPECT_FALSE(unpacked.exists());

    const SmallDisk disk;
    // The checks above have already run by then; a skip leaves out those of the full disk alone.
    if (!disk) GTEST_SKIP() << "mounting isn't allowed";
    const auto done = UnpackedBackup(disk.path).unpack(archive, always);
    ASSERT_FALSE(done);
    EXPECT_TRUE(done.error().ends_with("No space left on device")) << done.error();
    EXPECT_TRUE(fs::is_empty(disk.path));
}

}  // namespace
