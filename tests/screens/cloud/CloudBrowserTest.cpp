/*
 * Walks the browser of shared presets as a member and as a guest. A member's test runs against the
 * service of AccountScene: Ada shares through a Player of her own, and Milo uses the window. A
 * guest's test queues replies on a ScriptedServer, where they are used up in order, so
 * server.requests tells how often the window asked. Rows and buttons are found by their text, a
 * preset's page by the rich text given to the view. Saving goes to the default PresetManager,
 * whose files the fixture removes.
 */
#include <QBuffer>
#include <QJsonDocument>

#include "cloud/presets/presetActions.h"
#include "screens/cloud/AccountScene.h"
#include "screens/cloud/pictures/CloudPictures.h"
#include "support/UsageLog.h"

namespace {

QString presetNamed(const QString& name) {
    // The name stands in an attribute and is escaped for it; the category reads "R&B", which the
    // search test taps.
    return R"(<VoxariPreset category="R&amp;B" name=")" + name.toHtmlEscaped() +
           R"("><Fxs><Fx active="true" descriptor="Plexi"/></Fxs></VoxariPreset>)";
}

class CloudBrowser : public UsageLogTest, protected AccountScene {
protected:
    // The manager's files outlast a test. Places count from 0, so 2 is the one shown as 1C, and
    // removing a file that isn't there is no error.
    ~CloudBrowser() override {
        for (const std::string& file : manager.downloadedPresetFilePaths()) {
            std::filesystem::remove(manager.downloadedPresetDir() / file);
        }
        std::filesystem::remove(manager.filePathOfPresetNumber({"Bank 1", 2}));
    }

    void signUp(Cloud& player, const QString& name) {
        player.account.signUp({name, name + "@example.org", "secret", "secret"}, answer);
        ASSERT_EQ(answer.status(), 200);
    }
    void share(Cloud& player, const QString& name) {
        // Empty means still under way, false means that it failed. Waiting here also keeps the
        // presets in the order of the names.
        std::optional<bool> done;
        sharePreset(player, *checkedPreset(player, presetNamed(name)),
                    {&answer, [&](bool shared) { done = shared; }});
        ASSERT_TRUE(eventually([&] { return done.has_value(); }) && *done);
    }
    /// The player of the window is Milo, and Ada has shared these.
    void openAsMember(const QStringList& names, QSize size = {1280, 800}) {
        signUp(ada, "Ada");
        for (const QString& name : names) share(ada, name);
        start(size);
        signUp(*app.cloud, "Milo");
        tap("Cloud");
    }
    /// A guest before a server that plays the given replies.
    void openAsGuest(const QList<std::pair<int, QByteArray>>& replies) {
        for (const auto& [status, body] : replies) server.reply(status, body);
        setHost(server.url());
        start();
        tap("Cloud");
    }
    /// The rich text that is shown, as it was given to the view.
    QString page() { return pageIn(*scene->view().contentItem()); }
    bool pageGets(const QString& text) {
        return eventually([&] { return page().contains(text); });
    }
    QString sounding() { return app.presets->current.property("name").toString(); }

    PresetManager& manager = PresetManager::defaultManager();
    ScriptedServer server;
    Player ada;
    Answer answer;

private:
    // Goes down through the visible items and takes a rich text whole, as markup. An item without
    // textFormat gives 0, which is plain text, so its children are searched.
    static QString pageIn(const QQuickItem& item) {
        if (!item.isVisible()) return {};
        if (item.property("textFormat").toInt() == Qt::RichText) {
            return item.property("text").toString();
        }
        QString text;
        for (const QQuickItem* child : item.childItems()) text += pageIn(*child);
        return text;
    }
};

// What a guest's window asks for, in order: the lists, the rows of the tapped list, then the whole
// of a preset.
const QByteArray kOneList = R"([{"id": 1, "title": "Picks"}])";
const QByteArray kOneRow = R"([{"id": 7, "name": "Fog"}])";

