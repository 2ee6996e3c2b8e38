/*
 * Turns a log-in with an outside provider into an account of the preset service. login() gets a
 * token through signIn, fetchAccount() asks the provider for the name and email that go with it,
 * and signUp() registers them; each step starts from the answer to the one before. Their requests
 * have m_requests as context, so cancel(), which deletes it, ends the chain wherever it stands.
 * Failures of the token and of the provider's answer pass through fail(), which cancels before it
 * reports.
 */
#include "cloud/sharing/FacebookManager.h"

#include <QJsonDocument>

#include "cloud/Cloud.h"
#include "cloud/sharing/requests.h"
#include "core/AppPreference.h"

namespace {

constexpr char kLogInFailed[] = "Log In Failed";

Result<QUrl> graphHost() { return serviceAddress(textSetting("Social.GraphHost")); }

/// Under the rules for a service's address, but with its path and query as they stand.
std::optional<QUrl> endpoint(const char* key) {
    const QString typed = textSetting(key);
    if (!serviceAddress(typed.section('?', 0, 0))) return {};
    return QUrl(typed.contains("://") ? typed : "https://" + typed);
}

// Made afresh from the setting at each call: after a change of host, requestToken() sees another
// address and doesn't hand out the token it holds for the old one.
Keyring::Item socialToken() { return {textSetting("Social.GraphHost"), "SocialAccessToken"}; }

std::optional<OAuthProvider> provider() {
    const auto authorize = endpoint("Social.AuthorizeUrl"), token = endpoint("Social.TokenUrl");
    // The graph host isn't part of the result, but login() dereferences it on the strength of
    // isOffered(), which asks here.
    if (!authorize || !token || !graphHost()) return {};
    return OAuthProvider{.authorizeUrl = *authorize,
                         .tokenUrl = *token,
                         .clientId = secretSetting("Social.ClientId"),
                         .scope = "public_profile email",
                         .item = socialToken()};
}

// Both parts must be there to be joined: with a first name but no last name, the account's "name"
// is used instead.
QString nameIn(const QJsonObject& account) {
    const QString first = account["first_name"].toString(), last = account["last_name"].toString();
    return first.isEmpty() || last.isEmpty() ? account["name"].toString() : first + ' ' + last;
}

}  // namespace

FacebookManager::FacebookManager(Cloud& cloud)
    : signIn(cloud.api.http, *cloud.keyring), m_cloud(cloud) {
    connect(&signIn, &OAuthSignIn::browserNeeded, this, [this] { enter(InBrowser); });
    // The player is done in the browser, but the token has still to be fetched.
    connect(&signIn, &OAuthSignIn::browserReturned, this, [this] { enter(Connecting); });
    // The token is the account's password: it must not outlast a log-out.
    connect(&cloud.account, &HarvoRegistrationManager::loggedOut, this, &FacebookManager::logout);
    // The properties are worked out from the settings at each read, so the buttons learn of a
    // change only through this signal.
    m_settings = AppPreference::addObserver([this](const std::string& key) {
        if (key == kCloudServiceHost || key.starts_with("Social.")) emit settingsChanged();
    });
}

bool FacebookManager::isOffered() const { return provider() && HarvoApiImpl::address(); }

QString FacebookManager::providerName() {
    // A name that is set wins; otherwise the host of the graph address stands in, and without
    // either the result is empty.
    const QString name = textSetting("Social.Name");
    const auto graph = graphHost();
    return name.isEmpty() && graph ? graph->host() : name;
}

void FacebookManager::login() {
    // A second tap during a log-in does nothing. isOffered() also makes sure that provider() and
    // graphHost() hold values, which are dereferenced below.
    if (m_stage != Idle || !isOffered()) return;
    m_requests = std::make_unique<QObject>();
    enter(Connecting);
    // The host is captured now, so a setting that changes during the log-in can't send this token
    // to another host.
    signIn.requestToken(*provider(), [this, graph = *graphHost()](const Result<QString>& token) {
        // An empty token means that the player said no, which ends the attempt without a message.
        if (token) return token->isEmpty() ? cancel() : fetchAccount(graph, *token);
        m_cloud.cache.clearUserInfo();
        m_cloud.cache.clearAllPresets();
        fail(kLogInFailed, QString::fromStdString(token.error()));
    });
}

