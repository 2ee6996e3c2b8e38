/*
 * Takes a player's account through the window: signing up, logging in and out, a refused password,
 * a silent and a dead service, the picture, and the form that saves and shares. Replies come
 * through the event loop, so the tests wait for a text to come or go before the next step. Results
 * are also checked behind the window: in the settings, in the slots, or by asking the service
 * through the API into the fixture's answer.
 */
#include <QImage>

#include "app/settings/maskedSettings.h"
#include "screens/cloud/AccountScene.h"
#include "screens/cloud/account/UserPicture.h"

namespace {

const QString kNoReply =
    "Preset Sharing encountered network issue. Please check your network connection.";

class AccountTest : public testing::Test, protected AccountScene {
protected:
    void signUp(const QString& name = "Ada") {
        app.cloud->account.signUp({name, name.toLower() + "@example.org", "secret", "secret"},
                                  answer);
        ASSERT_EQ(answer.status(), 200);
    }
    void load(const std::string& effect) {
        // The second effect has no active attribute, so a shared preset lists Plexi alone under
        // active_effects.
        const auto preset = XmlDocument::parse(
            R"(<VoxariPreset><Fxs><Fx active="true" descriptor="Plexi"/><Fx descriptor=")" +
            effect + R"("/></Fxs></VoxariPreset>)");
        ASSERT_TRUE(app.chain->loadPresetFromDocument(*preset));
    }
    void openSaveForm() {
        app.presets->showPage(0);
        ASSERT_TRUE(comes("1A"));
        scene->view().grabWindow();
        // The finger stays down until the form is there, as in a long press. The point is fixed
        // for a window of 1280 x 800 with the page of 1A.
        scene->press({400, 745});
        ASSERT_TRUE(comes("Rename only"));
        scene->release({400, 745});
    }

    Answer answer;
};

TEST_F(AccountTest, signsUpLogsOutAndInAgainFromTheSettings) {
    setHost("");
    start({800, 480});
    app.account->showSettings();
    tap("Log In");
    tap("OK");  // no address yet
    setHost(service.url);

    tap("Sign Up");
    ASSERT_TRUE(comes("Password again"));
    // Return ends a row: address, name, password, and a repeat that is left empty. The space after
    // the address mustn't spoil the sign-up further down.
    type("ada@example.org \nAda\nsecret\n\n");
    tap("OK");  // one is missing, and the other stays
    EXPECT_EQ(maskedSettings()["Registration.Password"], "secret");
    QTest::keyClick(&scene->view(), Qt::Key_Backtab);
    type("secreT\n");
    tap("OK");
    EXPECT_EQ(maskedSettings()["Registration.Password"], "");
    tap("Back");
    tap("Sign Up");
    ASSERT_TRUE(comes("Password again"));
    type("secret\nsecret\n");  // the first two rows are filled in
    ASSERT_TRUE(comes("Logged in as: Ada"));
    EXPECT_EQ(app.content.current().id, kChainScreen);
    ASSERT_TRUE(goes("Logged in as: Ada"));

    app.account->showSettings();
    EXPECT_TRUE(comes("No keyring keeps your password: the log-in lasts until the program ends"));
    EXPECT_FALSE(itemWith("Sign Up"));
    tap("Log Out");
    tap("Yes");
    EXPECT_FALSE(app.account->isLoggedIn());
    EXPECT_EQ(AppPreference::stringValueOf("Registration.SignUp.FullName", ""), "");

    app.account->logIn();
    ASSERT_TRUE(comes("Password"));
    // The address is remembered from the sign-up, so the keys go to the password and Return sends
    // them.
    type("wrong\n");
    ASSERT_TRUE(comes("Log In failed! Please check username and password"));
    tap("OK");
    maskedSettings()["Registration.Password"] = "secret";
    AppPreference::setStringValue("", "Registration.EMail");
    tap("Done");
    tap("OK");  // only the address is missing
    AppPreference::setStringValue("ada@example.org", "Registration.EMail");
    tap("Done");
    EXPECT_TRUE(comes("Logged in as: Ada"));
    EXPECT_FALSE(itemWith("Password"));
}

TEST_F(AccountTest, isAGuestAndAskedToLogInAgainWhenTheServiceRefusesThePassword) {
    start();
    signUp();
    // The user name is the address with "_" for "@". The password differs from the one that
    // signUp() set, so the service refuses it once Cloud asks for something.
    app.cloud->account.setLoggedInCredential({"ada_example.org", "old", "Ada"});
    tap("Cloud");
    ASSERT_TRUE(comes("You have been logged out"));
    tap("Log In");
    ASSERT_TRUE(comes("Password"));
    type("secret\n");
    EXPECT_TRUE(comes("Logged in as: Ada"));
}

