#pragma once

#include <QObject>
#include <filesystem>

#include "app/ContentSwitcher.h"
#include "app/cloud/CloudWork.h"
#include "app/settings/SettingsCode.h"

class XmlDocument;
struct Cloud;

inline constexpr char kLogInForm[] = "Registration.LogIn";
inline constexpr char kSignUpForm[] = "Registration.SignUp";

/// What the player does with his account: the rows of Settings, Account, the welcome prompt, the
/// two forms and his uploads. QML knows it as CloudAccount, and AccountDialogs.qml shows what it
/// asks for over any screen, the alerts of `Cloud` too. Main thread.
class AccountController : public QObject {
    Q_OBJECT
    /// An address is set, and it is one that may be used.
    Q_PROPERTY(bool hasService READ hasService NOTIFY changed)
    /// Reading one of these two asks the keyring, the first time.
    Q_PROPERTY(bool isLoggedIn READ isLoggedIn NOTIFY changed)
    Q_PROPERTY(QString fullName READ fullName NOTIFY changed)
    Q_PROPERTY(bool isWelcoming READ isWelcoming NOTIFY promptChanged)
    /// The description file of the form that is open, or empty.
    Q_PROPERTY(QString form READ form NOTIFY promptChanged)
    Q_PROPERTY(CloudWork* work READ work CONSTANT)

public:
    AccountController(Cloud& cloud, ContentSwitcher& content, SettingsCode& settings);

    bool hasService() const;
    bool isLoggedIn() const;
    QString fullName() const;
    bool isWelcoming() const { return m_welcoming; }
    QString form() const { return m_form; }
    CloudWork* work() { return &m_work; }

    /// Runs `action` if the player is logged in; else welcomes him, and runs it once he is.
    void loggedInCredentialOrPromptUser(QObject* target, std::function<void()> action);
    /// Offers to log in or sign up.
    Q_INVOKABLE void showWelcomeView();
    Q_INVOKABLE void dismissWelcomeView();

    // These open a form.
    Q_INVOKABLE void logIn() { showForm(kLogInForm); }
    Q_INVOKABLE void signUp() { showForm(kSignUpForm); }
    /// Sends what stands in the form. It stays open if that fails, and keeps its passwords unless
    /// they were wrong.
    Q_INVOKABLE void submitForm();
    Q_INVOKABLE void closeForm();

    /// The player doesn't log in now: what waited for that is dropped.
    Q_INVOKABLE void stayGuest();

    Q_INVOKABLE void logOut();
    /// Takes up the last offer.
    Q_INVOKABLE void usePlainAddress();
    /// Goes to Settings, Account. A log-in there leads back.
    Q_INVOKABLE void showSettings();

    void uploadPicture(const QByteArray& jpeg);
    /// As it is now, also if the player must log in first.
    void share(const std::filesystem::path& presetFile);

signals:
    void changed();
    void promptChanged();
    /// By a form or any other way, but not by the keyring.
    void loggedIn();
    void alert(const QString& title, const QString& text);
    void plainOffered(const QString& text);
    void settingsWanted();
    void logOutWanted();
    /// The service has logged the player out. What he was sending may wait for his next log-in.
    void logInWanted(bool isSending);
    void pictureWanted();

private:
    void addRows(SettingsCode& settings);
    void followStartSettings();
    bool checkService();
    void offerLogIn(const QString& username);
    void showForm(const QString& file);
    void finishLogIn();
    void leaveSettings();
    void share(const std::shared_ptr<const XmlDocument>& preset);

    Cloud& m_cloud;
    ContentSwitcher& m_content;
    CloudWork m_work;
    bool m_welcoming = false;
    QString m_form;
    int m_screenBeforeSettings = -1;
    std::vector<Registration> m_observers;
};
