/*
 * Tests the client's side of the cloud service against a ScriptedServer in the same process: which
 * requests it sends, and what it makes of replies that fail, come late or aren't whole. A test
 * queues replies, calls the API, the account or a preset action, and then waits with Answer or
 * eventually(). Status 0 stands for no usable reply. The host set with setHost() is shared state,
 * so the fixture sets it anew for every test.
 */
#include "cloud/presets/SharedPresetPages.h"

#include <QTimeZone>

#include "cloud/presets/presetActions.h"
#include "cloudSupport.h"
#include "core/SettingsFile.h"

namespace {

// The constructor's body runs after the members are made, so the server has its address by then.
// `api` refers into `player` and has to come after it.
struct Client : testing::Test {
    Client() { setHost(server.url()); }
    ScriptedServer server;
    Player player;
    HarvoApiImpl& api = player.api;
    Answer a;
};

TEST(ServiceAddress, allowsPlainHttpOnThisMachineOnly) {
    EXPECT_EQ(*serviceAddress(" band.example:8443/ "), QUrl("https://band.example:8443"));
    // This machine's own name counts as local too, just as the loopback addresses do.
    const QString byName = "http://" + QSysInfo::machineHostName().toLower() + ":81";
    for (const QString& own : {QString("http://127.0.0.1:81"), QString("http://localhost.:81"),
                               QString("http://[::1]"), byName}) {
        EXPECT_EQ(*serviceAddress(own), QUrl(own));
    }
    for (const char* refused :
         {"", "http://band.example", "http://127.0.0.1.example", "http://localhost.example", "a b",
          "http://192.0.2.1", "http://127.0.0.1@example.org", "file:///etc", "ftp://x"}) {
        EXPECT_FALSE(serviceAddress(refused)) << refused;
    }
}

// Each row has a call, the start of its request line and its whole body. Slashes and question
// marks in arguments must be escaped, or they would change the path. A search for ".." gets a
// space added, as a bare ".." would be taken for the parent folder. The 49 bytes of the image make
// 64 letters of Base64, a line break and "AA==" for the last byte.
TEST_F(Client, speaksEveryOperation) {
    player.account.setLoggedInCredential({"ada", "pw", ""});
    const QByteArray page = "?page=2&page_size=25";
    // clang-format off
    const std::tuple<std::function<void()>, QByteArray, QByteArray> operations[] = {
        {[&] { api.signupWithData({{"email", "a@ü"}}, a); }, "PUT /api/user/", "email=a%40%C3%BC"},
        {[&] { api.signInWithUsername("ada", "pw", a); }, "GET /api/user/", ""},
        {[&] { api.userInfo(a); }, "GET /api/user/", ""},
        {[&] { api.userInfoById("7", a); }, "GET /api/user/7/", ""},
        {[&] { api.presetById("../x?", a); }, "GET /api/preset/..%2Fx%3F/", ""},
        {[&] { api.featuredPresetsOfPage(2, a); }, "GET /api/featured_preset/" + page, ""},
        {[&] { api.popularPresetsOfPage(2, 10, a); }, "GET /api/popular_preset/?page=2&page_size=10", ""},
        {[&] { api.popularPresetsOfPage(2, a); }, "GET /api/popular_preset/" + page, ""},
        {[&] { api.sharedPresetsOfPage(2, a); }, "GET /api/preset/" + page, ""},
        {[&] { api.sharedPresetsOfPage(2, "R&B", a); }, "GET /api/preset_category/R%26B/" + page, ""},
        {[&] { api.search("AC/DC x", 2, a); }, "GET /api/preset_search/AC%2FDC%20x/" + page, ""},
        {[&] { api.search("..", 2, a); }, "GET /api/preset_search/..%20/" + page, ""},
        {[&] { api.featuredPresetLists(a); }, "GET /api/featured_preset_list/", ""},
        {[&] { api.featuredPresetsOfPage(2, "3", a); }, "GET /api/featured_preset/3/" + page, ""},
        {[&] { api.searchKeywords(a); }, "GET /api/search_keyword/", ""},
        {[&] { api.postNewPreset({{"name", "<a>"}}, a); }, "PUT /api/save_preset/", "name=%3Ca%3E"},
        {[&] { api.postPresetComment("a +~", "4", a); }, "PUT /api/preset_comment/", "comment_text=a+%2B~&preset_id=4"},
        {[&] { api.likePreset("4", a); }, "PUT /api/preset_like/", "preset_id=4"},
        {[&] { api.postUserImage(QByteArray(49, 0), a); }, "PUT /api/user_image/", "imagedata=" + QByteArray(64, 'A') + "%0D%0AAA%3D%3D"},
    };
    // clang-format on
    for (const auto& [call, line, body] : operations) {
        // A 404 passes through to the caller, so status() shows that this very call was answered.
        server.reply(404, "{}");
        call();
        ASSERT_EQ(a.status(), 404);
        const QByteArray sent = server.requests.last();
        SCOPED_TRACE(sent.constData());
        EXPECT_TRUE(sent.startsWith(line + " HTTP/1.1\r\n"));
        EXPECT_TRUE(sent.endsWith("\r\n\r\n" + body));
        // This is "ada:pw" in Base64.
        EXPECT_TRUE(sent.contains("authorization: Basic YWRhOnB3\r\n"));
        // The form's content type goes with a body and is left out without one.
        EXPECT_EQ(sent.contains("application/x-www-form-urlencoded"), !body.isEmpty());
    }
}

TEST_F(Client, countsWhatIsNoWholeReplyAsNone) {
    ScriptedServer other;
    // Promises 99 bytes and sends 10, so the JSON looks complete although the reply isn't. Then
    // come a page that isn't JSON, JSON without a user, a redirect to another server and a reply
    // of more than 9 MiB.
    server.replies << "HTTP/1.1 200 OK\r\nContent-Length: 99\r\n\r\n[{\"id\":1}]";
    server.reply(200, "<html>Welcome to our hotel</html>");
    server.reply(200, "[]");
    server.reply(302, "", "Location: " + other.url().toUtf8() + "/api/user/\r\n");
    server.reply(200, "[{\"id\":1}]" + QByteArray(9 << 20, ' '));
    for (int fault = 0; fault < 6; ++fault) {
        // For the last round no reply is queued. The shorter limit makes the client give up on the
        // silence soon.
        if (fault == 5) api.http.mostSilenceMs = 100;
        player.account.logIn("a@b", "pw", a);
        EXPECT_EQ(a.status(), 0) << fault;
    }
    EXPECT_FALSE(player.account.loggedInCredential());
    EXPECT_EQ(player.alerts.size(), 6);
    // The redirect must not be followed, since the request carries the password.
    EXPECT_TRUE(other.requests.isEmpty());
}

TEST_F(Client, dropsThePageOfAnEarlierSearchAndAsksAgainAfter503) {
    SharedPresetPages pages(player);
    // Nothing is queued yet, so this search is still waiting when the next one starts.
    pages.show(SharedPresetPages::Type::Search, "old");
    ASSERT_TRUE(eventually([&] { return server.requests.size() == 1; }));
    server.reply(503, "");
    // The entry without an id has to be dropped, and ids must come out as strings whether they
    // were sent as numbers or not.
    server.reply(200, R"([{"id": 1}, {"name": "no id"}, {"id": "2"}])");
    pages.show(SharedPresetPages::Type::Search, "new");
    ASSERT_TRUE(eventually([&] { return !pages.isLoading(); }));
    EXPECT_TRUE(server.requests.last().contains("/new/?page=1&"));
    EXPECT_FALSE(server.requests.last().contains("authorization"));

    // A failed reload keeps the presets that are already shown.
    server.reply(200, "<html>");
    pages.loadDataFromPage0();
    ASSERT_TRUE(eventually([&] { return !pages.isLoading(); }));
    EXPECT_EQ(pages.presetArray(), QStringList({"1", "2"}));
}

TEST_F(Client, takesAFailedLikeBack) {
    player.account.setLoggedInCredential({"ada", "pw", ""});
    player.cache.updatePreset({{"id", 4}, {"num_likes", 1}});
    // Held throughout the test, so the changes have to reach this same record and not a new one in
    // the cache.
    const auto record = player.cache.presetOfId("4");
    server.reply(500, "");
    likePreset(player, "4");
    // The like shows before the service has answered, and goes back to 1 when the 500 arrives.
    EXPECT_EQ(record->feedback(), "2 likes  0 comments");
    ASSERT_TRUE(eventually([&] { return !record->user_liked(); }));
    EXPECT_EQ(record->feedback(), "1 like  0 comments");
    EXPECT_EQ(player.alerts.size(), 1);

    // The reply counts three likes but lists two; the record's list has to end up with three.
    server.reply(200, R"({"preset": {"num_likes": 3, "likes_list": [{}, {}]}})");
    likePreset(player, "4");
    ASSERT_TRUE(eventually([&] { return record->num_likes() == 3; }));
    EXPECT_EQ(record->likes_list().size(), 3);
}

TEST_F(Client, loadsNothingAfterThePageWasLeft) {
    int loads = 0;
    const auto listening = observeNotification("LoadPreset", [&](const auto&) { ++loads; });
    const QByteArray preset =
        R"({"id": 1, "preset_data": "<VoxariPreset><Fxs><Fx descriptor='Plexi'/></Fxs></VoxariPreset>"})";
    server.reply(200, preset);
    server.reply(200, preset);
    // The page owns the first callback and is deleted before a reply can arrive, so FAIL() must
    // not be reached.
    auto page = std::make_unique<QObject>();
    previewPreset(player, "1", {page.get(), [](bool) { FAIL(); }});
    page.reset();
    // The second preview shows that loading works at all. The wait after it gives the first one
    // time to load wrongly, which would make `loads` 2.
    previewPreset(player, "1", {&a, [](bool) {}});
    ASSERT_TRUE(eventually([&] { return loads > 0; }));
    QTest::qWait(50);
    EXPECT_EQ(loads, 1);
}

TEST_F(Client, keepsACredentialForItsOwnHostOnly) {
    QMap<QString, QString> secrets;
    // This player is gone at the end of the statement, so the next one can know the credential
    // from `secrets` alone.
    Player(&secrets).account.setLoggedInCredential({"ada", "pw", "Ada"});
    Player next(&secrets);
    ASSERT_TRUE(eventually([&] { return next.account.loggedInCredential().has_value(); }));
    setHost("other.example");
    // Here the wait is expected to run out: 50 ms without a credential appearing for the other
    // host.
    EXPECT_FALSE(
        QTest::qWaitFor([&] { return next.account.loggedInCredential().has_value(); }, 50));
    setHost(server.url());
    ASSERT_TRUE(eventually([&] { return next.account.loggedInCredential().has_value(); }));
    next.account.clearLoggedInCredential();
    EXPECT_TRUE(secrets.isEmpty());
}

TEST_F(Client, goesOnAsAGuestWhenTheServiceRefusesTheLogIn) {
    QMap<QString, QString> secrets;
    Player ada(&secrets);
    QStringList loggedOut;
    QObject::connect(&ada.account, &HarvoRegistrationManager::loggedOutByService,
                     [&](const QString& username) { loggedOut << username; });
    ada.account.setLoggedInCredential({"ada", "old", "Ada"});
    // The refused request is sent again without the log-in, which takes the second reply. The
    // caller sees just the 200, while the credential is dropped from the account and the keyring.
    server.reply(401, "{}");
    server.reply(200, "[]");
    ada.api.sharedPresetsOfPage(1, a);
    EXPECT_EQ(a.status(), 200);
    EXPECT_FALSE(server.requests.last().contains("authorization"));
    EXPECT_FALSE(ada.account.loggedInCredential());
    EXPECT_TRUE(secrets.isEmpty());
    EXPECT_EQ(loggedOut, QStringList("ada"));

    // The refusal of an old log-in comes after the player has logged in again.
    ada.account.setLoggedInCredential({"ada", "old", "Ada"});
    ada.api.likePreset("4", a);
    // The like went out with the old password, and the credential changes before the 401 is
    // queued. The refusal must not be taken as one of the new log-in.
    ada.account.setLoggedInCredential({"ada", "new", "Ada"});
    server.reply(401, "{}");
    ada.api.userInfo(a);
    EXPECT_EQ(a.status(), 401);
    EXPECT_TRUE(ada.alerts.isEmpty());
}

TEST_F(Client, movesACredentialOutOfTheSettingsOnlyIntoAKeyring) {
    const char* const key = "HarvoCloudUserCredential";
    AppPreference::file().set(key, jsonObject({{"username", "ada"}, {"password", "pw"}}));
    ASSERT_TRUE(player.account.loggedInCredential());
    // Without a keyring the credential can be used but not stored. The entry in the settings is
    // then the one copy and must not be removed.
    ASSERT_TRUE(eventually([&] { return !player.account.isKept(); }));
    EXPECT_FALSE(AppPreference::file().value(key).isNull());

    QMap<QString, QString> secrets;
    Player withKeyring(&secrets);
    EXPECT_EQ(withKeyring.account.loggedInCredential()->password, "pw");
    // The entry may go once the keyring has the credential, which takes a moment.
    EXPECT_TRUE(eventually([&] { return AppPreference::file().value(key).isNull(); }));
    EXPECT_EQ(secrets.size(), 1);
}

TEST(TimeAgo, countsInTheLargestWholeUnit) {
    const QDateTime now({2024, 3, 10}, {12, 0}, QTimeZone::utc());
    // Parts of a unit are cut off: 167 hours are 6 days and 23 hours and give 6 days. Months are
    // the largest unit, so 400 days are 13 months. A time ahead of now, from a clock that differs,
    // counts as 0.
    const std::pair<int, const char*> cases[] = {
        {0, "0 second ago"},        {59, "59 seconds ago"},        {90, "1 minute ago"},
        {167 * 3600, "6 days ago"}, {13 * 86400, "1 week ago"},    {45 * 86400, "1 month ago"},
        {-50, "0 second ago"},      {400 * 86400, "13 months ago"}};
    for (const auto& [seconds, text] : cases) {
        EXPECT_EQ(timeAgoString(now.addSecs(-seconds).toString("yyyy-MM-dd HH:mm:ss"), now), text);
    }
}

}  // namespace
