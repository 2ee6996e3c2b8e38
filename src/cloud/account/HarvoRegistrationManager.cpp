/*
 * Holds the credential for the service that is set and hands it to the API, which asks for it on
 * each request. The first request makes it look in the settings and then in the keyring; each
 * log-in, log-out or change of host goes through adopt(), which raises m_generation and empties
 * the cached records. Answers from the keyring and user info carry the generation they were asked
 * under, so that a late one can't alter a newer account. Replies to log-in and sign-up compare the
 * host instead, then pass through the chain of error handlers.
 */
#include "cloud/account/HarvoRegistrationManager.h"

#include <QJsonDocument>
#include <QTimer>

#include "core/AppPreference.h"
#include "core/SettingsFile.h"

namespace {

constexpr char kCredentialKey[] = "HarvoCloudUserCredential";

std::optional<CloudCredential> credentialIn(const QString& json) {
    const auto stored = QJsonDocument::fromJson(json.toUtf8());
    // Text that isn't a JSON object yields empty lookups, so it ends here like a missing username.
    if (stored["username"].toString().isEmpty()) return {};
    return CloudCredential{stored["username"].toString(), stored["password"].toString(),
                           stored["fullname"].toString()};
}

QString jsonOf(const CloudCredential& credential) {
    const QJsonObject stored{{"username", credential.username},
                             {"password", credential.password},
                             {"fullname", credential.fullname}};
    return QJsonDocument(stored).toJson(QJsonDocument::Compact);
}

const char* faultOf(const SignUpForm& form) {
    if (form.email.isEmpty()) return "Please enter E-Mail address!";
    if (form.fullName.isEmpty()) return "Please enter full name!";
    if (form.password.isEmpty()) return "Please enter password!";
    if (form.confirmation.isEmpty()) return "Please enter password confirmation!";
    if (!form.email.contains('@')) return "Please enter valid email address!";
    if (form.password == form.confirmation) return nullptr;
    return "Password confirmation is not the same as password! Please enter the password again.";
}

/// Where the service has answered, nothing is wrong with the network.
QString reasonOf(int status) {
    if (status == 0) {
        return "Preset Sharing encountered network issue. Please check your network connection.";
    }
    if (status == 404) return "The service no longer has this.";
    if (status == 507) return "The service's disk is full. Please tell whoever runs it.";
    return QString("The service answered with the error %1. Please tell whoever runs it.")
        .arg(status);
}

}  // namespace

HarvoRegistrationManager::HarvoRegistrationManager(HarvoApiImpl& api,
                                                   HarvoCloudBufferingManager& cache,
                                                   Keyring& keyring)
    : m_api(api), m_cache(cache), m_keyring(keyring) {
    api.credential = [this] { return loggedInCredential(); };
    connect(&api, &HarvoApiImpl::refused, this, &HarvoRegistrationManager::dropRefused);
    m_hostSetting = AppPreference::addObserver([this](const std::string&) { followHost(); });
}

void HarvoRegistrationManager::followHost() {
    if (m_host == HarvoApiImpl::hostSetting()) return;
    m_host = HarvoApiImpl::hostSetting();
    // Once a credential was asked for or set under one host, the entry in the settings may belong
    // to that host. The flag stays up after such a change, and readCredential() no longer takes
    // that entry for another host.
    m_hostChanged = m_hostChanged || m_asked;
    m_asked = false;
    adopt({});
}

const std::optional<CloudCredential>& HarvoRegistrationManager::loggedInCredential() {
    followHost();  // also when nobody announced the setting
    // Without a valid address m_asked stays false, so a later call still gets to ask. Being set
    // before the read, it also keeps a listener of changed() that calls back here from starting a
    // second read.
    if (HarvoApiImpl::address() && !std::exchange(m_asked, true)) readCredential();
    return m_credential;
}

void HarvoRegistrationManager::readCredential() {
    const auto inSettings = credentialIn(
        QString::fromStdString(formatJson(AppPreference::file().value(kCredentialKey))));
    // An entry in the settings wins over the keyring and is moved there by the write in
    // setLoggedInCredential().
    if (inSettings && !m_hostChanged) return setLoggedInCredential(*inSettings);
    ++m_reads;
    m_keyring.read({m_host, kCredentialKey}, this, [this, asked = m_generation](QString json) {
        const auto stored = credentialIn(json);
        // A log-in or log-out since then has raised the generation, and the stored credential is
        // ignored. The count falls either way, or those waiting in whenKnown() would never be
        // called.
        if (stored && asked == m_generation) adopt(stored);
        if (--m_reads == 0) emit keyringAnswered();
    });
}

void HarvoRegistrationManager::whenKnown(QObject* context, const std::function<void()>& then) {
    // The order matters: loggedInCredential() may start the read that m_reads then counts.
    if (loggedInCredential() || m_reads == 0) return then();
    connect(this, &HarvoRegistrationManager::keyringAnswered, context, then,
            Qt::SingleShotConnection);
}

/// The records go, so that no list shows the likes of another account.
void HarvoRegistrationManager::adopt(const std::optional<CloudCredential>& credential) {
    ++m_generation;
    m_credential = credential;
    // Taken as kept until the keyring reports otherwise.
    m_kept = true;
    m_cache.clearUserInfo();
    m_cache.clearAllPresets();
    emit changed();
}

void HarvoRegistrationManager::setLoggedInCredential(const CloudCredential& credential) {
    followHost();
    m_asked = true;
    adopt(credential);
    m_keyring.write({m_host, kCredentialKey}, jsonOf(credential), this,
                    [this, asked = m_generation](bool kept) {
                        // The entry in the settings goes only after the keyring has taken the
                        // credential, so a failed write doesn't lose it.
                        if (kept) AppPreference::removeValueOf(kCredentialKey);
                        if (asked != m_generation) return;
                        m_kept = kept;
                        emit changed();
                    });
}

