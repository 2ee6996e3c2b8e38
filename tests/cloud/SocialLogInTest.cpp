/*
 * Plays the social log-in through from the tap to the credential that the account keeps, with curl
 * in place of the browser. A local OAuthlib provider serves as log-in page, token address and
 * graph host, and a band service that is told of this host registers the user. tap() must come
 * before agree() and comeBack(). Two players that share a secrets map act as the program before
 * and after a restart.
 */
#include <QSignalSpy>

#include "cloud/sharing/FacebookManager.h"
#include "sharingSupport.h"

namespace {

const QString kAda =
    R"({"id": "7", "name": "Ada", "first_name": "Ada", "last_name": "Ünal", "email": "a.u@x.org"})";

struct SocialPlayer : Player {
    explicit SocialPlayer(QMap<QString, QString>* secrets = nullptr) : Player(secrets) {
        QObject::connect(&social, &FacebookManager::failed,
                         [this](const QString&, const QString& text) { alerts << text; });
    }
    /// The page that the browser is sent to; none if the log-in ended without it.
    QUrl tap() {
        // The spy keeps the pages of earlier taps too, and without this pages[0] would be an old
        // one.
        pages.clear();
        social.login();
        EXPECT_TRUE(eventually([this] { return social.stage() != FacebookManager::Connecting; }));
        return pages.isEmpty() ? QUrl() : pages[0][0].toUrl();
    }
    // Fetches the redirect address as the browser would, then waits for Idle, which follows
    // success and failure alike. The credential tells the two apart, so one left from an earlier
    // log-in counts as well.
    bool comeBack(const QString& address) {
        EXPECT_TRUE(curl({address}).contains("go back to Voxari"));
        EXPECT_TRUE(eventually([this] { return social.stage() == FacebookManager::Idle; }));
        return account.loggedInCredential().has_value();
    }
    bool logIn(const QString& asWhom) { return comeBack(agree(tap(), asWhom)); }

    FacebookManager social{*this};
    QSignalSpy pages{&social.signIn, &OAuthSignIn::browserNeeded};
};

struct Social : testing::Test {
    Social() {
        setHost(service.url);
        setText("Social.Name", "Bandbook");
        setText("Social.AuthorizeUrl", provider.url + "/oauth/authorize?tenant=1");
        setText("Social.TokenUrl", provider.url + "/oauth/token");
        setText("Social.GraphHost", provider.url);
        secretSettings().set("Social.ClientId", "social");
    }