TEST_F(AccountTest, aPresetThatARefusedLogInHeldUpIsSharedAfterTheNext) {
    start();
    signUp();
    load("Overdrive");
    ASSERT_TRUE(app.presets->save(app.presets->at(0), "Mine", {"Warm", "Blues"}));
    const PresetManager& presets = PresetManager::defaultManager();
    const auto share = [&] {
        app.account->share(presets.filePathOfPresetNumber({app.presets->bank().toStdString(), 0}));
        ASSERT_TRUE(comes("You have been logged out"));
    };
    service.changePassword("new");
    share();
    // Cancel gives up the held share. The next log-in, here by another player, mustn't send it,
    // and 200 ms give a stray request time to arrive.
    tap("Cancel");
    signUp("Milo");
    giveTime(200);
    app.cloud->api.presetById("1", answer);
    EXPECT_EQ(answer.status(), 404) << "he had given it up";

    service.changePassword("newer", 2);
    share();
    // The slot changes while the share waits. The service must still get "Mine", so the preset has
    // to be taken when share() is called, not read from the file after the log-in.
    ASSERT_TRUE(app.presets->save(app.presets->at(0), "Another", {"Warm", "Blues"}));
    tap("Log In");
    ASSERT_TRUE(comes("Password"));
    type("newer\n");
    ASSERT_TRUE(comes("Completed"));
    app.cloud->api.presetById("1", answer);
    ASSERT_EQ(answer.status(), 200);
    EXPECT_EQ(answer.result["name"].toString(), "Mine");
}

TEST_F(AccountTest, aSilentServiceCanBeCancelledAndADeadOneIsReported) {
    // No reply is queued, so the request arrives and then stays open.
    ScriptedServer silent;
    setHost(silent.url());
    AppPreference::setBoolValue(true, "Cloud.ShowLoginAtStart");
    start();
    tap("Log In");
    ASSERT_TRUE(comes("Password"));
    type("ada@example.org\nsecret");
    tap("Done");  // while the field has the focus
    ASSERT_TRUE(eventually([&] { return silent.requests.size() == 1; }));
    // Basic authentication carries name:password in Base64. The request proves that Done took over
    // the text of a field that Return hadn't ended.
    EXPECT_TRUE(silent.requests[0].contains(QByteArray("ada_example.org:secret").toBase64()));
    ASSERT_TRUE(itemWith("Logging In"));
    tap("Cancel");
    EXPECT_TRUE(goes("Logging In"));

    silent.close();
    tap("Done");
    EXPECT_TRUE(comes(kNoReply));
    EXPECT_FALSE(itemWith("Logging In"));
    EXPECT_EQ(maskedSettings()["Registration.Password"], "secret") << "he would type it again";
}

TEST_F(AccountTest, logsOutAtTheStartAndThenAsks) {
    AppPreference::file().set("HarvoCloudUserCredential",
                              jsonObject({{"username", "ada"}, {"password", "secret"}}));
    AppPreference::setBoolValue(true, "Cloud.ClearCredentialAtStart");
    AppPreference::setBoolValue(true, "Cloud.ShowLoginAtStart");
    // Both settings act on this start: the stored credential goes, and the question comes although
    // the file held one.
    start();
    EXPECT_TRUE(comes("Welcome"));
    EXPECT_FALSE(app.account->isLoggedIn());

    bool ran = false;
    // Without a credential the callback waits for a log-in. Cancel must drop it, so that the
    // sign-up which follows doesn't run it.
    app.account->loggedInCredentialOrPromptUser(&answer, [&] { ran = true; });
    tap("Cancel");
    signUp();
    giveTime(20);
    EXPECT_FALSE(ran);
}