void HarvoRegistrationManager::setLoggedInCredentialWithNotification(
    const CloudCredential& credential) {
    setLoggedInCredential(credential);
    postNotification({"POST_LOGGED_IN_CREDENTIAL", "", {}});
}

void HarvoRegistrationManager::clearLoggedInCredential() {
    followHost();
    // Read before adopt(), which clears the credential and sets m_kept back to true.
    const bool wasKept = m_credential && m_kept;
    // Marks the keyring as asked, so that the next request doesn't read the credential back while
    // its removal is still under way.
    m_asked = true;
    AppPreference::removeValueOf(kCredentialKey);
    adopt({});
    emit loggedOut();
    if (m_host.isEmpty()) return;
    m_keyring.remove({m_host, kCredentialKey}, this, [this, wasKept](bool gone) {
        if (wasKept && !gone) emit alert("Cloud", "The keyring still holds your password.");
    });
}

void HarvoRegistrationManager::clearLoggedInCredentialWithNotification() {
    clearLoggedInCredential();
    postNotification({"POST_CLEAR_CREDENTIAL", "", {}});
}

void HarvoRegistrationManager::dropRefused(const CloudCredential& credential) {
    // A refusal can arrive after the player has logged in anew; only the credential in use is
    // dropped.
    if (!m_credential || m_credential->username != credential.username ||
        m_credential->password != credential.password) {
        return;
    }
    clearLoggedInCredentialWithNotification();
    emit loggedOutByService(credential.username);
}

void HarvoRegistrationManager::setCompletionAction(QObject* target, std::function<void()> action) {
    if (!target || !action) return;
    m_completionTarget = target;
    m_completion = std::move(action);
}

void HarvoRegistrationManager::performRegisterCompleteAction() {
    const auto action = std::exchange(m_completion, nullptr);
    // Put off to the event loop, so that logIn() and signUp() call their callback first. With the
    // target as context, the action is dropped if the target goes before then.
    if (action && m_completionTarget) QTimer::singleShot(0, m_completionTarget.data(), action);
}

void HarvoRegistrationManager::welcome(const CloudCredential& credential, const QJsonValue& user) {
    setLoggedInCredentialWithNotification(credential);
    m_cache.updateUserInfo(user.toObject());
    performRegisterCompleteAction();
}

// For example, "jo @example.org" becomes "jo_example.org".
QString HarvoRegistrationManager::usernameOf(const QString& email) {
    return QString(email).replace('@', '_').remove(' ');
}

void HarvoRegistrationManager::logIn(const QString& email, const QString& password,
                                     const CloudCallback& done) {
    const QString name = usernameOf(email);
    const auto answered = [=, this, host = HarvoApiImpl::hostSetting()](int status,
                                                                        const QJsonValue& user) {
        // The host was changed while the request was under way: the answer counts as none, and the
        // credential isn't stored under the new host.
        if (host != HarvoApiImpl::hostSetting()) status = 0;
        if (status == 200) {
            welcome({name, password, user["userprofile"]["full_name"].toString()}, user);
        }
        handleLogInError(status);
        done.call(status, user);
    };
    // An empty name sends no request and gets the same alert as a wrong password, before logIn()
    // returns.
    if (name.isEmpty()) return answered(401, {});
    m_api.signInWithUsername(name, password, {done.context, answered});
}

bool HarvoRegistrationManager::signUp(const SignUpForm& form, const CloudCallback& done) {
    if (const char* fault = faultOf(form)) {
        emit alert("Error", fault);
        return false;
    }
    const QString name = QString(form.email).replace('@', '_');
    const auto answered = [=, this, host = HarvoApiImpl::hostSetting()](int status,
                                                                        const QJsonValue& user) {
        if (host != HarvoApiImpl::hostSetting()) status = 0;
        if (status == 200) welcome({name, form.password, form.fullName}, user);
        handleSignUpError(status);
        done.call(status, user);
    };
    m_api.signupWithData({{"username", name},
                          {"full_name", form.fullName},
                          {"password", form.password},
                          {"email", form.email}},
                         {done.context, answered});
    return true;
}

void HarvoRegistrationManager::loadUserInfo() {
    if (!loggedInCredential()) return;
    m_api.userInfo({this, [this, asked = m_generation](int status, const QJsonValue& user) {
                        if (status != 200 || asked != m_generation) return;
                        m_cache.updateUserInfo(user.toObject());
                        postNotification({"didReloadUserInfo", "", {}});
                    }});
}

void HarvoRegistrationManager::handleSignUpError(int status) {
    // Both are told as a taken e-mail address; the rest goes on to the log-in text and from there
    // to the general ones.
    if (status != 400 && status != 409) return handleLogInError(status);
    emit alert("Cloud", "Email is already registered! Please log in directly.");
}

void HarvoRegistrationManager::handleLogInError(int status) {
    if (status != 401) return handleLoftwaveError(status);
    emit alert("Cloud", "Log In failed! Please check username and password");
}

void HarvoRegistrationManager::handleLoftwaveError(int status) {
    if (status == 200 || status == 401) return;
    // The API's fault is that of its last request, so it is looked at only for the status 0. For a
    // 507 it stays empty, and reasonOf() supplies the text.
    const ConnectionFault fault = status == 0 ? m_api.connectionFault() : ConnectionFault();
    if (!fault.plainAddress.isEmpty()) return emit plainOffered(fault.text);
    emit alert("Cloud", fault.text.isEmpty() ? reasonOf(status) : fault.text);
}