TEST_F(CloudBrowser, aMemberHearsLikesCommentsAndSavesAPreset) {
    switchOn();
    openAsMember({"Fog"});
    app.presets->play(0);
    ASSERT_TRUE(comes("0 likes  0 comments"));
    EXPECT_NE(sounding(), "Fog");

    tap("Fog");
    ASSERT_TRUE(eventually([this] { return sounding() == "Fog"; }));
    EXPECT_EQ(app.presets->focused(), -1);
    EXPECT_TRUE(pageGets(">Ada</a> shared "));
    tap("Like");
    EXPECT_TRUE(pageGets("Likes"));
    tap("Write a comment");
    type("<img src=\"file:///x\"> it's\n");
    // The page holds the markup itself, so the entities show that the comment is displayed as text
    // and not as a picture.
    EXPECT_TRUE(pageGets("&lt;img src=&quot;file:///x&quot;&gt; it's"));

    tap("Save to…");
    tap("Bank 1");
    tap("1C");
    ASSERT_TRUE(comes("Completed") && goes("Completed"));
    EXPECT_EQ(manager.nameOfPresetNumber({"Bank 1", 2}), "Fog");
    tap("Back");
    EXPECT_TRUE(comes("1 like  1 comment"));
    for (const char* event : {"Loftwave_LoadSinglePreset", "Loftwave_AssignPresetToBank"}) {
        EXPECT_EQ(std::ranges::count(events(), event), 1) << event;
    }

    share(*app.cloud, "Barn");
    ASSERT_TRUE(comes("Barn"));
    tap("Barn");
    ASSERT_TRUE(comes("Write a comment"));
    app.cloud->account.setLoggedInCredential(*ada.account.loggedInCredential());
    EXPECT_TRUE(goes("Write a comment"));  // the page was another player's
    app.cloud->account.clearLoggedInCredential();
    EXPECT_TRUE(comes("Log In") && goes("Latest"));
}

TEST_F(CloudBrowser, aCommentThatARefusedLogInHeldUpIsSentAfterTheNext) {
    openAsMember({"Fog"});
    const auto openPage = [this] {
        app.presets->play(0);  // else the top bar says "Fog", too
        tap("Fog");
    };
    openPage();
    tap("Write a comment");
    type("Warm");
    // The password changes between typing and sending, so it is the finished comment that gets
    // refused.
    service.changePassword("new", 2);
    type("\n");
    ASSERT_TRUE(comes("You have been logged out"));
    tap("Cancel");
    EXPECT_TRUE(comes("Log In") && goes("Latest"));

    app.cloud->account.logIn("Milo@example.org", "new", answer);
    ASSERT_EQ(answer.status(), 200);
    openPage();
    ASSERT_TRUE(comes("Warm")) << "what he wrote stands there still";
    tap("Warm");
    service.changePassword("newer", 2);
    type("\n");
    tap("Log In");
    ASSERT_TRUE(comes("Password"));
    type("newer\n");
    ASSERT_TRUE(comes("Logged in as: Milo") && goes("Logged in as: Milo"));
    openPage();
    // The comment is on the page and the field shows its hint again, so the draft is used up.
    EXPECT_TRUE(pageGets("Warm"));
    EXPECT_TRUE(comes("Write a comment"));
}

TEST_F(CloudBrowser, scrollingPagesToTheEndAndAPullBringsWhatIsNew) {
    QStringList names;
    // Two more than the 25 rows that fill a page in the test of the failing page. The newest come
    // first, so "Number 1" needs a further request.
    for (int number = 1; number <= 27; ++number) names << QString("Number %1").arg(number);
    openAsMember(names, {800, 480});
    ASSERT_TRUE(comes("Number 27"));
    share(ada, "Newest");
    scene->drag({400, 150}, {400, 420});
    ASSERT_TRUE(comes("Newest"));
    for (int swipe = 0; swipe < 40 && !itemWith("Number 1"); ++swipe) {
        scene->drag({400, 440}, {400, 120}, 6);
    }
    EXPECT_TRUE(comes("Number 1"));
    // The swipes went over rows, yet none of them was taken for a tap that plays.
    EXPECT_FALSE(sounding().startsWith("Number"));
}

