#include "app/sharing/Sharing.h"

#include "app/MainController.h"
#include "app/desktop/Pasteboard.h"
#include "app/desktop/openInBrowser.h"
#include "app/desktop/schemes.h"
#include "app/looper/SamplerController.h"
#include "cloud/Cloud.h"
#include "core/AppPreference.h"

Sharing::Sharing(MainController& main)
    : m_social(*main.cloud),
      m_upload(main.cloud->api.http, *main.cloud->keyring),
      m_images(main.cloud->api.http) {
    for (OAuthSignIn* signIn : {&m_social.signIn, &m_upload.signIn}) {
        connect(signIn, &OAuthSignIn::browserNeeded, this, &openInBrowser);
    }
    joinSocial(main);
    joinUpload(main);
}

void Sharing::joinSocial(MainController& main) {
    SettingsRowCode& row = main.settings["Registration.LogInWithFacebook"];
    row.isShown = [this, &account = main.cloud->account] {
        return m_social.isOffered() && !account.loggedInCredential();
    };
    row.title = [this] { return m_social.buttonText().toStdString(); };
    row.tapped = [this] { m_social.login(); };
}

void Sharing::joinUpload(MainController& main) {
    const auto offer = [this, &files = *main.looper->files()] {
        files.upload = nullptr;
        if (!SoundCloudUploader::address()) return;
        files.upload = [this](const std::filesystem::path& file, const std::string& title) {
            m_upload.uploadTrackWithPath(file, QString::fromStdString(title));
        };
    };
    offer();
    m_hostSetting = AppPreference::addObserver([offer](const std::string& key) {
        if (key == kAudioShareHost) offer();
    });
    main.settings[kAudioShareHost].detail = []() -> std::string {
        const auto address = SoundCloudUploader::address();
        const bool isWrong = !address && !AppPreference::stringValueOf(kAudioShareHost, "").empty();
        return isWrong ? address.error()
                       : "Where the looper uploads to; it may be the same service";
    };
    main.launchUrls.signIn = [this](const QUrl& url) { return m_upload.signIn.answer(url); };
    m_upload.uploaded = [&usage = *main.services.usage](const Json::Value& track) {
        usage.logEvent("Sampler_ShareToSoundCloud", track, "Sampler");
    };
    connect(&m_upload.signIn, &OAuthSignIn::browserNeeded, this, &Sharing::askDesktop);
    // The next player at this machine must not upload under the last one's name.
    connect(&main.cloud->account, &HarvoRegistrationManager::loggedOut, &m_upload,
            &SoundCloudUploader::logout);
}

void Sharing::askDesktop() {
    askCanOpenScheme(QUrl(kAudioShareRedirect).scheme(), this, [this](bool canOpen) {
        m_canBrowserReturn = canOpen;
        emit desktopAnswered();
    });
}

bool Sharing::copyLink() {
    return bool(Pasteboard::general().setItems({{"text/plain", m_upload.link().toStdString()}}));
}
