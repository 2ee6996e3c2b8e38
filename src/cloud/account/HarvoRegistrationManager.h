#pragma once

#include <QPointer>

#include "cloud/HarvoApiImpl.h"
#include "cloud/account/Keyring.h"
#include "cloud/presets/HarvoCloudBufferingManager.h"
#include "core/events/notifications.h"

struct SignUpForm {
    QString fullName;
    QString email;
    QString password;
    QString confirmation;
};

/// The player's account on the service that is set, and the alerts about that service. Main thread.
class HarvoRegistrationManager : public QObject {
    Q_OBJECT

public:
    HarvoRegistrationManager(HarvoApiImpl& api, HarvoCloudBufferingManager& cache,
                             Keyring& keyring);

    /// The first call asks the keyring; changed() follows if it holds a credential.
    const std::optional<CloudCredential>& loggedInCredential();
    /// Calls `then` once the keyring has answered, which may be now.
    void whenKnown(QObject* context, const std::function<void()>& then);
    /// False when no keyring took the credential: the log-in lasts until the program ends.
    bool isKept() const { return m_kept; }
    /// The player's name on the service, made from the e-mail address that he typed.
    static QString usernameOf(const QString& email);
    void setLoggedInCredential(const CloudCredential& credential);
    void setLoggedInCredentialWithNotification(const CloudCredential& credential);
    void clearLoggedInCredential();
    void clearLoggedInCredentialWithNotification();
    /// The service no longer accepts this one: the player goes on as a guest, if it is still his.
    void dropRefused(const CloudCredential& credential);

    /// Runs once, after the next log-in or sign-up, if `target` still exists.
    void setCompletionAction(QObject* target, std::function<void()> action);
    void performRegisterCompleteAction();
    /// The player doesn't log in now: what waited for that must not run days later.
    void dropCompletionAction() { m_completion = nullptr; }
    bool hasCompletionAction() const { return m_completion && m_completionTarget; }

    // Failures are told by alert(). Deleting the callback's context cancels.
    void logIn(const QString& email, const QString& password, const CloudCallback& done);
    /// False if the form is refused: then nothing is sent, and nobody is called.
    bool signUp(const SignUpForm& form, const CloudCallback& done);
    void loadUserInfo();

    /// Tells the player why what he asked for failed; also that no reply came. Of a 401, he hears
    /// by loggedOutByService().
    void handleLoftwaveError(int status);
    void handleLogInError(int status);
    void handleSignUpError(int status);

signals:
    void changed();
    void keyringAnswered();
    void loggedOut();
    void loggedOutByService(const QString& username);
    void alert(const QString& title, const QString& text);
    /// In place of an alert: the service can be used at the plain address of its fault.
    void plainOffered(const QString& text);

private:
    void followHost();
    void readCredential();
    void adopt(const std::optional<CloudCredential>& credential);
    void welcome(const CloudCredential& credential, const QJsonValue& user);

    HarvoApiImpl& m_api;
    HarvoCloudBufferingManager& m_cache;
    Keyring& m_keyring;
    QString m_host = HarvoApiImpl::hostSetting();
    std::optional<CloudCredential> m_credential;
    bool m_asked = false;
    int m_reads = 0;  // under way
    bool m_kept = true;
    bool m_hostChanged = false;
    int m_generation = 0;  // an answer to an earlier credential is dropped
    QPointer<QObject> m_completionTarget;
    std::function<void()> m_completion;
    Registration m_hostSetting;
};
