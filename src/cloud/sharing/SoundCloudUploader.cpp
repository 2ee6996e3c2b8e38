/*
 * Takes an audio file through the stages of the upload dialog. upload() checks the form and asks
 * signIn for a token; if that needs the browser, leadToBrowser() and checkService() first find out
 * whether the trip can succeed. send() then posts the file, and takeReply() draws the link from
 * the answer. Stages change only in enter(), where Form and Closed also end whatever is under way.
 * m_request is the context of the step that is running, so deleting it silences late answers.
 */
#include "cloud/sharing/SoundCloudUploader.h"

#include <QFile>
#include <QJsonDocument>

#include "cloud/sharing/requests.h"
#include "core/AppPreference.h"

namespace {

// 100 << 20 is 104857600 bytes; a file of exactly that size still passes.
constexpr qint64 kMostTrackBytes = 100 << 20;
constexpr char kNoWayBack[] =
    "Your browser couldn't come back from the log-in, since Voxari isn't in the desktop's menu. "
    "Open a terminal in Voxari's folder and type\n\nsudo cmake --install build\n\nThen tap Upload "
    "again.";
constexpr char kTooLarge[] = "The file is larger than the service allows.";

Keyring::Item audioShareToken() { return {textSetting(kAudioShareHost), "AudioShareToken"}; }

// With a redirect given, OAuthSignIn opens no loopback port, and the browser's return has to be
// handed to signIn.answer().
OAuthProvider providerAt(const QUrl& service) {
    return {.authorizeUrl = below(service, "/oauth/authorize"),
            .tokenUrl = below(service, "/oauth/token"),
            .clientId = secretSetting("AudioShare.ClientId"),
            .clientSecret = secretSetting("AudioShare.ClientSecret"),
            .redirect = kAudioShareRedirect,
            .item = audioShareToken()};
}

std::string refusalOf(const HttpReply& reply) {
    if (reply.status == 0) return noReply(reply).reason;
    if (reply.status == 401) return "Your log-in has ended. Tap Upload to log in again.";
    if (reply.status == 413) return kTooLarge;
    // takeReply() comes here with a success status only if the reply held no link with http or
    // https.
    if (reply.status / 100 == 2) return "The service answered without a link.";
    return "The service refused the file (status " + std::to_string(reply.status) + ").";
}

// For a private track only the username is told, since a link would open the track to whoever
// reads the record.
Json::Value withoutSecrets(const QJsonDocument& track, bool isPublic) {
    Json::Value told;
    told["username"] = track["user"]["username"].toString().toStdString();
    if (!isPublic) return told;
    for (const char* key : {"permalink_url", "uri"})
        told[key] = track[key].toString().toStdString();
    return told;
}

}  // namespace

SoundCloudUploader::SoundCloudUploader(HttpClient& http, Keyring& keyring)
    : signIn(http, keyring), m_http(http) {
    connect(&signIn, &OAuthSignIn::browserNeeded, this, &SoundCloudUploader::leadToBrowser);
    connect(&signIn, &OAuthSignIn::browserReturned, this, [this] { enter(Uploading); });
}

Result<QUrl> SoundCloudUploader::address() { return serviceAddress(textSetting(kAudioShareHost)); }

void SoundCloudUploader::uploadTrackWithPath(const std::filesystem::path& file,
                                             const QString& title) {
    m_file = file;
    m_title = title;
    enter(Form);
}

void SoundCloudUploader::upload(const QString& title, bool isPublic) {
    if (m_stage != Form) return;
    // Must come before address() is read below, so that this very try uses the plain address, and
    // before enter() replaces the fault that holds it.
    if (offersPlain()) {
        AppPreference::setStringValue(m_fault.plainAddress.toStdString(), kAudioShareHost);
        AppPreference::announce(kAudioShareHost);
    }
    m_title = title.trimmed();
    m_isPublic = isPublic;
    const auto service = address();
    if (!service) return fail(service.error());
    if (m_title.isEmpty()) return fail("Please enter a title.");
    // A missing file has size 0 here and passes; send() reports it when it can't be opened.
    if (QFile(m_file).size() > kMostTrackBytes) return fail(kTooLarge);
    m_fraction = -1;
    emit progressed();
    enter(Uploading);
    signIn.requestToken(providerAt(*service), [this, service](const Result<QString>& token) {
        if (!token) return fail(token.error());
        // An empty token means that the player said no: the form comes back without a failure.
        token->isEmpty() ? enter(Form) : send(*service, *token);
    });
}

