/*
 * Shows one preset out of the cache and keeps the page in step with it. open() and appear() start
 * the loading, the cache signals what has come or changed, and follow() then renders the page and
 * updates the properties. The record isn't kept here but looked up by m_presetId each time.
 * Building the fields also fills m_users, from which userOf() answers for the links.
 */
#include "screens/cloud/pages/HarvoCloudDetailViewController.h"

#include "cloud/presets/presetActions.h"
#include "effects/registry.h"
#include "screens/cloud/browser/logCloudEvent.h"

namespace {

using Detail = HarvoCloudDetailViewController;

// The latest are shown. Laying out rich text holds up the foot switches.
constexpr qsizetype kMostLikers = 24;
constexpr qsizetype kMostComments = 200;

/// The names that effects have here, in place of their keys. Unknown ones are left out.
QString effectNames(const QString& descriptors) {
    QStringList names;
    for (const QString& descriptor : descriptors.left(4000).split(',')) {
        if (const auto* effect = findEffect(descriptor.toStdString())) {
            names << effect->name;
        }
    }
    return names.join(", ");
}

}  // namespace

Detail::HarvoCloudDetailViewController(QObject* parent)
    : CloudPage("HarvoCloudPresetDetailView", parent) {
    using Cache = HarvoCloudBufferingManager;
    connect(&m_cloud.cache, &Cache::userInfoChanged, this, &Detail::follow);
    // A log-in or log-out drops the record. Queued, since building a request may be what finds out.
    const auto loadAgain = [this] {
        m_isWhole = false;
        if (isShown()) appear();
    };
    connect(&m_cloud.cache, &Cache::cleared, this, loadAgain, Qt::QueuedConnection);
    connect(&m_cloud.cache, &Cache::presetUpdated, this, [this](const QString& id) {
        if (id == m_presetId) follow();
    });
}

void Detail::follow() {
    reload();
    emit changed();
}

LoftwavePreset Detail::cloudPreset() const {
    const auto record = m_cloud.cache.presetOfId(m_presetId);
    return record ? *record : LoftwavePreset();
}

const QJsonObject& Detail::ownUser() const { return m_cloud.cache.currentUserInfo(); }

void Detail::open(const QString& presetId) {
    m_presetId = presetId;
    m_isNew = true;
    m_isWhole = false;
    if (isShown()) appear();
}

/// A player who comes back has a sound of his own by now: what was cut short isn't previewed.
void Detail::appear() {
    if (m_presetId.isEmpty() || m_isWhole) return;
    const ActionCallback done{newRequest(), [this](bool isWhole) { finishLoading(isWhole); }};
    // A preset just opened is previewed in any case; one that was shown before is loaded again
    // only if the service can be reached.
    m_isLoading = m_isNew || isReachable();
    // Cleared with the first use, so that appearing again takes the other branch.
    if (std::exchange(m_isNew, false)) {
        logCloudEvent("Loftwave_LoadSinglePreset", m_presetId);
        previewPreset(m_cloud, m_presetId, done);
    } else if (m_isLoading) {
        loadWholePreset(m_cloud, m_presetId, done);
    }
    // Shows at once what the cache already holds, and tells of the new m_isLoading, before the
    // request is answered.
    follow();
}

void Detail::finishLoading(bool isWhole) {
    // After a failure this stays false, so the next appear() tries again.
    m_isWhole = isWhole;
    m_isLoading = false;
    emit changed();
}

void Detail::like() { likePreset(m_cloud, m_presetId); }

QString Detail::draft() const { return m_cloud.draft(m_presetId); }
void Detail::setDraft(const QString& text) { m_cloud.draft(m_presetId) = text; }

void Detail::sendComment() {
    // One at a time: a second call before the answer could send the same draft twice.
    if (m_isSending || !m_cloud.account.loggedInCredential()) return;
    m_isSending = true;
    emit changed();
    // The comment goes out, and a failure is told, also when the page is left meanwhile.
    ::sendComment(m_cloud, m_presetId, draft(),
                  {&m_cloud.account, [page = QPointer(this)](bool sent) {
                       // The callback is tied to the account and can outlive the page, whose
                       // QPointer is null by then.
                       if (!page) return;
                       page->m_isSending = false;
                       emit page->changed();
                       if (sent) emit page->commented();
                   }});
}

QJsonObject Detail::personOf(const QJsonValue& user) {
    // The link is the index in this list, so the entry has to be added before the size is read.
    // context() clears the list and takes the author first: he has link 0, and likers and comment
    // writers follow.
    m_users << user.toObject();
    return {{"full_name", fullNameOf(user)},
            {"image", imageOfUser(user, "avatar")},
            {"link", m_users.size() - 1}};
}

/// The player is among them as soon as he likes it, before the service has answered.
QJsonArray Detail::likersOf(const LoftwavePreset& preset) {
    QList<QJsonValue> users;
    for (const QJsonValue& like : preset.likes_list()) {
        // His own entry is left out here and decided by user_liked() below. If the record lists
        // players 7 and 9, he is 9 and has just taken his like back, only 7 remains. Without a
        // log-in all entries stay.
        if (!canComment() || idOf(like["user"]) != idOf(ownUser())) users << like["user"];
    }
    // Added at the end, where the cut to the latest can't drop him.
    if (preset.user_liked() && canComment()) users << ownUser();
    QJsonArray likers;
    // The minimum is needed because last() mustn't be asked for more than there are. Of 30 likers
    // the first 6 are dropped.
    for (const QJsonValue& user : users.last(std::min(users.size(), kMostLikers))) {
        likers << personOf(user);
    }
    return likers;
}

QJsonArray Detail::commentsOf(const LoftwavePreset& preset) {
    const QJsonArray all = preset.comments_list();
    const QDateTime now = QDateTime::currentDateTimeUtc();
    QJsonArray comments;
    // Of 250 comments those from index 50 to 249 are shown; up to 200 it begins at 0.
    for (qsizetype at = std::max<qsizetype>(0, all.size() - kMostComments); at < all.size(); ++at) {
        const QJsonValue comment = all[at];
        comments << QJsonObject{{"person", personOf(comment["user"])},
                                {"comment_text", comment["comment_text"].toString()},
                                {"age", timeAgoString(comment["created_on"].toString(), now)}};
    }
    return comments;
}

QJsonObject Detail::context() {
    const LoftwavePreset preset = cloudPreset();
    m_users.clear();
    QJsonObject fields = preset.presetData;
    // Taken out of the copy only. Left in, it would be converted for the template at every
    // rendering.
    fields.remove("preset_data");
    fields["image"] = imageOf(preset.pictureAddress(), preset.text("name"), "portrait");
    fields["author"] = personOf(preset.creator());
    fields["age"] = timeAgoString(preset.text("created_on"), QDateTime::currentDateTimeUtc());
    fields["feedback"] = preset.feedback();
    fields["effects"] = effectNames(preset.text("active_effects"));
    fields["likes_list"] = likersOf(preset);
    fields["has_likes"] = !fields["likes_list"].toArray().isEmpty();
    fields["comments_list"] = commentsOf(preset);
    fields["has_comments"] = !preset.comments_list().isEmpty();
    // Compares the whole list, not the one above, which has been cut already and never exceeds the
    // limit.
    fields["has_older_comments"] = preset.comments_list().size() > kMostComments;
    return fields;
}
