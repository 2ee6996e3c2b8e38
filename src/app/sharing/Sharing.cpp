/*
 * Wires two services to the rest of the app by callbacks and signals. Both can ask for the
 * browser; the answer to the upload's sign-in comes back through launchUrls.signIn. The looper
 * learns whether uploading is possible from loops.upload, which is empty without a valid address
 * and is set again whenever the host setting changes. The callbacks keep references, so the
 * cloud's account, the looper and the usage service must outlive their use here.
 */
#include "app/sharing/Sharing.h"

#include "app/LaunchUrls.h"
#include "app/desktop/Pasteboard.h"
#include "app/desktop/openInBrowser.h"
#include "app/desktop/schemes.h"
#include "app/looper/SamplerFiles.h"
#include "app/services/OutsideServices.h"
#include "cloud/Cloud.h"
#include "core/AppPreference.h"

Sharing::Sharing(Cloud& cloud, SamplerFiles& loops, LaunchUrls& launchUrls, const AppParts& app)
    : m_social(cloud), m_upload(cloud.api.http, *cloud.keyring), m_images(cloud.api.http) {
    connect(&m_social.signIn, &OAuthSignIn::browserNeeded, this, &openInBrowser);
    connect(&m_upload, &SoundCloudUploader::browserNeeded, this, &openInBrowser);
    joinSocial(cloud, app.settings);
    joinUpload(loops, app.settings);
    launchUrls.signIn = [this](const QUrl& url) { return m_upload.signIn.answer(url); };
    m_upload.uploaded = [&usage = app.usage](const Json::Value& track) {
        usage.logEvent("Sampler_ShareToSoundCloud", track, "Sampler");
    };
    // The next player at this machine must not upload under the last one's name.
    connect(&cloud.account, &HarvoRegistrationManager::loggedOut, &m_upload,
            &SoundCloudUploader::logout);
}

void Sharing::joinSocial(Cloud& cloud, SettingsCode& settings) {
    SettingsRowCode& row = settings["Registration.LogInWithFacebook"];
    row.isShown = [this, &account = cloud.account] {
        return m_social.isOffered() && !account.loggedInCredential();
    };
    row.title = [this] { return m_social.buttonText().toStdString(); };
    row.tapped = [this] { m_social.login(); };
}

void Sharing::joinUpload(SamplerFiles& loops, SettingsCode& settings) {
    const auto offer = [this, &loops] {
        // Cleared first, so that a change to an unusable address takes the upload away from the
        // looper.
        loops.upload = nullptr;
        if (!SoundCloudUploader::address()) return;
        loops.upload = [this](const std::filesystem::path& file, const std::string& title) {
            m_upload.uploadTrackWithPath(file, QString::fromStdString(title));
        };
    };
    // Once now for the address already set, as the observer hears only of later changes.
    offer();
    m_hostSetting = AppPreference::addObserver([offer](const std::string& key) {
        if (key == kAudioShareHost) offer();
    });
    settings[kAudioShareHost].detail = []() -> std::string {
        const auto address = SoundCloudUploader::address();
        // An address left blank is no mistake; the error is shown only for text that can't be
        // used.
        const bool isWrong = !address && !AppPreference::stringValueOf(kAudioShareHost, "").empty();
        return isWrong ? address.error()
                       : "Where the looper uploads to; it may be the same service";
    };
    m_upload.askCanReturn = [](QObject* context, std::function<void(bool)> answer) {
        askCanOpenScheme(QUrl(kAudioShareRedirect).scheme(), context, std::move(answer));
    };
}

bool Sharing::copyLink() {
    return bool(Pasteboard::general().setItems({{"text/plain", m_upload.link().toStdString()}}));
}
