/*
 * Runs the real service from tools/cloud-service as a process and lets one or more Players use it
 * over HTTP and HTTPS. The fixture's start() launches it on a temporary data folder, reads its
 * address from the first line of output and makes that the host; stop() kills it, and a later
 * start() goes on with the same data. Preset actions report through succeeds(), API and account
 * calls through the shared Answer. Certified adds certificates made with OpenSSL and the file that
 * makes a player trust them.
 */
#include <QJsonDocument>
#include <QProcess>
#include <QTemporaryDir>

#include "buildPaths.h"
#include "cloud/presets/SharedPresetPages.h"
#include "cloud/presets/presetActions.h"
#include "cloudSupport.h"
#include "core/files/folders.h"
#include "support/SmallDisk.h"

namespace {

// Name and category need escaping in XML, and one of the two effects is off, so the service should
// list Plexi alone as active.
const QString kPreset =
    R"(<VoxariPreset name="Übung &lt;b&gt;" category="R&amp;B"><Fxs><Fx active="true" )"
    R"(descriptor="Plexi"/><Fx active="false" descriptor="Off"/></Fxs></VoxariPreset>)";

// The destructor ends the process before the members go, so the service no longer writes to the
// folder when it is deleted.
struct Service : testing::Test {
    ~Service() override { stop(); }
    void start(const QStringList& options = {}) {
        // The extra options come last, which lets a test give --data a second time.
        process.start(VOXARI_SOURCE_DIR "/tools/cloud-service/serve",
                      QStringList{"--data", folder.path()} + options);
        while (!process.canReadLine()) ASSERT_TRUE(process.waitForReadyRead());
        // The first line is the address, with the port that the service listens on. If the process
        // ends before writing it, the wait fails and so does the assertion; that leaves start()
        // but not the test that called it.
        url = process.readLine().trimmed();
        setHost(url);
    }
    void stop() {
        // Killed without notice, so whatever a test finds after a restart had already been stored.
        // The wait makes sure that the process is gone before a new one uses its folder or port.
        process.kill();
        process.waitForFinished();
    }
    // Returns the HTTP status, or 0 when there was no usable reply. The address is made from the
    // name, so the same name twice is the same account.
    int signUp(Player& player, const QString& name) {
        player.account.signUp({name, name + "@example.org", "pä:ss", "pä:ss"}, a);
        return a.status();
    }
    // Gives the action a callback and waits for it. No callback in time counts as a failure, just
    // as a false one does.
    template <class Action>
    bool succeeds(Action action) {
        std::optional<bool> result;
        QObject context;
        action(ActionCallback{&context, [&](bool succeeded) { result = succeeded; }});
        return eventually([&] { return result.has_value(); }) && *result;
    }