void FacebookManager::cancel() {
    signIn.cancel();
    m_requests.reset();
    enter(Idle);
}

// Leaves the stage alone. It also runs when the provider turns the token down, so that the next
// login() goes to the browser instead of trying the same token again.
void FacebookManager::logout() {
    if (graphHost()) signIn.dropToken(socialToken());
}

void FacebookManager::enter(Stage stage) {
    // The new stage is stored before the signal, and entering the same stage again, such as
    // cancel() while Idle, emits nothing.
    if (std::exchange(m_stage, stage) != stage) emit stageChanged();
}

void FacebookManager::fail(const QString& title, const QString& text) {
    // First, so that whoever handles failed() finds the stage Idle and can start another login().
    cancel();
    emit failed(title, text);
}

void FacebookManager::fetchAccount(const QUrl& graph, const QString& token) {
    const QUrl me = below(graph, "/me?fields=id,name,first_name,last_name,email");
    const auto answered = [=, this](const HttpReply& reply) {
        const QJsonDocument account = QJsonDocument::fromJson(reply.body);
        // These answers are taken as a refusal of the token itself, so it is dropped. With other
        // failures, such as status 500, it is kept for the next try.
        if (reply.status == 400 || reply.status == 401 || reply.status == 403) {
            logout();
            fail(kLogInFailed,
                 providerName() + " no longer accepts your log-in. Please try again.");
        } else if (reply.status != 200 || !account.isObject()) {
            fail(kLogInFailed, QString::fromStdString(noReply(reply).reason));
        } else if (account["name"].toString().isEmpty() || account["email"].toString().isEmpty()) {
            logout();  // the next log-in asks for the permission again
            fail("Sign Up Failed", "Please set up your name and email in your " + providerName() +
                                       " account before signing up.");
        } else {
            signUp(graph, token, account.object());
        }
    };
    m_cloud.api.http.send("GET", withBearer(me, token), {}, m_requests.get(), answered);
}

void FacebookManager::signUp(const QUrl& graph, const QString& token, const QJsonObject& account) {
    const QString email = account["email"].toString();
    // The username is the email with '@' replaced, so "a@b" becomes "a_b". replace() works in
    // place, hence the copy: the email itself is sent unchanged.
    const CloudCredential credential{QString(email).replace('@', '_'), token, nameIn(account)};
    const QString picture =
        below(graph, '/' + QUrl::toPercentEncoding(idOf(account)) + "/picture").toEncoded();
    const auto answered = [this, credential](int status, const QJsonValue&) {
        // The attempt is over whatever the status, so the stage is Idle again before the outcome
        // is told.
        cancel();
        if (status == 200) {
            welcome(credential);
        } else if (status == 403) {
            fail("Cloud", "This service doesn't take log-ins with " + providerName() + '.');
        } else {
            m_cloud.account.handleSignUpError(status);
        }
    };
    m_cloud.api.signupWithData({{"from_facebook", "true"},
                                {"username", credential.username},
                                {"password", token},
                                {"email", email},
                                {"full_name", credential.fullname},
                                {"profile_image_url", picture + "?type=large"},
                                {"profile_thumb_url", picture + "?type=square"}},
                               {m_requests.get(), answered});
}

void FacebookManager::welcome(const CloudCredential& credential) {
    emit noted(providerName() + " connect succeeded!");
    m_cloud.account.setLoggedInCredentialWithNotification(credential);
    m_cloud.account.performRegisterCompleteAction();
    m_cloud.account.loadUserInfo();
    postNotification({"FacebookConnectSuccess", "", {}});
    postNotification({"DismissWelcomeView", "", {}});
}
