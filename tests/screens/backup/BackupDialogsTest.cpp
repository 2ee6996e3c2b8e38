#include "app/MainController.h"
#include "app/backup/DropboxManager.h"
#include "audio/FakeAudio.h"
#include "cloud/cloudSupport.h"
#include "screens/Scene.h"
#include "screens/findItem.h"

TEST(BackupDialogs, leadFromTheLinkFormToALostLink) {
    ScriptedServer server;
    MemoryKeyring keyring;
    MainController app(std::make_shared<FakeAudio>());
    ASSERT_TRUE(app.start());
    app.backup = std::make_unique<DropboxManager>(keyring);
    DropboxManager& backup = *app.backup;
    Scene scene(
        "Item { anchors.fill: parent; BackupDialogs {}"
        " Component.onCompleted: Dialogs.host = this }",
        {800, 480});
    const auto shown = [&](const QString& text) {
        return find(*scene.view().contentItem(), "text", text);
    };
    const auto appears = [&](const QString& text) {
        return eventually([&] { return shown(text) != nullptr; });
    };
    const auto tap = [&](const QString& text) {
        ASSERT_TRUE(appears(text)) << qPrintable(text);
        giveTime(100);  // the buttons find their places
        scene.tap(shown(text)->mapToScene(shown(text)->boundingRect().center()).toPoint());
    };
    const auto enter = [&](const QString& text) {
        for (const QChar letter : text) QTest::keyClick(&scene.view(), letter.toLatin1());
        QTest::keyClick(&scene.view(), Qt::Key_Return);
    };

    for (const int status : {401, 207, 201}) server.reply(status, "");
    backup.askToLink();
    ASSERT_TRUE(appears("Link a drive"));
    for (const QString& text : {server.url(), QString("ada"), QString("p")}) enter(text);
    ASSERT_TRUE(appears("The user name or the password is wrong."));
    enter("w");
    ASSERT_TRUE(appears("Linked"));
    EXPECT_TRUE(server.requests.last().contains("Basic YWRhOnB3\r\n"));
    ASSERT_TRUE(eventually([&] { return !shown("Linked"); }));

    server.reply(207, "");  // and then silence
    backup.restoreFromDropbox();
    tap("Restore");
    ASSERT_TRUE(appears("Restoring"));
    ASSERT_TRUE(eventually([&] { return server.requests.last().startsWith("GET"); }));
    tap("Cancel");
    EXPECT_TRUE(eventually([&] { return !backup.isBusy() && !shown("Restoring"); }));

    server.reply(401, "");
    backup.backupPresetFileToDropbox();
    tap("Relink");
    EXPECT_TRUE(appears(server.url()));
    QTest::keyClick(&scene.view(), Qt::Key_Escape);
    EXPECT_TRUE(eventually([&] { return !backup.isBusy(); }));
    EXPECT_FALSE(backup.driveLink().isLinked());
}
