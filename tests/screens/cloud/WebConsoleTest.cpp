/*
 * Tests the web pages that show shared presets, and the controller they talk to. A page sends JSON
 * commands, receive() gets them with the page's address and returns the reply, and signals tell
 * the program which page to load or what to report. ConsoleCommands plays the page itself and
 * needs no window; WebConsole runs scripts in the real pages, and the commands come from there.
 * Both build on ConsoleScene, which switches the usage log on, so that events can be counted.
 */
#include <QJsonDocument>
#include <QQmlExpression>
#include <QSignalSpy>

#include "cloud/presets/presetActions.h"
#include "core/files/files.h"
#include "screens/cloud/AccountScene.h"
#include "screens/cloud/console/HarvoCloudWebViewController.h"
#include "support/StandInPrograms.h"
#include "support/UsageLog.h"

namespace {

// Taken as markup, this name would run its script and define hacked, which the long test below
// asks for. It also holds both kinds of quotes.
const QString kName = R"(<img src=x onerror="hacked=1">')";
const QString kPreset = R"(<VoxariPreset name=")" + kName.toHtmlEscaped() +
                        R"(" category="R&amp;B"><Fxs><Fx active="true" descriptor="Plexi"/>)"
                        R"(</Fxs></VoxariPreset>)";

class ConsoleScene : public UsageLogTest, protected AccountScene {
protected:
    ConsoleScene() { switchOn(); }
    ~ConsoleScene() override { AppPreference::removeValueOf("loftwave credential check"); }

    long count(const std::string& event) { return std::ranges::count(events(), event); }
    Result<std::string> slotText() {
        const auto file = PresetManager::defaultManager().filePathOfPresetNumber(
            {app.presets->bank().toStdString(), 1});
        return readWhole(file, 1 << 20);
    }
};

/// The program's side alone, with the test as its page.
class ConsoleCommands : public ConsoleScene {
protected:
    ConsoleCommands() {
        startWithoutWindow();
        console.emplace();
        QObject::connect(&*console, &HarvoCloudWebViewController::pageWanted,
                         [this](const QUrl& page) { pages << page; });
    }
    // Needs a start() before it: the message goes out under the address of the page last wanted,
    // and until then there is none.
    QVariant send(const QString& json) { return console->receive(json, pages.last()); }

    std::optional<HarvoCloudWebViewController> console;
    QList<QUrl> pages;
};

TEST_F(ConsoleCommands, aSilentPageIsLoadedFourTimesAndThenGivenUp) {
    // With 10 ms of patience the four loads are soon over. The 50 ms below are five times that, so
    // they show that a fifth page, once it has reported ready, isn't loaded again.
    console->setProperty("patienceMs", 10);
    console->start();
    EXPECT_TRUE(console->isLoading());
    ASSERT_TRUE(eventually([&] { return console->hasGivenUp(); }));
    EXPECT_EQ(pages.size(), 4);
    EXPECT_FALSE(console->isLoading());

    console->start();
    send(R"({"command": "loftwaveConsoleReady"})");
    giveTime(50);
    EXPECT_EQ(pages.size(), 5);
}

TEST_F(ConsoleCommands, onlyTheOwnPageOfThisServiceGetsTheCredential) {
    app.cloud->account.setLoggedInCredential({"ada", "secret", "Ada"});
    console->start();
    const QString ask = R"({"command": "loggedInCredential", "param": []})";
    // The page may ask repeatedly and gets the same reply, but the log-in is counted once.
    for (int twice = 0; twice < 2; ++twice) {
        EXPECT_EQ(send(ask), R"({"password":"secret","username":"ada"})");
    }
    EXPECT_EQ(count("LoftwaveIsLoggedIn_Email"), 1);
    for (const char* other : {"file:///tmp/ipad.html", "https://example.org/"}) {
        EXPECT_EQ(console->receive(ask, QUrl(other)), "{}");
    }
    // The page still belongs to the earlier service, so it gets nothing, though a credential is
    // set again after the change.
    setHost("other.example.org");
    app.cloud->account.setLoggedInCredential({"ada", "another", "Ada"});
    EXPECT_EQ(send(ask), "{}");
}

TEST_F(ConsoleCommands, whatIsNotUnderstoodChangesNothing) {
    service.stop();
    console->start();
    // A bare text, an unknown command, broken JSON and an array: none of them gets a reply.
    for (const char* odd : {R"("a text")", R"({"command": "fly"})", "{", "[1]"}) {
        EXPECT_FALSE(send(odd).isValid()) << odd;
    }
    const auto init = QJsonDocument::fromJson(send(R"({"command": "init"})").toByteArray());
    EXPECT_EQ(init["host"].toString(), service.url + "/api/");
    // With the service stopped there is no popular list, and the key is left out rather than sent
    // empty.
    EXPECT_TRUE(init["popular"].isUndefined());

    ASSERT_TRUE(storeInSlot(*app.cloud, kPreset, {app.presets->bank().toStdString(), 1}));
    const std::string before = *slotText();
    const QSignalSpy alerts(&*console, &HarvoCloudWebViewController::alert);
    // categorize hands the preset over, and presetSelected() names the place for it. "<a/>" is
    // sound XML but no preset, so the slot stays as it was and one alert tells the player.
    send(R"({"command": "categorize", "param": {"data": {"id": 1, "preset_data": "<a/>"}}})");
    console->presetSelected(1, app.presets->bank());
    EXPECT_EQ(*slotText(), before);
    EXPECT_EQ(alerts.size(), 1);
}