    OAuthlibProvider provider;
    // Takes provider.url, so the provider has to be declared first.
    BandService service{{"--graph-host", provider.url}};
    QMap<QString, QString> secrets;
};

TEST_F(Social, signsUpAndReturnsWithTheKeptTokenOrANewOne) {
    SocialPlayer ada(&secrets);
    bool completed = false;
    ada.account.setCompletionAction(&ada.social, [&] { completed = true; });
    int dismissed = 0;
    const auto welcome = observeNotification("DismissWelcomeView", [&](auto&) { ++dismissed; });
    const QUrl page = ada.tap();
    EXPECT_TRUE(page.query().contains("tenant=1"));
    ASSERT_TRUE(ada.comeBack(agree(page, kAda))) << ada.alerts.join(' ').toStdString();
    const CloudCredential first = *ada.account.loggedInCredential();
    EXPECT_EQ(first.username, "a.u_x.org");
    EXPECT_EQ(first.fullname, "Ada Ünal");
    EXPECT_EQ(dismissed, 1);
    ASSERT_TRUE(eventually([&] { return completed && !ada.cache.currentUserInfo().isEmpty(); }));
    EXPECT_EQ(ada.cache.currentUserInfo().value("userprofile")["profile_thumb_url"].toString(),
              provider.url + "/7/picture?type=square");

    SocialPlayer restarted(&secrets);
    restarted.social.login();
    // The keyring's late answer must neither continue this log-in nor disturb the tap that
    // follows.
    restarted.social.cancel();  // while the keyring is asked
    EXPECT_TRUE(restarted.tap().isEmpty());
    EXPECT_EQ(restarted.alerts, QStringList());
    EXPECT_TRUE(restarted.social.isFacebookLoggedIn());

    curl({provider.url + "/revoke"});
    // The revoked token costs one alert and is given up, so the log-in after it goes through the
    // browser again.
    EXPECT_TRUE(ada.tap().isEmpty());
    EXPECT_EQ(ada.alerts.size(), 1);
    EXPECT_FALSE(ada.social.isFacebookLoggedIn());
    ASSERT_TRUE(ada.logIn(kAda));
    const auto statusWith = [&](const QString& token) {
        return curlStatus({"-u", "a.u_x.org:" + token, service.url + "/api/user/"});
    };
    // The new log-in has replaced the password at the service, so the first one no longer works.
    EXPECT_EQ(statusWith(first.password), 401);
    EXPECT_EQ(statusWith(ada.account.loggedInCredential()->password), 200);

    ada.account.clearLoggedInCredential();
    EXPECT_TRUE(secrets.isEmpty());
}

TEST_F(Social, takesOnlyTheAnswerThatItWaitsFor) {
    SocialPlayer ada;
    const QString late = agree(ada.tap(), kAda);
    ada.social.cancel();
    // Status 0 means that no HTTP reply came: nothing listens at the address after cancel().
    EXPECT_EQ(curlStatus({late}), 0);

    const QString answer = agree(ada.tap(), kAda), port = answer.section('?', 0, 0);
    // An answer with the former state, one without a state and one with a changed state all get a
    // page, but leave the log-in waiting for its own answer.
    for (const QString& query : {late.section('?', 1), QString("error=access_denied"),
                                 QString(answer).replace("state=", "state=x").section('?', 1)}) {
        EXPECT_EQ(curlStatus({port + '?' + query}), 200);
        EXPECT_EQ(ada.social.stage(), FacebookManager::InBrowser) << query.toStdString();
    }
    EXPECT_TRUE(ada.comeBack(answer));
}

TEST_F(Social, saysWhyItFailed) {
    SocialPlayer ada;
    EXPECT_FALSE(ada.logIn(""));
    EXPECT_EQ(ada.alerts, QStringList());  // he said no himself
    EXPECT_FALSE(ada.comeBack(agree(ada.tap(), kAda).replace("code=", "code=x")));
    // The temporary server is gone at the end of this statement, which leaves an address without a
    // listener.
    setText("Social.TokenUrl", ScriptedServer().url());  // nobody listens there any more
    EXPECT_FALSE(ada.logIn(kAda));
    setText("Social.TokenUrl", provider.url + "/oauth/token");
    EXPECT_FALSE(ada.logIn(R"({"id": "7", "name": "Ada"})"));
    const BandService withoutGraphHost;
    setHost(withoutGraphHost.url);
    EXPECT_FALSE(ada.logIn(kAda));
    EXPECT_EQ(ada.alerts.join('|').toStdString(),
              "The service refused the log-in.|"
              "The service doesn't answer. Please check your network connection.|"
              "Please set up your name and email in your Bandbook account before signing up.|"
              "This service doesn't take log-ins with Bandbook.");

    EXPECT_TRUE(ada.social.isOffered());
    setText("Social.TokenUrl", "http://example.org/token");
    EXPECT_FALSE(ada.social.isOffered());
}

TEST_F(Social, takesNobodysAccount) {
    SocialPlayer ada, eve, milo;
    // Without a last name, the full name falls back to name: Ada rather than A. The email a_b@c
    // gives the user name a_b_c, and so does Eve's a@b_c.
    ASSERT_TRUE(ada.logIn(R"({"id": 1, "name": "Ada", "first_name": "A", "email": "a_b@c"})"));
    EXPECT_EQ(ada.account.loggedInCredential()->fullname, "Ada");
    EXPECT_FALSE(eve.logIn(R"({"id": 2, "name": "Eve", "email": "a@b_c"})"));  // the same user name

    const auto signUp = [&](const QString& form) {
        return curlStatus({"-X", "PUT", "-d", "full_name=X&" + form, service.url + "/api/user/"});
    };
    ASSERT_EQ(signUp("username=m_c&email=m@c&password=p"), 200);
    EXPECT_FALSE(milo.logIn(R"({"id": 3, "name": "Milo", "email": "m@c"})"));
    EXPECT_EQ(milo.alerts, QStringList{"Email is already registered! Please log in directly."});

    const QString token = "&password=" + ada.account.loggedInCredential()->password;
    // Ada's password goes with another email, then with a user name that doesn't follow from her
    // email. The last form has the right names but a guessed password.
    EXPECT_EQ(signUp("from_facebook=true&username=n_c&email=n@c" + token), 401);
    EXPECT_EQ(signUp("from_facebook=true&username=n_c&email=a_b@c" + token), 401);
    EXPECT_EQ(signUp("from_facebook=true&username=a_b_c&email=a_b@c&password=guess"), 401);
}

}  // namespace