void SoundCloudUploader::cancel() {
    // While Uploading this leads back to Form; a second call from there, or one from Uploaded,
    // closes the dialog.
    enter(m_stage == InBrowser || m_stage == Uploading ? Form : Closed);
}

void SoundCloudUploader::logout() {
    if (address()) signIn.dropToken(audioShareToken());
}

void SoundCloudUploader::fail(const std::string& reason) {
    enter(Form, {QString::fromStdString(reason), {}});
}

void SoundCloudUploader::enter(Stage stage, const ConnectionFault& fault) {
    // InBrowser and Uploading are steps within a run and must leave its sign-in alone:
    // checkService() enters InBrowser while signIn still waits for the answer.
    if (stage == Form || stage == Closed) {
        signIn.cancel();
        m_request.reset();
        m_link.clear();
    }
    m_stage = stage;
    // Without a fault given, this clears the last one, so a failure shows only until the next
    // change of stage.
    m_fault = fault;
    emit changed();
}

/// Only if the log-in can end well: a browser wouldn't say what is missing.
void SoundCloudUploader::leadToBrowser(const QUrl& page) {
    // One context for both the question and the check of the service; going back to the form
    // deletes it, and the browser then stays shut.
    m_request = std::make_unique<QObject>();
    askCanReturn(m_request.get(),
                 [=, this](bool canReturn) { canReturn ? checkService(page) : fail(kNoWayBack); });
}

void SoundCloudUploader::checkService(const QUrl& page) {
    const auto service = address();
    if (!service) return fail(service.error());
    // An empty text means that explain() found nothing wrong with the connection. Otherwise the
    // fault goes to the form whole, with the plain address that it may offer.
    const auto goOn = [=, this](const ConnectionFault& fault) {
        if (!fault.text.isEmpty()) return enter(Form, fault);
        enter(InBrowser);
        emit browserNeeded(page);
    };
    m_http.send("GET", QNetworkRequest(*service), {}, m_request.get(),
                [=, this](const HttpReply& reply) {
                    // Stored before goOn() runs, so that the change to InBrowser already shows it.
                    m_isHomeMade = reply.isHomeMade;
                    explain(reply, *service, m_http, m_request.get(), goOn);
                });
}

void SoundCloudUploader::send(const QUrl& service, const QString& token) {
    auto file = std::make_unique<QFile>(m_file);
    if (!file->open(QIODevice::ReadOnly)) return fail("The file can't be read.");
    HttpTransfer transfer = formUpload(
        withBearer(below(service, "/tracks"), token),
        {{"track[title]", m_title}, {"track[sharing]", m_isPublic ? "public" : "private"}},
        {"track[asset_data]", "track.m4a", "audio/mp4", std::move(file)});
    transfer.progress = [this](double fraction) {
        m_fraction = fraction;
        emit progressed();
    };
    // Replaces the context of the browser's checks, which are over by now.
    m_request = std::make_unique<QObject>();
    m_http.send(std::move(transfer), m_request.get(),
                [this](const HttpReply& reply) { takeReply(reply); });
}

void SoundCloudUploader::takeReply(const HttpReply& reply) {
    const QJsonDocument track = QJsonDocument::fromJson(reply.body);
    // A private track is reached by its secret link; if the reply has none, the ordinary link is
    // taken.
    const QString secret = m_isPublic ? QString() : track["secret_uri"].toString();
    const QUrl link(secret.isEmpty() ? track["permalink_url"].toString() : secret);
    // Drops the refused token, so that the next upload signs in anew, as the message of
    // refusalOf() tells the player.
    if (reply.status == 401) logout();
    if (reply.status / 100 != 2 || (link.scheme() != "https" && link.scheme() != "http")) {
        return fail(refusalOf(reply));
    }
    // Set before enter(Uploaded), which keeps the link and announces it together with the stage.
    m_link = link.toEncoded();
    m_isHomeMade = reply.isHomeMade;
    uploaded(withoutSecrets(track, m_isPublic));
    enter(Uploaded);
}