TEST_F(CloudBrowser, aSmallWindowSavesToASlot) {
    openAsMember({"Fog"}, {800, 480});
    tap("Save to…");
    tap("Bank 1");
    tap("1C");
    ASSERT_TRUE(comes("Completed"));
    EXPECT_EQ(manager.nameOfPresetNumber({"Bank 1", 2}), "Fog");
}

TEST_F(CloudBrowser, replacesAPresetOnlyIfThePlayerAgrees) {
    openAsMember({"Fog"});
    ASSERT_TRUE(storeInSlot(*app.cloud, presetNamed("Mine"), {"Bank 1", 2}));
    // Cancel has to come first: the second round looks for "1C Mine" again.
    for (const auto& [answer, left] : {std::pair{"Cancel", "Mine"}, {"Replace", "Fog"}}) {
        tap("Save to…");
        tap("Bank 1");
        tap("1C Mine");
        EXPECT_TRUE(comes("Replace \"1C Mine\"?"));
        tap(answer);
        EXPECT_TRUE(eventually([&] { return manager.nameOfPresetNumber({"Bank 1", 2}) == left; }));
    }
}

TEST_F(CloudBrowser, aPageThatFailsIsAskedForAgainOnlyByThePlayer) {
    QJsonArray full;
    for (int id = 101; id <= 125; ++id) full += QJsonObject{{"id", id}, {"name", "Row"}};
    openAsGuest({{200, kOneList}, {200, QJsonDocument(full).toJson()}});
    // Twenty spare replies would answer automatic retries, which would then show in the count.
    // Three requests are right: the lists, the full page of 25 rows, and one for the next page,
    // which got no JSON.
    for (int page = 0; page < 20; ++page) server.reply(200, "<html>Welcome to our hotel</html>");
    tap("Picks");
    ASSERT_TRUE(comes("Row"));
    for (int swipe = 0; swipe < 12; ++swipe) scene->drag({600, 760}, {600, 200}, 6);
    giveTime(1000);
    EXPECT_EQ(server.requests.size(), 3);

    server.replies.clear();
    server.reply(200, kOneRow);
    tap("Try again");
    EXPECT_TRUE(goes("Try again") && comes("Fog"));
}

TEST_F(CloudBrowser, searchesByCategoryWordAndKeyword) {
    openAsMember({"Fog", "AC/DC"});
    tap("Search");
    tap("R&B");
    ASSERT_TRUE(comes("Fog"));
    tap("Back");
    tap("Search by name, description or author");
    // Part of "AC/DC" in the other case; the slash has to reach the service within the word.
    type("c/d\n");
    ASSERT_TRUE(comes("AC/DC"));
    EXPECT_FALSE(itemWith("Fog"));
    tap("Cancel");
    tap("Popular");
    tap("Search");
    tap("Search by name, description or author");
    EXPECT_TRUE(pageGets(">c/d</a>"));
    type("\n");
    EXPECT_TRUE(comes("Fog"));
    tap("Search by name, description or author");
    type("nothing\n");
    EXPECT_TRUE(comes("No results"));
}

TEST_F(CloudBrowser, aGuestDownloadsAndPlaysWithoutAConnection) {
    const QJsonObject whole{{"id", 7}, {"preset_data", presetNamed("Übung")}};
    openAsGuest({{200, kOneList}, {200, kOneRow}, {200, QJsonDocument(whole).toJson()}});
    tap("Picks");
    tap("Save to…");
    EXPECT_FALSE(itemWith("Like"));
    tap("Downloaded");
    ASSERT_TRUE(comes("Completed") && goes("Completed"));
    EXPECT_NE(sounding(), "Übung");

    server.close();
    app.cloud->reachability.check();
    ASSERT_TRUE(comes("No connection"));
    tap("Downloaded");
    tap("Search");
    // No Return, so the results come while typing, and they ignore case and the dots of "Übung".
    type("UB");
    ASSERT_TRUE(comes("Search Results"));
    tap("Übung");
    EXPECT_EQ(sounding(), "Übung");
    tap("Save to…");
    tap("Bank 1");
    tap("1C");
    EXPECT_EQ(manager.nameOfPresetNumber({"Bank 1", 2}), "Übung");
}

