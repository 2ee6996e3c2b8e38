/*
 * Carries out what a player does with shared presets: hear, store, save, like, comment on and
 * share them. The actions that need a preset's sound go through fetch(), which asks for the whole
 * record, caches it and hands its XML to a function that differs per action. Text from the service
 * passes checkedPreset() before it is played or written. Likes and comments change the cached
 * record, so that each screen showing it follows.
 */
#include "cloud/presets/presetActions.h"

#include <QJsonDocument>

#include "core/formats/json.h"
#include "engine/presets/PresetEntry.h"

namespace {

/// Hands the preset's XML to `use`.
void fetch(Cloud& cloud, const QString& id, const ActionCallback& done,
           std::function<Result<void>(const QString&)> use) {
    const auto answered = [&cloud, done, use](int status, const QJsonValue& preset) {
        cloud.account.handleLoftwaveError(status);
        if (status != 200) return done.call(false);
        // The record is cached before its XML is used, so its fields are up to date even if the
        // preset can't be played or stored.
        cloud.cache.updatePreset(preset.toObject());
        const auto used = use(preset["preset_data"].toString());
        if (!used) {
            // A record without a name gives the title "Cloud"; a long name is cut to 100
            // characters.
            emit cloud.account.alert(preset["name"].toString("Cloud").left(100),
                                     QString::fromStdString(used.error()));
        }
        done.call(bool(used));
    };
    // The caller's context goes along with the request: once it is deleted, neither `use` nor
    // `done` runs.
    cloud.api.presetById(id, {done.context, answered});
}

QString attributeOf(const XmlElement& element, const char* name) {
    return QString::fromStdString(element.attribute(name).value_or(""));
}

}  // namespace

Result<XmlDocument> checkedPreset(const Cloud& cloud, const QString& text) {
    // The cheap checks come first: well-formed XML, at least one effect, the size, and only then
    // whether the effects can be played here.
    auto document = XmlDocument::parse(text.toStdString());
    if (!document || presetElements(*document).empty()) {
        return Failure{"This is not a preset, or it has no effects."};
    }
    if (document->text().size() > kMostPresetBytes) return Failure{"This preset is too large."};
    const auto playable = readPlayablePreset(*document, cloud.effects);
    if (!playable) return Failure{playable.error()};
    return document;
}

Result<void> storeInSlot(const Cloud& cloud, const QString& text, const PresetSlot& slot) {
    const auto document = checkedPreset(cloud, text);
    if (!document) return Failure{document.error()};
    const PresetManager& presets = PresetManager::defaultManager();
    auto stored = presets.saveAsXmlDoc(*document, presets.filePathOfPresetNumber(slot));
    // Listeners are told only after the file is written, since a failed save leaves nothing new to
    // load.
    if (stored) presets.postPresetChangeNotification(slot);
    return stored;
}

void previewPreset(Cloud& cloud, const QString& id, const ActionCallback& done) {
    fetch(cloud, id, done, [&cloud](const QString& text) -> Result<void> {
        const auto checked = checkedPreset(cloud, text);
        if (!checked) return Failure{checked.error()};
        // The parsed document serves as a check only; the listener gets the text as it came.
        postNotification({"LoadPreset", "", jsonObject({{"presetData", text.toStdString()}})});
        return {};
    });
}

void loadWholePreset(Cloud& cloud, const QString& id, const ActionCallback& done) {
    // Nothing is left to do here, since fetch() has already merged the record into the cache.
    fetch(cloud, id, done, [](const QString&) { return Result<void>(); });
}

void downloadToSlot(Cloud& cloud, const QString& id, const PresetSlot& slot,
                    const ActionCallback& done) {
    fetch(cloud, id, done,
          [&cloud, slot](const QString& text) { return storeInSlot(cloud, text, slot); });
}

void savePreset(Cloud& cloud, const QString& id, const ActionCallback& done) {
    fetch(cloud, id, done, [&cloud, id](const QString& text) -> Result<void> {
        const auto document = checkedPreset(cloud, text);
        if (!document) return Failure{document.error()};
        return PresetManager::defaultManager().saveDownloaded(*document, id.toStdString());
    });
}

