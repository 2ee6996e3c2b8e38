/*
 * Turns the JSON of a preset and its users into the texts shown: age, names, picture addresses and
 * counts. Missing fields come out as empty text or 0, since the JSON getters fall back to these.
 */
#include "cloud/presets/LoftwavePreset.h"

namespace {

QString counted(qint64 count, const char* unit, bool plural) {
    return QString::number(count) + ' ' + unit + (plural ? "s" : "");
}

}  // namespace

QString timeAgoString(const QString& createdOn, const QDateTime& now) {
    // "2024-05-01 10:20:30" is read as "2024-05-01T10:20:30Z", that is, as UTC.
    const auto then =
        QDateTime::fromString(QString(createdOn).replace(' ', 'T') + 'Z', Qt::ISODate);
    if (!then.isValid()) return {};
    const QDate today = now.toUTC().date();
    int months = 12 * (today.year() - then.date().year()) + today.month() - then.date().month();
    // The calendar difference counts a month that isn't full yet. From 31 January to 1 March it is
    // 2, but two months on is 31 March, so 1 remains.
    if (then.addMonths(months) > now) --months;
    // A time ahead of `now`, as when the clocks differ, counts as 0 seconds.
    const qint64 seconds = std::max<qint64>(0, then.secsTo(now));
    const std::pair<qint64, const char*> counts[] = {{months, "month"},
                                                     {seconds / (7 * 86400), "week"},
                                                     {seconds / 86400, "day"},
                                                     {seconds / 3600, "hour"},
                                                     {seconds / 60, "minute"}};
    // The largest unit with a count above 0 wins: 10 days have no full month but 1 full week, so
    // "1 week ago".
    for (const auto& [count, unit] : counts) {
        if (count > 0) return counted(count, unit, count > 1) + " ago";
    }
    return counted(seconds, "second", seconds > 1) + " ago";
}

QString fullNameOf(const QJsonValue& user) {
    return user["userprofile"]["full_name"].toString().left(200);
}

QString pictureAddressOf(const QJsonValue& user) {
    return user["userprofile"]["profile_thumb_url"].toString();
}

QString LoftwavePreset::pictureAddress() const {
    return text("thumb_url").isEmpty() ? pictureAddressOf(creator()) : text("thumb_url");
}

QString LoftwavePreset::postInfo(const QDateTime& now) const {
    return fullNameOf(creator()) + " shared " + timeAgoString(text("created_on"), now);
}

QString LoftwavePreset::feedback() const {
    return counted(num_likes(), "like", num_likes() != 1) + "  " +
           counted(num_comments(), "comment", num_comments() != 1);
}
