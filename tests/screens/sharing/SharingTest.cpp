#include <QClipboard>
#include <QGuiApplication>

#include "app/looper/SamplerController.h"
#include "app/sharing/Sharing.h"
#include "cloud/sharingSupport.h"
#include "core/files/files.h"
#include "screens/cloud/AccountScene.h"
#include "support/UsageLog.h"

namespace {

class SharingTest : public UsageLogTest, protected AccountScene {
protected:
    ~SharingTest() override {
        for (const char* key : {kAudioShareHost, "Social.GraphHost"}) setText(key, "");
    }
    /// Taps, and gives the page that the browser is sent to.
    template <class Source>
    QUrl pageAfter(const QString& button, Source& source) {
        QSignalSpy pages(&source, &Source::browserNeeded);
        tap(button);
        return eventually([&] { return !pages.isEmpty(); }) ? pages[0][0].toUrl() : QUrl();
    }
};

TEST_F(SharingTest, uploadsALoopAndCopiesItsLink) {
    switchOn();
    start({800, 480});
    const auto& upload = app.looper->files()->upload;
    EXPECT_FALSE(upload);
    setText(kAudioShareHost, service.url);
    ASSERT_TRUE(upload);
    curl({"-X", "PUT", "-d", "full_name=A&username=a_b&email=a@b&password=pw",
          service.url + "/api/user/"});
    ASSERT_TRUE(writeWhole(tempHome.path / "loop.m4a", "a loop"));
    upload(tempHome.path / "loop.m4a", "Riff");

    SoundCloudUploader& uploader = *app.sharing->upload();
    tap("Upload");
    ASSERT_TRUE(eventually([&] { return uploader.failure().contains("desktop's menu"); }));
    std::filesystem::create_directories(tempHome.path / "applications");
    ASSERT_TRUE(writeWhole(tempHome.path / "applications/voxari.desktop",
                           "[Desktop Entry]\nMimeType=x-scheme-handler/dedevezi;\n"));
    pageAfter("Upload", uploader);
    tap("Cancel");
    tap("Public");
    const QString form = pageAfter("Upload", uploader).toEncoded();
    EXPECT_TRUE(app.launchUrls.open(QUrl(redirectOf({"-d", "email=a@b&password=pw", form}))));
    tap("Copy link");
    EXPECT_EQ(QGuiApplication::clipboard()->text(), service.url + "/tracks/1");
    EXPECT_EQ(curl({service.url + "/tracks/1"}), "a loop");
    EXPECT_EQ(events().back(), "Sampler_ShareToSoundCloud");
    tap("Close");
    EXPECT_TRUE(goes("Uploaded"));
    EXPECT_TRUE(uploader.signIn.hasToken());
    app.account->logOut();
    EXPECT_FALSE(uploader.signIn.hasToken());
}

TEST_F(SharingTest, logsInFromTheWelcomeAndTheSettingsOnlyWithAProvider) {
    const OAuthlibProvider provider;
    const BandService band({"--graph-host", provider.url});
    const QString button = "Log in with Bandbook";
    setHost(band.url);
    setText("Social.Name", "Bandbook");
    setText("Social.AuthorizeUrl", provider.url + "/oauth/authorize");
    setText("Social.TokenUrl", provider.url + "/oauth/token");
    secretSettings().set("Social.ClientId", "social");
    start({800, 480});
    app.account->showWelcomeView();
    ASSERT_TRUE(comes("Welcome"));
    EXPECT_FALSE(itemWith(button));
    setText("Social.GraphHost", provider.url);

    FacebookManager& social = *app.sharing->social();
    curl({agree(pageAfter(button, social.signIn), R"({"id": 1, "name": "Ada", "email": "a@b"})")});
    ASSERT_TRUE(comes("Bandbook connect succeeded!"));
    EXPECT_EQ(app.account->fullName(), "Ada");
    EXPECT_TRUE(goes("Welcome") && goes("Bandbook connect succeeded!"));

    app.account->logOut();
    app.account->showSettings();
    pageAfter(button, social.signIn);
    tap("Cancel");
    EXPECT_EQ(social.stage(), FacebookManager::Idle);
}

}  // namespace