void likePreset(Cloud& cloud, const QString& id) {
    if (!cloud.account.loggedInCredential()) return;
    const auto record = cloud.cache.presetOfId(id);
    if (!record || record->user_liked()) return;
    const int likes = record->num_likes();
    // Shown before the service answers: 4 likes become 5 at once. The old count is kept in `likes`
    // for taking it back.
    cloud.cache.updatePreset({{"id", id}, {"user_liked", true}, {"num_likes", likes + 1}});
    const auto answered = [&cloud, record, id, likes](int status, const QJsonValue& reply) {
        cloud.account.handleLoftwaveError(status);
        // The cache was cleared meanwhile, as on a change of account. Merging now would put an
        // earlier player's like into the new records.
        if (!record->valid) return;
        // What a failure restores: with 4 likes before, the record goes back to 4 and not liked.
        QJsonObject fields{{"user_liked", false}, {"num_likes", likes}};
        if (status == 200) {
            fields = reply["preset"].toObject();
            const QJsonValue merged = fields.value("likes_list");
            // The player is added to the list from the reply, or to the cached one if the reply
            // has none.
            fields["likes_list"] = (merged.isArray() ? merged.toArray() : record->likes_list()) +
                                   QJsonObject{{"user", cloud.cache.currentUserInfo()}};
        }
        // The fields for a failure carry no id, and updatePreset() skips a record without one.
        fields["id"] = id;
        cloud.cache.updatePreset(fields);
    };
    // The account is the context, not a screen: the answer must still confirm or take back the
    // like after the player has left the page.
    cloud.api.likePreset(id, {&cloud.account, answered});
}

void sendComment(Cloud& cloud, const QString& id, const QString& text, const ActionCallback& done) {
    const bool isBlank = text.trimmed().isEmpty();
    const auto answered = [&cloud, id, text, done, isBlank](int status, const QJsonValue& comment) {
        // A service may refuse a comment without text, and nothing is wrong with the network then.
        if (!isBlank || status != 400) cloud.account.handleLoftwaveError(status);
        if (status == 401) {
            // Keeps the text and the callback for another try. `done` is called with false now,
            // and again with the result of the second try.
            cloud.account.setCompletionAction(
                done.context, [&cloud, id, text, done] { sendComment(cloud, id, text, done); });
        }
        // The draft is cleared only on success, so a comment that failed can be sent again.
        if (status == 200) cloud.draft(id).clear();
        // Looked up when the answer comes, since the cache may have been cleared while the comment
        // was on its way. Without a record there is no count to raise.
        if (const auto record = cloud.cache.presetOfId(id); record && status == 200) {
            cloud.cache.updatePreset({{"id", id},
                                      {"num_comments", record->num_comments() + 1},
                                      {"comments_list", record->comments_list() + comment}});
        }
        done.call(status == 200);
    };
    cloud.api.postPresetComment(text, id, {done.context, answered});
}

void sharePreset(Cloud& cloud, const XmlDocument& preset, const ActionCallback& done) {
    QStringList active;
    // Only effects that are switched on are named, joined by commas, as in "A,B".
    for (const XmlElement& fx : preset.root().child("Fxs").children()) {
        if (fx.isTrue("active")) active << attributeOf(fx, "descriptor");
    }
    FormFields fields = {{"preset_data", QString::fromStdString(preset.text())},
                         {"active_effects", active.join(',')},
                         {"preset_for", "harvo"}};
    for (const char* key : {"name", "description", "category"}) {
        // An attribute that the document lacks is still sent, as an empty field.
        fields.append({key, attributeOf(preset.root(), key)});
    }
    const auto answered = [&cloud, done](int status, const QJsonValue& reply) {
        // A lost connection and an ended log-in are the account's to handle. Other refusals are
        // shown with their status and the first 300 characters of the answer.
        if (status == 0 || status == 401) {
            cloud.account.handleLoftwaveError(status);
        } else if (status != 200) {
            const auto content = QJsonDocument::fromVariant(reply.toVariant());
            emit cloud.account.alert(
                "Share Preset",
                QString("Error occurred! response code: %1, content: %2")
                    .arg(status)
                    .arg(QString(content.toJson(QJsonDocument::Compact)).left(300)));
        }
        // Lists of the latest presets or of a category load again on this signal.
        if (status == 200) emit cloud.cache.presetShared();
        done.call(status == 200);
    };
    cloud.api.postNewPreset(fields, {done.context, answered});
}