    QTemporaryDir folder;
    QProcess process;
    QString url;
    Answer a;
};

TEST_F(Service, carriesAPresetFromOnePlayerToAnothersSlotAcrossARestart) {
    start();
    Player ada, milo;
    ASSERT_EQ(signUp(ada, "Ada"), 200);
    EXPECT_EQ(signUp(milo, "Ada"), 409);
    ASSERT_EQ(signUp(milo, "Milo"), 200);
    const auto shared = checkedPreset(ada, kPreset);
    ASSERT_TRUE(succeeds([&](auto done) { sharePreset(ada, *shared, done); }));
    ASSERT_TRUE(succeeds([&](auto done) { sendComment(milo, "1", "a+b & c", done); }));
    // The second like is accepted but must not add to the count, which is still 1 below.
    for (int twice = 0; twice < 2; ++twice) {
        milo.api.likePreset("1", a);
        ASSERT_EQ(a.status(), 200);
    }
    // All that follows relies on what the service has stored: the accounts, the preset, the
    // comment and the like.
    stop();
    start();

    milo.account.logIn("Milo@example.org", "wrong", a);
    EXPECT_EQ(a.status(), 401);
    // A space typed into the address doesn't hinder the log-in.
    milo.account.logIn("Milo @example.org", "pä:ss", a);
    ASSERT_EQ(a.status(), 200);
    // The preset is called Übung, so the search has to ignore case beyond ASCII as well.
    milo.api.search("ÜBUNG", 1, a);
    ASSERT_EQ(a.status(), 200);
    EXPECT_EQ(a.result["presets"][0]["active_effects"].toString(), "Plexi");

    const PresetManager& presets = PresetManager::defaultManager();
    // The bank's folder has to exist before a preset goes into one of its slots.
    std::filesystem::create_directories(presets.pathOfBank("Band"));
    ASSERT_TRUE(succeeds([&](auto done) { downloadToSlot(milo, "1", {"Band", 3}, done); }));
    ASSERT_TRUE(succeeds([&](auto done) { savePreset(milo, "1", done); }));
    EXPECT_EQ(presets.downloadedPresetFilePaths().size(), 1u);
    const auto record = milo.cache.presetOfId("1");
    EXPECT_EQ(record->feedback(), "1 like  1 comment");
    EXPECT_EQ(record->comments_list()[0].toObject()["comment_text"].toString(), "a+b & c");
    // The sharer's user name, made from the mail address, must not reach other players with the
    // preset.
    EXPECT_FALSE(QJsonDocument(record->presetData).toJson().contains("Ada_example"));

    // From here on everything aimed at slot 3 has to fail, and the comparison after the loop shows
    // that the preset stored earlier is still in it.
    EXPECT_FALSE(succeeds([&](auto done) { downloadToSlot(milo, "9", {"Band", 3}, done); }));
    const auto presetOf = [](const QString& effects) {
        return "<VoxariPreset><Fxs>" + effects + "</Fxs></VoxariPreset>";
    };
    const QString plexi = "<Fx descriptor='Plexi'/>",
                  ofAnotherProgram = "<Fx descriptor='No.Such'/>",
                  ampOfAnother = "<Fx descriptor='OlvexAmp' ampId='hers'/>";
    // Nothing at all, another root element, no effects, 101 effects, an unknown effect, and an amp
    // that this player doesn't have.
    for (const QString& bad :
         {QString(), QString("<html/>"), presetOf(""), "<a><Fxs>" + plexi + "</Fxs></a>",
          presetOf(plexi.repeated(101)), presetOf(ofAnotherProgram), presetOf(ampOfAnother)}) {
        EXPECT_FALSE(storeInSlot(milo, bad, {"Band", 3})) << qPrintable(bad.left(80));
    }
    const auto stored = presets.openAsXmlDocAtPath(presets.filePathOfPresetNumber({"Band", 3}));
    EXPECT_EQ(stored->text(), shared->text());

    // A comment of 9 MiB is too large for the service, which must answer so and not just drop the
    // connection.
    milo.api.postPresetComment(QString(9 << 20, 'x'), "1", a);
    EXPECT_EQ(a.status(), 413);
}

TEST_F(Service, pagesWithoutGapsAndIsFoundAgainAfterAnOutage) {
    for (int number = 0; number < 60; ++number) {
        QFile file(folder.filePath(QString::number(number) + ".VoxariPreset"));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(kPreset.toUtf8());
    }
    start({"--seed", folder.path()});
    Player guest;
    SharedPresetPages pages(guest);
    using enum SharedPresetPages::Type;
    for (const auto& [type, argument] : {std::pair{Latest, ""},
                                         {Popular, ""},
                                         {Featured, ""},
                                         {FeaturedList, "1"},
                                         {Category, "R&B"},
                                         {Search, "vox"}}) {
        pages.show(type, argument);
        // show() asks for the first page and the loop for three more, the last after all 60
        // presets are there. That request must add nothing twice.
        for (int page = 0; page < 3; ++page, pages.loadNextPageData()) {
            ASSERT_TRUE(eventually([&] { return !pages.isLoading(); }));
        }
        QStringList ids = pages.presetArray();
        // Returns how many it removed, so 0 means that no preset was on two pages.
        EXPECT_EQ(ids.removeDuplicates(), 0);
        EXPECT_EQ(ids.size(), 60);
        EXPECT_FALSE(pages.hasMorePresets());
    }

    stop();
    HarvoApiReachability reachability(20);
    reachability.setWatched(true);
    ASSERT_TRUE(eventually([&] { return !reachability.isHarvoApiReachable(); }));
    // The port must be the old one, because the player still asks the address it knew before the
    // outage.
    start({"--port", QString::number(QUrl(url).port())});
    EXPECT_TRUE(eventually([&] { return reachability.isHarvoApiReachable(); }));
}

TEST_F(Service, saysThatItSpeaksPlainHttp) {
    start();
    setHost(url.mid(7));
    Player player;
    QString offer;
    QObject::connect(&player.account, &HarvoRegistrationManager::plainOffered,
                     [&](const QString& text) { offer = text; });
    QElapsedTimer time;
    time.start();
    EXPECT_EQ(signUp(player, "Ada"), 0);
    EXPECT_LT(time.elapsed(), 10'000);
    // The sign-up fails, but the player is offered the same address with http in front, and the
    // fault carries it as well.
    EXPECT_TRUE(offer.endsWith(url)) << qPrintable(offer);
    EXPECT_EQ(player.api.connectionFault().plainAddress, url);
}

TEST_F(Service, welcomesOnceAndKeepsPictureAndKeywords) {
    start();
    Player ada;
    int completions = 0;
    ada.account.setCompletionAction(&a, [&] { ++completions; });
    // Both are refused before anything is sent, with one alert each. In the second the passwords
    // differ too, but the address is reported first.
    EXPECT_FALSE(ada.account.signUp({}, a));
    EXPECT_FALSE(ada.account.signUp({"Ada", "ada", "one", "two"}, a));
    EXPECT_EQ(ada.alerts,
              QStringList({"Please enter E-Mail address!", "Please enter valid email address!"}));
    ASSERT_EQ(signUp(ada, "Ada"), 200);
    // The domain is written with a capital here and still matches. This second log-in must not run
    // the completion action again, so the count stays at 1.
    ada.account.logIn("ada@Example.org", "pä:ss", a);
    ASSERT_EQ(a.status(), 200);

    // Starts with the bytes that mark a JPEG. The rest becomes "+/v7" over and over in Base64, and
    // a plus that isn't escaped in a form would arrive as a space.
    const QByteArray jpeg = "\xff\xd8\xff" + QByteArray(200, '\xfb');
    ada.api.postUserImage(jpeg, a);
    ASSERT_EQ(a.status(), 200);
    ada.account.loadUserInfo();
    const auto picture = [&] {
        return ada.cache.currentUserInfo()["userprofile"]["profile_thumb_url"].toString();
    };
    ASSERT_TRUE(eventually([&] { return !picture().isEmpty(); }));
    QByteArray served;
    // Fetches the picture from the address given in the user's profile, to compare it byte by
    // byte.
    ada.api.http.send("GET", QNetworkRequest(picture()), {}, &a,
                      [&](const HttpReply& reply) { served = reply.body; });
    EXPECT_TRUE(eventually([&] { return served == jpeg; }));
    EXPECT_EQ(completions, 1);

    Player guest;
    // "blues" and "Blues" count as one keyword, which puts it ahead of the single AC/DC. Keywords
    // come back in small letters.
    for (const char* keyword : {"blues", "AC/DC", "Blues"}) {
        guest.api.search(keyword, 1, a);
        ASSERT_EQ(a.status(), 200);
    }
    guest.api.searchKeywords(a);
    ASSERT_EQ(a.status(), 200);
    const QJsonValue keywords = a.result["search_keywords"];
    EXPECT_EQ(keywords[0]["keyword"].toString(), "blues");
    EXPECT_EQ(keywords[1]["keyword"].toString(), "ac/dc");
}

TEST_F(Service, whoeverRunsItHelpsWithAPasswordAndRemovesAPreset) {
    start();
    // Runs the tool on the data of the service while that is running. A password goes in through
    // standard input, and closing the channel marks its end. The result is the output, or
    // "refused" for a failing exit code.
    const auto manage = [this](const QStringList& command, const QByteArray& typed = {}) {
        QProcess tool;
        tool.start(VOXARI_SOURCE_DIR "/tools/cloud-service/manage",
                   QStringList{"--data", folder.path()} + command);
        tool.write(typed);
        tool.closeWriteChannel();
        EXPECT_TRUE(tool.waitForFinished());
        return tool.exitCode() == 0 ? tool.readAllStandardOutput() : QByteArray("refused");
    };
    Player ada;
    ASSERT_EQ(signUp(ada, "Ada"), 200);
    const auto shared = XmlDocument::parse(kPreset.toStdString());
    // The preset is shared twice, to have the ids 1 and 2.
    for (int times = 0; times < 2; ++times) {
        ASSERT_TRUE(succeeds([&](auto done) { sharePreset(ada, *shared, done); }));
    }
    EXPECT_EQ(manage({"password", "Milo@example.org"}, "new\n"), "refused");
    // Older data may have another account whose name differs in capitals alone.
    ASSERT_EQ(signUp(ada, "Eda"), 200);
    // Renames the account directly in the database, since a sign-up can't make two names that
    // differ in capitals alone.
    const char* rename =
        "import sqlite3, sys; db = sqlite3.connect(sys.argv[1]); db.execute(\"UPDATE users SET "
        "username='ada_example.org' WHERE full_name='Eda'\"); db.commit()";
    ASSERT_EQ(QProcess::execute("python3", {"-c", rename, folder.filePath("cloud.sqlite")}), 0);
    EXPECT_NE(manage({"password", "ada@example.org"}, "new\n"), "refused");
    // The new password belongs to the account in small letters. Its old one fails, and the account
    // with the capital keeps its own.
    for (const auto& [name, password, status] :
         {std::tuple{"ada", "pä:ss", 401}, {"ada", "new", 200}, {"Ada", "pä:ss", 200}}) {
        ada.account.logIn(QString(name) + "@example.org", password, a);
        EXPECT_EQ(a.status(), status) << name << ' ' << password;
    }

    EXPECT_TRUE(manage({"presets"}).startsWith("1\tÜbung <b>\tAda\t"));
    EXPECT_EQ(manage({"remove", "2"}), "");
    // The preset is gone already, so removing it again is an error and not a silent success.
    EXPECT_EQ(manage({"remove", "2"}), "refused");
    ada.api.presetById("2", a);
    EXPECT_EQ(a.status(), 404);
    ASSERT_TRUE(succeeds([&](auto done) { sharePreset(ada, *shared, done); }));
    ada.api.sharedPresetsOfPage(1, a);
    ASSERT_EQ(a.status(), 200);
    // The new preset gets 3 and not the free 2. An id that someone still remembers must not lead
    // to a different preset.
    EXPECT_EQ(a.result["presets"][0]["id"].toInt(), 3);
    EXPECT_EQ(a.result["presets"][1]["id"].toInt(), 1);
}

TEST_F(Service, takesLittleMemoryForManyWrongPasswordsAtOnce) {
    start();
    QProcess curl;
    // curl turns [1-100] into 100 addresses and asks them all at once, each with a wrong password.
    curl.start("curl",
               {"--noproxy", "*", "--output", "/dev/null", "--parallel", "--parallel-immediate",
                "--parallel-max", "100", "--user", "ada:wrong", url + "/api/user/?[1-100]"});
    ASSERT_TRUE(curl.waitForFinished(60'000));
    std::ifstream status("/proc/" + std::to_string(process.processId()) + "/status");
    const std::string text(std::istreambuf_iterator<char>(status), {});
    // Linux gives the highest memory use of the process so far here, in kB, so the peak is found
    // even after it has passed.
    const size_t peak = text.find("VmHWM:");
    ASSERT_NE(peak, std::string::npos);
    // The limit leaves 3000 kB for each of the 100 requests. The 6 skips "VmHWM:", and stoi passes
    // over the spaces after it.
    EXPECT_LT(std::stoi(text.substr(peak + 6)), 300'000) << "kB";
}

TEST_F(Service, saysThatItsDiskIsFull) {
    const SmallDisk disk(600);
    if (!disk) GTEST_SKIP() << "mounting isn't allowed";
    // This second --data follows the one from start() and puts the data on the small disk.
    start({"--data", disk.path.c_str()});
    // Written after the start, so the service has set up its data by then. The text is as large as
    // the whole disk and takes whatever is left; the stream doesn't throw when the rest doesn't
    // fit.
    std::ofstream(disk.path / "fill") << std::string(600 << 10, 'x');
    Player ada;
    EXPECT_EQ(signUp(ada, "Ada"), 507);
    EXPECT_EQ(ada.alerts, QStringList("The service's disk is full. Please tell whoever runs it."));
    std::filesystem::remove(disk.path / "fill");
    // The service must recover without a restart once there is space again.
    EXPECT_EQ(signUp(ada, "Ada"), 200);
}

/// Home-made certificates. Older ones could sign others.
struct Certified : Service {
    // The file lies in the configuration folder that all tests share, so one left behind would
    // change what later players trust.
    ~Certified() override { std::filesystem::remove(trusted); }
    void make(const QString& name, const QString& host, const QStringList& options) {
        const QString command =
            "req -x509 -newkey ec -pkeyopt ec_paramgen_curve:P-256 -nodes "
            "-subj /CN=%1 -addext subjectAltName=%1 -keyout %2.key -out %2.pem";
        // %1 becomes the host, both as the name and as the alternative name, and %2 the path of
        // key and certificate. The line is split at spaces, so neither may contain one.
        const QStringList base = command.arg(host, file(name)).split(' ');
        ASSERT_EQ(QProcess::execute("openssl", base + options), 0);
    }
    QString file(const QString& name) const { return folder.filePath(name); }
    void startAs(const QString& name) {
        stop();
        start({"--cert", file(name + ".pem"), "--key", file(name + ".key")});
    }
    const std::filesystem::path trusted = configPath() / "certificates.pem";
};

TEST_F(Certified, isTrustedOverHttpsOnlyWithItsOwnCertificate) {
    // One certificate that can't sign others, one with OpenSSL's defaults, and one for a host name
    // that the service isn't reached by.
    make("plain", "IP:127.0.0.1", {"-addext", "basicConstraints=critical,CA:FALSE"});
    make("old", "IP:127.0.0.1", {});
    make("elsewhere", "DNS:studio.local", {});
    for (const QString& name : QStringList{"plain", "old"}) {
        startAs(name);
        Player player;
        // Without the file the connection fails, and the alert has to name the file that would
        // help.
        EXPECT_EQ(signUp(player, name), 0);
        EXPECT_TRUE(player.alerts.join("").contains("certificates.pem"));
        std::filesystem::copy_file(file(name + ".pem").toStdString(), trusted);
        // The same player succeeds now, so the file is read again and not just once at its start.
        EXPECT_EQ(signUp(player, name), 200);
        std::filesystem::remove(trusted);
    }
    startAs("elsewhere");
    std::filesystem::copy_file(file("elsewhere.pem").toStdString(), trusted);
    Player player;
    // The certificate is trusted but made for studio.local, while the player connects to
    // 127.0.0.1.
    EXPECT_EQ(signUp(player, "Ada"), 0);
}

TEST_F(Certified, saysWhenItsCertificateHasExpired) {
    make("new", "IP:127.0.0.1", {});
    // Signs the certificate again with the same key and 0 days, so it ends at the moment it
    // begins.
    ASSERT_EQ(
        QProcess::execute("openssl", {"x509", "-in", file("new.pem"), "-signkey", file("new.key"),
                                      "-days", "0", "-out", file("old.pem")}),
        0);
    // startAs() looks for a key with the certificate's name.
    QFile::copy(file("new.key"), file("old.key"));
    // Trusted on purpose, which leaves the date as the one reason to refuse it.
    std::filesystem::copy_file(file("old.pem").toStdString(), trusted);
    startAs("old");
    Player player;
    EXPECT_EQ(signUp(player, "Ada"), 0);
    EXPECT_TRUE(player.alerts.join("").contains("certificate of the service expired on"));
}

TEST_F(Certified, isNotTrustedWithOneThatTheBandsKeyHasSigned) {
    make("band", "DNS:studio.local", {});
    // The later options have the band's key sign this one. Its host is right, so the signer alone
    // decides.
    make("forged", "IP:127.0.0.1", {"-CA", file("band.pem"), "-CAkey", file("band.key")});
    // The band's certificate is trusted for itself. One that its key has signed must not be
    // accepted because of that.
    std::filesystem::copy_file(file("band.pem").toStdString(), trusted);
    startAs("forged");
    Player player;
    EXPECT_EQ(signUp(player, "Ada"), 0);
    EXPECT_TRUE(player.alerts.join("").contains("certificates.pem"));

    QFile forged(file("forged.pem")), band(file("band.pem"));
    ASSERT_TRUE(forged.open(QIODevice::Append) && band.open(QIODevice::ReadOnly));
    // Now the service sends the whole chain, ending in a certificate that is in the file, and the
    // answer has to stay no.
    forged.write(band.readAll());  // the signer comes with it
    // Closing writes the buffered bytes out before the service reads the file.
    forged.close();
    startAs("forged");
    EXPECT_EQ(signUp(player, "Ada"), 0);
}

}  // namespace