TEST_F(CloudBrowser, whatIsLeftOrCancelledLoadsAndWritesNothing) {
    openAsGuest({{200, kOneList}, {200, kOneRow}});
    tap("Picks");
    const QJsonObject whole{{"id", 7}, {"preset_data", presetNamed("Late")}};
    const auto answerLateAfter = [&](const char* button, int request) {
        ASSERT_TRUE(eventually([&] { return server.requests.size() == request; }));
        tap(button);
        server.reply(200, QJsonDocument(whole).toJson());
        // reply() queues for a request still to come, but this one already waits. So the bytes are
        // taken back and written to the newest connection, after the player has left.
        server.findChildren<QTcpSocket*>().last()->write(server.replies.takeFirst());
        giveTime(200);
    };
    // The lists and the rows were requests 1 and 2, so the preset is the third and the save the
    // fourth.
    tap("Fog");
    answerLateAfter("Back", 3);
    EXPECT_NE(sounding(), "Late");
    tap("Save to…");
    tap("Downloaded");
    answerLateAfter("Cancel", 4);
    EXPECT_TRUE(manager.downloadedPresetFilePaths().empty());
}

TEST_F(CloudBrowser, aBusyServiceIsAskedOnlyWhileCloudIsShown) {
    openAsGuest({{200, kOneList}, {503, ""}});
    tap("Picks");
    ASSERT_TRUE(eventually([&] { return server.requests.size() >= 2; }));
    tap("Chain");
    // Lets a request that was on its way arrive before they are counted.
    giveTime(100);
    const auto asked = server.requests.size();
    server.reply(200, "<html>Welcome to our hotel</html>");
    server.reply(200, kOneRow);
    giveTime(500);
    EXPECT_EQ(server.requests.size(), asked);
    // Back in Cloud, the hotel's page is the first reply and ends the attempts; the tap then gets
    // the row.
    tap("Cloud");
    tap("Try again");
    EXPECT_TRUE(comes("Fog"));
}

TEST_F(CloudBrowser, withoutAServiceLeadsToItsSetting) {
    setHost("");
    start();
    tap("Cloud");
    EXPECT_TRUE(comes("No service is set"));
    EXPECT_FALSE(itemWith("Log In"));
    tap("Set the address");
    EXPECT_TRUE(eventually([&] { return app.content.current().id == kSettingsScreen; }));
}

TEST(CloudPictures, aFaceStandsInUntilAPictureOfTheWebHasCome) {
    // To fill 60 x 60, the whole of 4000 x 2 would grow to 120000 x 60; the middle must still come
    // out red.
    QImage red(4000, 2, QImage::Format_RGB32);
    red.fill(Qt::red);
    QByteArray png;
    QBuffer buffer(&png);
    red.save(&buffer, "PNG");
    const QString file = QString::fromStdString(tempHome.path / "red.png");
    red.save(file);
    ScriptedServer service;
    setHost(service.url());
    service.reply(302, "", "Location: /b\r\n");
    service.reply(200, png);

    CloudPictures& pictures = CloudPictures::sharedInstance();
    const auto isRed = [&](const QString& address) {
        return pictures.draw({address, "Fog", {60, 60}, 8}).pixelColor(30, 30) == Qt::red;
    };
    EXPECT_FALSE(isRed("file://" + file));
    EXPECT_FALSE(isRed(service.url()));
    EXPECT_TRUE(eventually([&] { return isRed(service.url()); }));
    // Asked again once time has passed: the first draw doesn't wait for a picture, so its miss
    // alone wouldn't show that files are refused.
    EXPECT_FALSE(isRed("file://" + file));
    // The redirect and the picture; the repeated draws have asked for nothing more.
    EXPECT_EQ(service.requests.size(), 2);
}

}  // namespace
