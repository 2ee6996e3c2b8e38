#include "app/help/BugReporter.h"

#include <gtest/gtest.h>

#include <QSignalSpy>
#include <QTest>

#include "audio/FakeAudio.h"
#include "audio/io/QKAudioIO.h"
#include "core/AppPreference.h"
#include "core/SettingsFile.h"
#include "core/files/files.h"
#include "core/files/folders.h"
#include "support/SmallDisk.h"
#include "support/StandInPrograms.h"
#include "support/python.h"

namespace {

class BugReporterTest : public testing::Test {
protected:
    void pack() {
        reporter.createAttachFile();
        ASSERT_TRUE(QTest::qWaitFor([this] { return packed.count() + failed.count() > 0; }, 20000));
    }

    const StandInPrograms programs;
    QKAudioIO audioIO{std::make_shared<FakeAudio>()};
    BugReporter reporter{audioIO};
    QSignalSpy packed{&reporter, &BugReporter::packed};
    QSignalSpy failed{&reporter, &BugReporter::failed};
};

}  // namespace

TEST_F(BugReporterTest, theMailGetsAnArchiveWithoutSecrets) {
    const char* const kKeys[] = {"HarvoCloudUserCredential", "Registration.Password",
                                 "Registration.PasswordConfirm"};
    for (const char* key : kKeys) AppPreference::setStringValue("hunter2", key);
    secretSettings().set("Some.Key", "hunter2");
    AppPreference::setFloatValue(0.5f, "Some.Setting");
    ASSERT_TRUE(writeWhole(docPath() / "application.log", "what happened"));
    programs.add("xdg-mime", "echo mail.desktop");
    programs.add("xdg-email", R"(cp "$7" . && echo "$3" > subject.new && mv subject.new subject)");
    pack();
    for (const char* key : kKeys) AppPreference::removeValueOf(key);
    ASSERT_EQ(packed.count(), 1);

    reporter.showReportMail();
    ASSERT_TRUE(QTest::qWaitFor([this] { return exists(programs.folder / "subject"); }, 20000));
    EXPECT_EQ(*readWhole(programs.folder / "subject", 99), "Voxari Bug Report\n");
    EXPECT_EQ(python("import os, plistlib, zipfile\nz = zipfile.ZipFile(\"" +
                     (programs.folder / "debugInfo.zip").string() + R"(")
p = lambda name: plistlib.loads(z.read(name + ".plist"))
print(len(z.namelist()), any(b"hunter2" in z.read(n) for n in z.namelist()), p("voxari")["Some.Setting"],
      p("Info")["CFBundleIdentifier"], p("DeviceInfo")["systemVersion"] == os.uname().release,
      z.read("application.log").decode()))"),
              "5 False 0.5 voxari True what happened\n");
}

TEST_F(BugReporterTest, withoutAMailProgramThePlayerLearnsWhereTheArchiveLies) {
    programs.add("xdg-mime", "true");
    pack();
    reporter.showReportMail();
    ASSERT_TRUE(failed.wait(20000));
    EXPECT_TRUE(failed[0][1].toString().contains(BugReporter::attachFileName().c_str()));
    EXPECT_TRUE(exists(BugReporter::attachFileName()));
}

TEST_F(BugReporterTest, aFullDiskIsAFailure) {
    const SmallDisk disk;
    if (!disk) GTEST_SKIP() << "no disk can be mounted";
    ASSERT_TRUE(writeWhole(disk.path / "filler", std::string(60000, 'x')));
    setenv("XDG_CACHE_HOME", disk.path.c_str(), 1);
    pack();
    setenv("XDG_CACHE_HOME", tempHome.path.c_str(), 1);
    EXPECT_EQ(packed.count(), 0);
    EXPECT_EQ(failed.count(), 1);
}
