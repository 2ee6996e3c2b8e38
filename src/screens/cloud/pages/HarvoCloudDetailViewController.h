#pragma once

#include "cloud/presets/LoftwavePreset.h"
#include "screens/cloud/pages/CloudPage.h"

/// The page of one shared preset, with its likes and comments. Opening it lets the preset be heard.
class HarvoCloudDetailViewController : public CloudPage {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString title READ title NOTIFY changed)
    Q_PROPERTY(bool isLiked READ isLiked NOTIFY changed)
    Q_PROPERTY(bool isLoading MEMBER m_isLoading NOTIFY changed)
    Q_PROPERTY(bool isSending MEMBER m_isSending NOTIFY changed)
    // Of the player who is logged in.
    Q_PROPERTY(bool canComment READ canComment NOTIFY changed)
    /// The comment that he is writing. It outlives the page until it is sent.
    Q_PROPERTY(QString draft READ draft WRITE setDraft NOTIFY changed)
    Q_PROPERTY(QString ownName READ ownName NOTIFY changed)
    Q_PROPERTY(QString ownPicture READ ownPicture NOTIFY changed)

public:
    explicit HarvoCloudDetailViewController(QObject* parent = nullptr);

    Q_INVOKABLE void open(const QString& presetId);
    Q_INVOKABLE void like();
    /// Sends the draft.
    Q_INVOKABLE void sendComment();
    /// The player that a link of the page stands for.
    Q_INVOKABLE QJsonObject userOf(const QString& link) const {
        return m_users.value(link.toInt());
    }

    QString title() const { return cloudPreset().text("name").left(200); }
    bool isLiked() const { return cloudPreset().user_liked(); }
    bool canComment() const { return !ownUser().isEmpty(); }
    QString draft() const;
    void setDraft(const QString& text);
    QString ownName() const { return fullNameOf(ownUser()); }
    QString ownPicture() const { return pictureAddressOf(ownUser()); }

signals:
    void changed();
    /// The comment is on the page from the next rendering on.
    void commented();

private:
    void appear() override;
    QJsonObject context() override;
    /// Empty when the cache has dropped it.
    LoftwavePreset cloudPreset() const;
    const QJsonObject& ownUser() const;
    QJsonObject personOf(const QJsonValue& user);
    QJsonArray likersOf(const LoftwavePreset& preset);
    QJsonArray commentsOf(const LoftwavePreset& preset);
    void follow();
    void finishLoading(bool isWhole);

    QString m_presetId;
    QList<QJsonObject> m_users;  // by their links
    bool m_isNew = false;
    bool m_isWhole = false;
    bool m_isLoading = false;
    bool m_isSending = false;
};
