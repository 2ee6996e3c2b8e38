/*
 * Describes a call to the service as an Operation, from which send() builds the request: address,
 * query or form, and log-in. Its reply handler repeats reads on 503 and reports a refused log-in
 * on 401; other replies go through explain() to finish(), which checks the JSON and calls `done`.
 * Status 0 there means no usable answer. `done.context` goes along through the steps, pauses
 * included.
 */
#include "cloud/HarvoApiImpl.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QTimer>

#include "core/AppPreference.h"

namespace {

constexpr int kLongestPauseMs = 30'000;

// What a 200 must bring: an object, an object with an id, the same but perhaps inside an array, or
// an array.
enum class Shape { Object, Record, User, List };

/// Qt takes "." and ".." for steps in the path, even encoded. With a space they are words.
QByteArray below(const char* path, const QString& segment) {
    const bool isStep = segment == "." || segment == "..";
    // A slash in the segment is encoded, too, and can't add a step: "a/b" becomes "a%2Fb/", and
    // ".." becomes "..%20/".
    return path + QUrl::toPercentEncoding(isStep ? segment + ' ' : segment) + '/';
}

QJsonValue parsed(const QByteArray& body) {
    const auto document = QJsonDocument::fromJson(body);
    if (document.isArray()) return document.array();
    // Text that isn't JSON ends as null, which fits no shape.
    return document.isObject() ? document.object() : QJsonValue();
}

bool fits(const QJsonValue& value, Shape shape) {
    if (shape == Shape::List) return value.isArray();
    // A value that isn't an object has no id either, so this one test covers both.
    return shape == Shape::Object ? value.isObject() : !idOf(value).isEmpty();
}

}  // namespace

// `given` is a log-in that the call brings along in place of the stored one. `listKey` is the name
// under which finish() wraps the answer.
struct HarvoApiImpl::Operation {
    QByteArray verb;
    QByteArray path;
    FormFields fields = {};
    Shape shape = Shape::Object;
    const char* listKey = nullptr;
    bool needsCredential = false;
    std::optional<CloudCredential> given = {};
};

QString idOf(const QJsonValue& object) {
    const QJsonValue id = object["id"];
    // The service's number 42 and text "42" become the same id. A missing id becomes an empty
    // text, which fits() rejects.
    return id.isDouble() ? QString::number(id.toInteger()) : id.toString();
}

QString HarvoApiImpl::hostSetting() {
    const std::string host =
        AppPreference::stringValueOf(kCloudServiceHost, VOXARI_CLOUD_SERVICE_HOST);
    return QString::fromStdString(host).trimmed();
}

void HarvoApiImpl::send(const Operation& operation, Done done, int pauseMs) {
    const auto user = operation.given ? operation.given : credential();
    // Nothing is sent then, and `done` isn't called. Whoever waits for an answer must know
    // beforehand that there is a log-in.
    if (operation.needsCredential && !user) return;
    const auto base = address();
    // Goes through the event loop, so `done` never runs inside the caller's own call.
    if (!base) return QTimer::singleShot(0, done.context, [done] { done.call(0, {}); });

    const bool reads = operation.verb == "GET";
    const QByteArray form = formEncoded(operation.fields);
    // A read carries its fields in the address, other verbs as a form in the body.
    const QByteArray query = reads && !form.isEmpty() ? '?' + form : QByteArray();
    QNetworkRequest request(
        QUrl::fromEncoded(base->toEncoded() + "/api/" + operation.path + query));
    if (!reads) request.setRawHeader("Content-Type", "application/x-www-form-urlencoded");
    if (user) {
        request.setRawHeader("Authorization", basicAuthorization(user->username, user->password));
    }
    // Captures copies, because the operation is usually a temporary of the caller and gone when
    // the reply comes.
    http.send(operation.verb, request, form, done.context, [=, this](const HttpReply& reply) {
        // A password that was given is sent once: the host may be another after a pause.
        if (reply.status == 503 && reads && !operation.given) {
            // Only reads are repeated, as a second PUT could store something twice. The pause
            // doubles up to the limit: 8000, 16000, 30000, 30000. The number of tries has no
            // limit; deleting the context ends them.
            return QTimer::singleShot(pauseMs, done.context, [=, this] {
                send(operation, done, std::min(2 * pauseMs, kLongestPauseMs));
            });
        }
        if (reply.status == 401 && user && !operation.given) {
            // Comes before the repeat, which asks for the stored log-in again. A listener must
            // have dropped the refused one by then, or the same request goes out once more. What
            // needs a log-in isn't repeated, and `done` gets the 401.
            emit refused(*user);
            if (!operation.needsCredential) return send(operation, done);
        }
        explain(reply, *base, http, done.context, [=, this](const ConnectionFault& fault) {
            // Set before finish(), so that it already belongs to this reply when `done` runs.
            m_fault = fault;
            finish(operation, done, reply);
        });
    });
}

