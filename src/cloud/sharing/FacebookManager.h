#pragma once

#include "cloud/sharing/OAuthSignIn.h"
#include "core/events/Observers.h"

struct Cloud;
struct CloudCredential;

/// The social log-in: signs in with the provider that the settings "Social.*" name, and signs up to
/// the preset service with that account, whose token serves as the password. Main thread.
class FacebookManager : public QObject {
    Q_OBJECT
    /// Whether a provider and a preset service are set. Without them there is no button.
    Q_PROPERTY(bool isOffered READ isOffered NOTIFY settingsChanged)
    Q_PROPERTY(QString buttonText READ buttonText NOTIFY settingsChanged)
    Q_PROPERTY(Stage stage READ stage NOTIFY stageChanged)

public:
    enum Stage { Idle, InBrowser, Connecting };
    Q_ENUM(Stage)

    explicit FacebookManager(Cloud& cloud);

    bool isOffered() const;
    QString buttonText() const { return "Log in with " + providerName(); }
    Stage stage() const { return m_stage; }

    /// The browser opens only when no token is kept.
    Q_INVOKABLE void login();
    Q_INVOKABLE void cancel();
    bool isFacebookLoggedIn() const { return signIn.hasToken(); }
    void logout();

    OAuthSignIn signIn;

signals:
    void settingsChanged();
    void stageChanged();
    void noted(const QString& text);
    void failed(const QString& title, const QString& text);

private:
    static QString providerName();
    void enter(Stage stage);
    void fail(const QString& title, const QString& text);
    void fetchAccount(const QUrl& graph, const QString& token);
    void signUp(const QUrl& graph, const QString& token, const QJsonObject& account);
    void welcome(const CloudCredential& credential);

    Cloud& m_cloud;
    Stage m_stage = Idle;
    std::unique_ptr<QObject> m_requests;  // their context
    Registration m_settings;
};
