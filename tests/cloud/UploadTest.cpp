/*
 * Takes a sound file from the upload form through the browser sign-in to its link, and checks the
 * picture upload on its own. The Upload fixture writes the file, opens the form and answers the
 * uploader's callbacks; upload() returns the stage where things come to rest. At InBrowser, a test
 * fetches an answer for page(), passes it to comeBack() and waits with settle(). The other side is
 * an OAuthlib provider, the band's service or a server with scripted replies.
 */
#include <QImage>
#include <QJsonDocument>
#include <QRandomGenerator>
#include <QSignalSpy>
#include <QUrlQuery>

#include "cloud/sharing/ImageShackApi.h"
#include "cloud/sharing/SoundCloudUploader.h"
#include "core/files/files.h"
#include "sharingSupport.h"
#include "support/python.h"

namespace {

using Stage = SoundCloudUploader::Stage;

struct Upload : testing::Test {
    Upload() {
        // The fixed seed gives the same bytes on each run. A line break with dashes resembles a
        // multipart boundary and 0xff is never valid in UTF-8, so a transfer that splits or
        // decodes the file wrongly would change it.
        for (QRandomGenerator random(1); loop.size() < 200'000;) {
            loop += QByteArray::number(random.generate64(), 36) + "\r\n--\xff";
        }
        EXPECT_TRUE(writeWhole(file, loop.toStdString()));
        uploader.uploaded = [this](const Json::Value& track) { told = track; };
        uploader.askCanReturn = [this](auto*, const auto& answer) { answer(canReturn); };
        uploader.uploadTrackWithPath(file, "Untitled");
    }
    // A wait that runs out isn't reported here: the stage is then still Uploading, which the
    // caller's comparison rejects.
    Stage settle() {
        eventually([this] { return uploader.stage() != Stage::Uploading; });
        return uploader.stage();
    }
    Stage upload(const QString& title, bool isPublic) {
        // After a success the form has to be opened again; after a failure it is still there.
        if (uploader.stage() == Stage::Uploaded) uploader.uploadTrackWithPath(file, "");
        uploader.upload(title, isPublic);
        return settle();
    }
    QUrl page() const { return pages.isEmpty() ? QUrl() : pages.last()[0].toUrl(); }
    /// As a second start of the program passes it on.
    bool comeBack(const QString& address) {
        return uploader.signIn.answer(QUrl(QUrl::fromUserInput(address).toString()));
    }

