#pragma once

#include <filesystem>

#include "cloud/http/ConnectionFault.h"
#include "cloud/sharing/OAuthSignIn.h"
#include "core/formats/json.h"

inline constexpr char kAudioShareHost[] = "AudioShare.Host";
/// Where the browser returns after the sign-in.
inline constexpr char kAudioShareRedirect[] = "DedevEzi://oauth2";

/// What stands behind the dialog that uploads an audio file to the service of the setting
/// "AudioShare.Host". Main thread.
class SoundCloudUploader : public QObject {
    Q_OBJECT
    Q_PROPERTY(Stage stage READ stage NOTIFY changed)
    Q_PROPERTY(QString title READ title NOTIFY changed)
    /// Why the last try led back to the form; else empty.
    Q_PROPERTY(QString failure READ failure NOTIFY changed)
    /// The next try takes the address with http:// that `failure` names.
    Q_PROPERTY(bool offersPlain READ offersPlain NOTIFY changed)
    /// Browsers warn of the service: its certificate is home-made.
    Q_PROPERTY(bool isHomeMade MEMBER m_isHomeMade NOTIFY changed)
    Q_PROPERTY(QString link READ link NOTIFY changed)
    /// Of the upload, from 0 to 1; below 0 before its first byte.
    Q_PROPERTY(qreal fraction READ fraction NOTIFY progressed)

public:
    enum Stage { Closed, Form, InBrowser, Uploading, Uploaded };
    Q_ENUM(Stage)

    SoundCloudUploader(HttpClient& http, Keyring& keyring);

    static Result<QUrl> address();
    Stage stage() const { return m_stage; }
    QString title() const { return m_title; }
    QString failure() const { return m_fault.text; }
    bool offersPlain() const { return !m_fault.plainAddress.isEmpty(); }
    QString link() const { return m_link; }
    qreal fraction() const { return m_fraction; }

    /// Opens the dialog. The file is an M4A file, and must stay until the dialog has closed.
    void uploadTrackWithPath(const std::filesystem::path& file, const QString& title);
    /// Signs in first, if no token is kept.
    Q_INVOKABLE void upload(const QString& title, bool isPublic);
    /// Work that is under way ends, and the form is back. Otherwise the dialog closes.
    Q_INVOKABLE void cancel();
    /// The next upload signs in anew.
    void logout();

    OAuthSignIn signIn;
    /// Asked before the browser opens: whether kAudioShareRedirect leads it back to this program.
    std::function<void(QObject* context, std::function<void(bool)> answer)> askCanReturn;
    /// Gets what may be written down of an uploaded track: no link that is private.
    std::function<void(const Json::Value& track)> uploaded = [](const Json::Value&) {};

signals:
    /// The player must see this page.
    void browserNeeded(const QUrl& page);
    void changed();
    void progressed();

private:
    void enter(Stage stage, const ConnectionFault& fault = {});
    void fail(const std::string& reason);
    void leadToBrowser(const QUrl& page);
    void checkService(const QUrl& page);
    void send(const QUrl& service, const QString& token);
    void takeReply(const HttpReply& reply);

    HttpClient& m_http;
    Stage m_stage = Closed;
    std::filesystem::path m_file;
    QString m_title;
    bool m_isPublic = false;
    ConnectionFault m_fault;
    bool m_isHomeMade = false;
    QString m_link;
    qreal m_fraction = -1;
    std::unique_ptr<QObject> m_request;  // its context
};