TEST_F(ConsoleCommands, aVisitToACategoryIsTimedOnce) {
    console->start();
    const auto before = std::ssize(events());
    for (const char* param :
         {R"({"message": "gotoCategory", "param": {"category": "Pop"}})",
          R"({"message": "gotoCategory", "param": {"category": "Pop"}})",
          R"({"message": "viewArtist", "param": 3})", R"({"message": "search_presets"})"}) {
        send(QString(R"({"command": "trace", "param": %1})").arg(param));
    }
    const auto all = events();
    // The second "Pop" continues the visit, so it adds no second
    // LoftwaveCategoryVisitParameterized, and viewArtist adds nothing. The search ends the visit,
    // which is then timed.
    EXPECT_EQ(
        std::vector(all.begin() + before, all.end()),
        (std::vector<std::string>{"Loftwave_gotoCategory", "LoftwaveCategoryVisitParameterized",
                                  "Loftwave_gotoCategory", "Loftwave_search_presets",
                                  "LoftwaveCategoryVisitTime_Pop", "LoftwaveSearch",
                                  "LoftwaveSearchParameterized"}));
}

/// The real pages in WebEngine. They need a display, so the test "web_console" runs them.
class WebConsole : public ConsoleScene {
protected:
    void SetUp() override {
        if (!qEnvironmentVariableIsSet("VOXARI_TEST_WEB_CONSOLE")) GTEST_SKIP();
        // Catches what is handed to the desktop: this program writes the address to a file instead
        // of opening a browser.
        desktop.add("xdg-open", "echo $1 > opened");
    }
    void open(QSize size) {
        start(size);
        // Ada shares before the screen is opened, so that the page's first list has her preset.
        Player ada;
        Answer answer;
        ada.account.signUp({"Ada", "ada@example.org", "secret", "secret"}, answer);
        ASSERT_EQ(answer.status(), 200);
        bool shared = false;
        sharePreset(ada, *checkedPreset(ada, kPreset),
                    {&answer, [&](bool done) { shared = done; }});
        ASSERT_TRUE(eventually([&] { return shared; }));
        app.content.switchToId(kCloudScreen);
        console = consoleBelow(scene->root());
        ASSERT_TRUE(console);
        ASSERT_TRUE(QTest::qWaitFor([&] { return console->isReady(); }, 90'000));
        ASSERT_TRUE(reads(kName));
    }
    static HarvoCloudWebViewController* consoleBelow(const QQuickItem& item) {
        // An item without this property gives null, so the search goes on into its children and
        // keeps the first controller found.
        auto* found = item.property("controller").value<HarvoCloudWebViewController*>();
        for (const QQuickItem* child : item.childItems()) {
            if (!found) found = consoleBelow(*child);
        }
        return found;
    }

    /// The value of a script in the page.
    QVariant run(const QString& script) {
        auto* const view = console->parent()->property("view").value<QQuickItem*>();
        // runJavaScript answers later, through its callback, so the view's object name serves as a
        // mailbox: emptied here, then awaited. Wrapped in an array, even undefined arrives as
        // "[null]" and not as nothing. The script itself travels as a JSON text, so its quotes and
        // line breaks need no further care.
        view->setObjectName("");
        const QString texts = QJsonDocument(QJsonArray{script}).toJson();
        QQmlExpression(qmlContext(view), view,
                       "runJavaScript(" + texts + "[0], (v) => objectName = JSON.stringify([v]))")
            .evaluate();
        eventually([&] { return !view->objectName().isEmpty(); });
        return QJsonDocument::fromJson(view->objectName().toUtf8())[0].toVariant();
    }
    bool reads(const QString& text) {
        return eventually([&] { return run("main.innerText").toString().contains(text); });
    }
    void click(const QString& text) {
        // Presses the last match and tells whether there was one, so the click is tried until the
        // button exists and then happens once.
        const QString script =
            "(() => { const it = [...document.querySelectorAll('button')]"
            ".findLast((one) => one.innerText.includes('%1'));"
            "it?.click(); return Boolean(it) })()";
        ASSERT_TRUE(eventually([&] { return run(script.arg(text)).toBool(); })) << qPrintable(text);
    }
    void fill(const QStringList& texts) {
        // The texts go in by position and stand between single quotes, so they can't contain one.
        run("document.querySelectorAll('input').forEach((one, at) => one.value = ['" +
            texts.join("','") + "'][at])");
    }

    const StandInPrograms desktop;
    HarvoCloudWebViewController* console = nullptr;
};

TEST_F(WebConsole, browsesLogsInPreviewsAndStoresWithAllTwelveCommands) {
    // A failed ASSERT ends open() alone; this makes it end the test, too.
    ASSERT_NO_FATAL_FAILURE(open({1280, 800}));
    EXPECT_EQ(run("setup.device"), "ipad");
    click("Styles");
    click("R&B");
    EXPECT_TRUE(reads(kName));
    EXPECT_EQ(count("LoftwaveCategoryVisitParameterized"), 1);
    click("Search");
    fill({"AC/DC"});
    click("Search");
    EXPECT_TRUE(reads("No presets here."));

    click("Log In");
    fill({"ada@example.org", "wrong"});
    click("Log In");
    // The program's window shows this message, not the page, hence comes() and tap().
    EXPECT_TRUE(comes("Log In failed! Please check username and password"));
    tap("OK");
    fill({"ada@example.org ", "secret"});
    click("Log In");
    ASSERT_TRUE(eventually([&] { return app.account->fullName() == "Ada"; }));
    click("Like");
    EXPECT_TRUE(reads("1 like "));

    click("onerror");
    ASSERT_TRUE(eventually([&] { return count("LoftwavePreviewPreset") == 1; }));
    EXPECT_EQ(app.chain->currentAmpId(), "Plexi");
    click("Save to");
    ASSERT_TRUE(eventually([&] { return itemWith(app.presets->banks().last()) != nullptr; }));
    tap(app.presets->bank());
    tap(app.presets->placesOf(app.presets->bank())[1]);
    tap("Replace");  // the factory's preset is there
    ASSERT_TRUE(comes("Completed"));
    EXPECT_EQ(app.presets->places()->nameOf(1), kName);
    EXPECT_EQ(run("typeof hacked"), "undefined");

    run("send('showLoading')");
    EXPECT_TRUE(comes("Loading"));
    run("send('hideLoading')");
    EXPECT_TRUE(goes("Loading"));

    click("Account");
    click("Log Out");
    EXPECT_TRUE(eventually([&] { return !app.account->isLoggedIn(); }));
    // From here the program changes the log-in, and the page has to follow.
    app.cloud->account.setLoggedInCredentialWithNotification({"ada_example.org", "secret", "Ada"});
    EXPECT_TRUE(reads("Logged in as: Ada"));
    app.account->logOut();
    EXPECT_TRUE(reads("Sign Up"));

    const auto keys = {"Social.AuthorizeUrl", "Social.TokenUrl", "Social.GraphHost"};
    for (const char* key : keys) AppPreference::setStringValue(service.url.toStdString(), key);
    run("send('fbLogin')");
    // EXPECT rather than ASSERT, so that the keys are removed after a failure as well.
    EXPECT_TRUE(eventually([&] { return exists(desktop.folder / "opened"); }));
    for (const char* key : keys) AppPreference::removeValueOf(key);
}

TEST_F(WebConsole, staysOnItsPageAndReadsNoFile) {
    ASSERT_NO_FATAL_FAILURE(open({800, 480}));
    EXPECT_EQ(run("setup.device"), "iphone");
    const QString file = QUrl::fromLocalFile(service.filePath("other.js")).toString();
    // The file exists, so a "no" below means refused and not missing.
    ASSERT_TRUE(writeWhole(service.filePath("other.js").toStdString(), "window.hacked = 1"));
    // Five ways to read: two fetches, the page's own load() twice, and a script element. Each
    // notes one outcome, so a length of 5 means that they have all finished.
    run(QString(R"(window.outcomes = []
        const note = (what) => outcomes.push(what)
        fetch('%1').then(() => note('read'), () => note('no'))
        fetch('%2/api/preset/').then(() => note('read'), () => note('no'))
        load({picture: '%1'}).then((reply) => note(reply.status ? 'read' : 'no'))
        load({url: '%1'}).then((reply) => note(reply.status ? 'read' : 'no'))
        document.head.append(make('script', {src: '%1', onload: () => note('read'), onerror: () => note('no')})))")
            .arg(file, service.url));
    ASSERT_TRUE(eventually([&] { return run("outcomes.length") == 5; }));
    EXPECT_EQ(run("outcomes.join()").toString().toStdString(), "no,no,no,no,no");

    for (const QString& elsewhere : {file, service.url}) {
        run("location.href = '" + elsewhere + "'");
        giveTime(300);
        // Had the page been left, outcomes would have gone with it.
        EXPECT_EQ(run("outcomes.length"), 5);
    }
    EXPECT_TRUE(eventually([&] { return exists(desktop.folder / "opened"); }));
}

}  // namespace