    const std::filesystem::path file = tempHome.path / "loop.m4a";
    // The length is given because the first byte is zero and would end a C string: 4 bytes and the
    // 8 of ftypM4A with its space make 12. The literal is split because f is a hex digit and would
    // be read as part of the escape before it.
    QByteArray loop{
        "\0\0\0\x18"
        "ftypM4A ",
        12};
    QMap<QString, QString> secrets;
    MemoryKeyring keyring{&secrets};
    HttpClient http;
    SoundCloudUploader uploader{http, keyring};
    bool canReturn = true;
    QSignalSpy pages{&uploader, &SoundCloudUploader::browserNeeded};
    Json::Value told;
};

TEST_F(Upload, signsInWithOauthlibAndTellsNothingPrivate) {
    const OAuthlibProvider provider;
    setText(kAudioShareHost, provider.url);
    secretSettings().set("AudioShare.ClientId", "audio");
    // Plus, ampersand, equals sign, space and percent sign change their meaning in a form unless
    // they are encoded.
    secretSettings().set("AudioShare.ClientSecret", "a+b&c=d %41");
    const QString ada = R"({"username": "ada"})", size = QString::number(loop.size());

    ASSERT_EQ(upload("Riff", true), Stage::InBrowser);
    const QString late = agree(page(), ada);
    uploader.cancel();
    EXPECT_FALSE(comeBack(late));
    ASSERT_EQ(upload("Übung", true), Stage::InBrowser);
    EXPECT_FALSE(comeBack(late));
    const QString answer = agree(page(), ada);
    EXPECT_TRUE(comeBack(answer));
    EXPECT_FALSE(comeBack(answer));
    ASSERT_EQ(settle(), Stage::Uploaded) << uploader.failure().toStdString();
    // The link repeats what the provider received: sharing, title in UTF-8 and byte count. A
    // shortened file would show here.
    EXPECT_EQ(uploader.link(), "https://example.org/public/%C3%9Cbung/" + size);
    EXPECT_EQ(uploader.fraction(), 1.0);
    EXPECT_EQ(told.getMemberNames(),
              (std::vector<std::string>{"permalink_url", "uri", "username"}));

    ASSERT_EQ(upload("Riff", false), Stage::Uploaded);
    EXPECT_EQ(uploader.link(), "https://example.org/private/Riff/" + size + "/secret");
    EXPECT_EQ(told, jsonObject({{"username", "ada"}}));

    curl({provider.url + "/revoke"});
    // The revoked token is removed from the keyring, so the try after this one starts at the
    // browser.
    EXPECT_EQ(upload("Riff", false), Stage::Form);
    EXPECT_TRUE(secrets.isEmpty());
    EXPECT_EQ(upload("Riff", false), Stage::InBrowser);
}

TEST_F(Upload, comesBackFromTheBandsServiceByteForByte) {
    const BandService service;
    setText(kAudioShareHost, service.url);
    curl({"-X", "PUT", "-d", "full_name=A&username=a_b&email=a@b&password=pw",
          service.url + "/api/user/"});
    ASSERT_EQ(upload("Riff", false), Stage::InBrowser);
    const QString form = page().toEncoded();
    EXPECT_EQ(curlStatus({form}), 200);
    EXPECT_EQ(curlStatus({QString(form).replace("DedevEzi", "https")}), 400);
    EXPECT_EQ(curlStatus({"-d", "email=a@b&password=wrong", form}), 401);
    const QString answer = redirectOf({"-d", "email=a@b&password=pw", form});
    // A wrong verifier is refused even with the right code, and it doesn't use the code up: the
    // uploader redeems the same one below.
    EXPECT_EQ(curlStatus({"-d",
                          "grant_type=authorization_code&redirect_uri=DedevEzi://oauth2&"
                          "code_verifier=thief&" +
                              QUrl(answer).query(),
                          service.url + "/oauth/token"}),
              400);
    ASSERT_TRUE(comeBack(answer));
    ASSERT_EQ(settle(), Stage::Uploaded) << uploader.failure().toStdString();
    const QString link = uploader.link();
    EXPECT_TRUE(curl({link}) == loop);
    // Bytes 4 to 7 follow the four leading ones and spell ftyp; 206 marks a partial reply.
    EXPECT_EQ(curl({"-r", "4-7", "-w", " %{http_code} %{content_type}", link}),
              "ftyp 206 audio/mp4");
    // The private track can't be had by its number, nor with the last character missing from its
    // link. The public one below is found as number 2.
    EXPECT_EQ(curlStatus({service.url + "/tracks/1"}), 404);
    EXPECT_EQ(curlStatus({link.chopped(1)}), 404);

    ASSERT_EQ(upload("Riff", true), Stage::Uploaded);
    EXPECT_TRUE(curl({service.url + "/tracks/2"}) == loop);
    // 9 << 20 is 9 MB and is taken; (100 << 20) + 1 is 104857601, one byte over 100 MB, and is
    // refused.
    const std::pair<int, int> sizes[] = {{9 << 20, 201}, {(100 << 20) + 1, 413}};
    for (const auto& [bytes, status] : sizes) {
        std::filesystem::resize_file(file, bytes);
        EXPECT_EQ(
            curlStatus({"--oauth2-bearer", secrets.first(), "-H", "Expect:", "-F",
                        "track[title]=Long", "-F", "track[sharing]=public", "-F",
                        "track[asset_data]=@" + QString(file.c_str()), service.url + "/tracks"}),
            status);
    }
    std::filesystem::resize_file(file, 100);
    secrets.first() = "forged";
    SoundCloudUploader forger(http, keyring);
    forger.uploadTrackWithPath(file, "");
    forger.upload("Riff", true);
    ASSERT_TRUE(eventually([&] { return forger.stage() != Stage::Uploading; }));
    EXPECT_EQ(forger.failure(), "Your log-in has ended. Tap Upload to log in again.");
}

TEST_F(Upload, opensTheBrowserOnlyOnceTheLogInCanEndWell) {
    const BandService service;
    setText(kAudioShareHost, service.url.mid(7));
    canReturn = false;
    EXPECT_EQ(upload("Riff", true), Stage::Form);
    EXPECT_TRUE(uploader.failure().contains("sudo cmake --install build"));
    canReturn = true;
    EXPECT_EQ(upload("Riff", true), Stage::Form);
    EXPECT_TRUE(uploader.failure().endsWith(service.url)) << qPrintable(uploader.failure());
    EXPECT_TRUE(pages.isEmpty());
    // With the setting unchanged, the try before this one named the full address, and this one
    // goes there.
    EXPECT_EQ(upload("Riff", true), Stage::InBrowser);
    EXPECT_TRUE(page().toString().startsWith(service.url + "/oauth/authorize"));
}

TEST_F(Upload, isNoSuccessWithoutAWholeReplyAndALink) {
    ScriptedServer server;
    setText(kAudioShareHost, server.url());
    secrets[server.url() + "AudioShareToken"] = "token";
    std::filesystem::resize_file(file, 100);
    server.reply(200, "<html>Welcome to the hotel</html>");
    server.reply(201, R"({"permalink_url": "file:///etc/passwd"})");
    server.reply(500, R"({"permalink_url": "https://example.org/1"})");
    server.reply(201, R"({"permalink_url": "https://example.org/1"}   )");
    // Two of the three spaces go, so the JSON is still whole and the loss shows only in the
    // reply's length.
    server.replies.last().chop(2);
    for (int tries = 0; tries < 4; ++tries) {
        EXPECT_EQ(upload("Riff", true), Stage::Form) << tries;
        EXPECT_FALSE(uploader.failure().isEmpty());
    }
    // No reply is left for this fifth request, so the upload is still under way when it is
    // cancelled.
    uploader.upload("Riff", true);
    ASSERT_TRUE(eventually([&] { return server.requests.size() == 5; }));
    uploader.cancel();
    EXPECT_EQ(uploader.stage(), Stage::Form);
    std::filesystem::resize_file(file, (100 << 20) + 1);
    EXPECT_EQ(upload("Riff", true), Stage::Form);
    EXPECT_TRUE(told.isNull());
}

TEST(ImageUpload, postsAJpegAndNeedsExactlyOneOfEachLink) {
    ScriptedServer server;
    setText("ImageService.Host", server.url());
    secretSettings().set("ImageService.Key", "KEY12345");
    HttpClient http;
    QImage image(16, 8, QImage::Format_RGB32);
    image.fill(Qt::red);
    const QByteArray big = "<image_link>i?a&amp;b</image_link>",
                     small = "<thumb_link>t</thumb_link>";
    const std::tuple<int, QByteArray, const char*> cases[] = {
        {200, "<r xmlns='urn:x'><links>" + big + "</links>" + small + "</r>", "i?a&b t"},
        {200, "<r>" + big + big + small + "</r>", "none"},
        {200, "<r>" + big + "</r>", "none"},
        {200, "not XML", "none"},
        {500, "<r>" + big + small + "</r>", "none"},
    };
    for (const auto& [status, body, expected] : cases) {
        server.reply(status, body);
        QString got;
        // The temporary ImageShackApi is gone before the reply is handled, so the request must not
        // depend on it.
        ImageShackApi(http).uploadImageToImageShack(image, &server, [&](const auto& links) {
            // A reply without links gives none, because an empty text means that no reply has come
            // yet.
            got = links ? links->image_link + ' ' + links->thumb_link : QString("none");
        });
        ASSERT_TRUE(eventually([&] { return !got.isEmpty(); }));
        EXPECT_EQ(got, expected) << body.toStdString();
    }
    // Python drops the request line and parses the rest as a mail with two parts. After the marker
    // ff db come two length bytes and one for the table's number, so 3:67 cuts out its 64 steps.
    const std::filesystem::path request = tempHome.path / "request";
    ASSERT_TRUE(writeWhole(request, server.requests.first().toStdString()));
    // At the highest quality, all steps of the JPEG's quantisation table are 1.
    EXPECT_EQ(
        python("import email\nfile = open(\"" + request.string() + R"(", "rb")
print(file.readline().decode().strip())
key, picture = email.message_from_bytes(file.read()).get_payload()
name = lambda part: part.get_param("name", header="Content-Disposition")
print(name(key), key.get_payload(), name(picture), picture.get_filename(), picture.get_content_type())
print(set(picture.get_payload(decode=True).split(b"\xff\xdb")[1][3:67])))"),
        "POST /upload_api.php HTTP/1.1\nkey KEY12345 fileupload upload.jpg image/jpeg\n{1}\n");
}

}  // namespace