void HarvoApiImpl::finish(const Operation& operation, Done done, const HttpReply& reply) {
    if (reply.status == 0) emit unanswered();
    QJsonValue value = parsed(reply.body);
    // An empty array gives an undefined value here, which then fails the test for an id.
    if (operation.shape == Shape::User && value.isArray()) value = value.toArray().at(0);
    // A 200 with the wrong content counts as no answer, so at 200 `done` can rely on the shape.
    // Other statuses pass with whatever body they have.
    if (reply.status == 200 && !fits(value, operation.shape)) return done.call(0, {});
    // An array [a, b] arrives as {"presets": [a, b]}, so that receivers of lists get an object,
    // too.
    if (operation.listKey && !value.isNull()) value = QJsonObject{{operation.listKey, value}};
    done.call(reply.status, value);
}

void HarvoApiImpl::getPage(const QByteArray& path, int page, int pageSize, Done done) {
    // Page 2 with 20 records asks for "?page=2&page_size=20".
    const FormFields query = {{"page", QString::number(page)},
                              {"page_size", QString::number(pageSize)}};
    send({"GET", path, query, Shape::List, "presets"}, done);
}

void HarvoApiImpl::signupWithData(const FormFields& data, Done done) {
    send({"PUT", "user/", data, Shape::User}, done);
}

void HarvoApiImpl::signInWithUsername(const QString& username, const QString& password, Done done) {
    const CloudCredential given{username, password, {}};
    // As the log-in is given, a wrong password reaches `done` as 401 without `refused`, and a 503
    // isn't repeated.
    send({.verb = "GET", .path = "user/", .shape = Shape::User, .given = given}, done);
}

void HarvoApiImpl::userInfo(Done done) {
    send({.verb = "GET", .path = "user/", .shape = Shape::User, .needsCredential = true}, done);
}

void HarvoApiImpl::userInfoById(const QString& id, Done done) {
    // The id chooses whose record comes; the log-in sent is still the player's own.
    send({.verb = "GET", .path = below("user/", id), .shape = Shape::User, .needsCredential = true},
         done);
}

void HarvoApiImpl::featuredPresetsOfPage(int page, Done done) {
    getPage("featured_preset/", page, kPageSize, done);
}

void HarvoApiImpl::featuredPresetsOfPage(int page, const QString& listId, Done done) {
    getPage(below("featured_preset/", listId), page, kPageSize, done);
}

void HarvoApiImpl::popularPresetsOfPage(int page, int pageSize, Done done) {
    getPage("popular_preset/", page, pageSize, done);
}

void HarvoApiImpl::sharedPresetsOfPage(int page, Done done) {
    getPage("preset/", page, kPageSize, done);
}

void HarvoApiImpl::sharedPresetsOfPage(int page, const QString& category, Done done) {
    getPage(below("preset_category/", category), page, kPageSize, done);
}

void HarvoApiImpl::search(const QString& keyword, int page, Done done) {
    // The keyword is a step of the path and not a query field, so it has to go through below().
    getPage(below("preset_search/", keyword), page, kPageSize, done);
}

void HarvoApiImpl::featuredPresetLists(Done done) {
    send({"GET", "featured_preset_list/", {}, Shape::List, "featured_preset_list"}, done);
}

void HarvoApiImpl::searchKeywords(Done done) {
    send({"GET", "search_keyword/", {}, Shape::List, "search_keywords"}, done);
}

void HarvoApiImpl::presetById(const QString& id, Done done) {
    // As a Record, an answer without an id counts as failed even at 200.
    send({"GET", below("preset/", id), {}, Shape::Record}, done);
}

void HarvoApiImpl::postNewPreset(const FormFields& preset, Done done) {
    // The shape stays Object, so a 200 needs no id in its answer.
    send({.verb = "PUT", .path = "save_preset/", .fields = preset, .needsCredential = true}, done);
}

void HarvoApiImpl::postPresetComment(const QString& text, const QString& presetId, Done done) {
    const FormFields body = {{"comment_text", text}, {"preset_id", presetId}};
    send({.verb = "PUT", .path = "preset_comment/", .fields = body, .needsCredential = true}, done);
}

void HarvoApiImpl::likePreset(const QString& id, Done done) {
    const FormFields body = {{"preset_id", id}};
    send({.verb = "PUT", .path = "preset_like/", .fields = body, .needsCredential = true}, done);
}

void HarvoApiImpl::postUserImage(const QByteArray& jpeg, Done done) {
    const QByteArray base64 = jpeg.toBase64();
    QByteArrayList lines;
    // mid() shortens the last line by itself. 100 bytes make 136 characters, in lines of 64, 64
    // and 8, with no line break after the last.
    for (qsizetype at = 0; at < base64.size(); at += 64) lines << base64.mid(at, 64);
    const FormFields body = {{"imagedata", QString::fromLatin1(lines.join("\r\n"))}};
    send({.verb = "PUT", .path = "user_image/", .fields = body, .needsCredential = true}, done);
}