TEST_F(AccountTest, thePictureIsTheMiddleSquareOfAFile) {
    start();
    signUp();
    QImage wide(3000, 1000, QImage::Format_RGB32);
    for (int y = 0; y < wide.height(); ++y) {
        // Columns 1000 to 1999 are green, the rest blue. Cut to that square and scaled to 512,
        // column 20 comes from 1039 and column 490 from 1957, both green. Squeezed whole, column
        // 20 would come from 117, which is blue.
        for (int x = 0; x < wide.width(); ++x) wide.setPixel(x, y, x / 1000 == 1 ? 0xFF00 : 0xFF);
    }
    wide.setText("Place", "at home");
    ASSERT_TRUE(wide.save(service.filePath("wide.jpg")));
    UserPicture picture;
    picture.useFile(QUrl::fromLocalFile(VOXARI_SOURCE_DIR "/README.md"));
    tap("OK");
    picture.useFile(QUrl::fromLocalFile(service.filePath("wide.jpg")));
    ASSERT_TRUE(comes("Completed"));

    const auto address = [this] {
        return app.cloud->cache.currentUserInfo()["userprofile"]["profile_thumb_url"].toString();
    };
    ASSERT_TRUE(eventually([&] { return !address().isEmpty(); }));
    QByteArray jpeg;
    app.cloud->api.http.send("GET", QNetworkRequest(address()), {}, &answer,
                             [&](const HttpReply& reply) { jpeg = reply.body; });
    ASSERT_TRUE(eventually([&] { return !jpeg.isEmpty(); }));
    const QImage stored = QImage::fromData(jpeg, "JPEG");
    ASSERT_EQ(stored.size(), QSize(512, 512));
    for (const int x : {20, 490}) EXPECT_GT(qGreen(stored.pixel(x, 256)), 240);
    EXPECT_FALSE(jpeg.contains("at home"));
}

/// Only machines with a camera ever load it.
TEST(PhotoBooth, loads) {
    const Scene scene("Item { property bool shown: booth.visible; PhotoBooth { id: booth } }");
    EXPECT_EQ(scene.get("shown"), false);
}

TEST_F(AccountTest, theSaveFormSharesAfterItsChecks) {
    start();
    load("Overdrive");
    // No description, and a category that doesn't pass for sharing: the two checks below fail one
    // after the other.
    ASSERT_TRUE(app.presets->save(app.presets->at(0), "Old", {"", "Lead"}));
    openSaveForm();
    // Must outlast the sign-up in between, since the preset is shared under this name.
    type("New");
    tap("Sign Up");
    ASSERT_TRUE(comes("Password again"));
    type("ada@example.org\nAda\nsecret\nsecret\n");
    ASSERT_TRUE(comes("Logged in as: Ada"));
    ASSERT_TRUE(goes("Logged in as: Ada"));

    tap("Save and Share");
    ASSERT_TRUE(comes("Describe the preset to those you share it with."));
    tap("OK");
    tap("Description");
    type("Warm\n");
    ASSERT_TRUE(comes("Choose a category, so that others find the preset."));
    tap("OK");
    EXPECT_EQ(app.presets->places()->nameOf(0), "Old");
    tap("Choose…");
    tap("Blues");
    tap("Save and Share");
    ASSERT_TRUE(comes("Completed"));

    app.cloud->api.presetById("1", answer);
    ASSERT_EQ(answer.status(), 200);
    const QJsonValue shared = answer.result;
    for (const auto& [key, text] : {std::pair{"name", "New"},
                                    {"description", "Warm"},
                                    {"category", "Blues"},
                                    {"active_effects", "Plexi"}}) {
        EXPECT_EQ(shared[key].toString(), text);
    }
}

TEST_F(AccountTest, theSaveFormKeepsWhatIsNotShared) {
    start();
    signUp();
    load("OlvexAmp");
    ASSERT_TRUE(app.presets->save(app.presets->at(0), "Old", {"Words", "Jazz"}));
    openSaveForm();
    EXPECT_TRUE(itemWith("A preset with an amp of your own can't be shared."));
    EXPECT_FALSE(itemWith("Share"));
    tap("Save");

    load("OlvexDistortion");
    openSaveForm();
    tap("Share");
    EXPECT_TRUE(comes("Others won't hear the pedal that you built yourself."));
    // Funk is picked while Share is on. Once it's off again, Save leaves the category at Jazz.
    tap("Jazz");
    tap("Funk");
    tap("Share");
    tap("Save");
    tap("Replace");  // the preset there isn't the one that sounds
    EXPECT_EQ(app.presets->places()->read(app.presets->at(0)).labels.category, "Jazz");

    ScriptedServer broken;
    // The sharing fails, yet the preset is saved under its new name. The message shows the JSON
    // written anew, without the space after the colon.
    broken.reply(500, R"({"error": "full"})");
    setHost(broken.url());
    app.cloud->account.setLoggedInCredential({"ada", "secret", "Ada"});
    openSaveForm();
    type("Kept");
    tap("Share");
    tap("Save and Share");
    EXPECT_TRUE(comes(R"(Error occurred! response code: 500, content: {"error":"full"})"));
    EXPECT_EQ(app.presets->places()->nameOf(0), "Kept");
}

}  // namespace
