#pragma once

#include <QDateTime>
#include <QJsonArray>
#include <QJsonObject>

/// A shared preset as the service describes it. Reading a field never asks the service.
struct LoftwavePreset {
    QString presetId;
    QJsonObject presetData;
    /// False once the cache has dropped it: ask the cache again.
    bool valid = true;

    QString text(const char* key) const { return presetData[key].toString(); }
    bool user_liked() const { return presetData["user_liked"].toVariant().toBool(); }
    int num_likes() const { return presetData["num_likes"].toVariant().toInt(); }
    int num_comments() const { return presetData["num_comments"].toVariant().toInt(); }
    QJsonArray likes_list() const { return presetData["likes_list"].toArray(); }
    QJsonArray comments_list() const { return presetData["comments_list"].toArray(); }
    QJsonObject creator() const { return presetData["creator"].toObject(); }

    /// Of its own picture, else of its creator's; may be empty.
    QString pictureAddress() const;
    /// "Ada shared 2 hours ago"
    QString postInfo(const QDateTime& now) const;
    /// "1 like  0 comments"
    QString feedback() const;
};

// Of a user as the service describes him.
QString fullNameOf(const QJsonValue& user);
QString pictureAddressOf(const QJsonValue& user);

/// "3 weeks ago", of a time as the service writes it. Empty if it isn't one.
QString timeAgoString(const QString& createdOn, const QDateTime& now);
