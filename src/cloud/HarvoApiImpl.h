#pragma once

#include <QJsonObject>
#include <optional>

#include "cloud/http/ConnectionFault.h"

inline constexpr char kCloudServiceHost[] = "Cloud.ServiceHost";

struct CloudCredential {
    QString username;
    QString password;
    QString fullname;
};

/// Who gets the answer to an operation. Once `context` has gone, nobody does.
struct CloudCallback {
    QObject* context;
    /// The HTTP status, or 0 when no reply came or a 200 wasn't what the operation expects.
    std::function<void(int status, const QJsonValue& result)> call;
};

/// The "id" of a preset, user or list as text, whether it came as a number or not. Empty if none.
QString idOf(const QJsonValue& object);

/// The wire protocol of the preset service. An operation that needs a credential does nothing
/// without one. Reading operations ask again while the service answers 503. Main thread.
class HarvoApiImpl : public QObject {
    Q_OBJECT

public:
    using Done = const CloudCallback&;
    static constexpr int kPageSize = 25;

    /// As the player typed it; empty when no service is set.
    static QString hostSetting();
    static Result<QUrl> address() { return serviceAddress(hostSetting()); }

    HttpClient http;
    /// Asked for each request.
    std::function<std::optional<CloudCredential>()> credential = [] { return std::nullopt; };

    // The result is a user.
    void signupWithData(const FormFields& data, Done done);
    void signInWithUsername(const QString& username, const QString& password, Done done);
    void userInfo(Done done);
    void userInfoById(const QString& id, Done done);

    // The result is {"presets": [...]}. Pages count from 1.
    void featuredPresetsOfPage(int page, Done done);
    void featuredPresetsOfPage(int page, const QString& listId, Done done);
    void popularPresetsOfPage(int page, Done done) { popularPresetsOfPage(page, kPageSize, done); }
    void popularPresetsOfPage(int page, int pageSize, Done done);
    void sharedPresetsOfPage(int page, Done done);
    void sharedPresetsOfPage(int page, const QString& category, Done done);
    void search(const QString& keyword, int page, Done done);

    /// {"featured_preset_list": [...]}
    void featuredPresetLists(Done done);
    /// {"search_keywords": [...]}
    void searchKeywords(Done done);

    void presetById(const QString& id, Done done);
    void postNewPreset(const FormFields& preset, Done done);
    void postPresetComment(const QString& text, const QString& presetId, Done done);
    void likePreset(const QString& id, Done done);
    void postUserImage(const QByteArray& jpeg, Done done);

    /// That of the last request.
    const ConnectionFault& connectionFault() const { return m_fault; }

signals:
    /// A request got no reply.
    void unanswered();
    /// The service no longer accepts this credential, which was not given but stored. Whoever keeps
    /// it drops it. What a guest may ask is asked again; all else ends with the status 401.
    void refused(const CloudCredential& credential);

private:
    struct Operation;
    void getPage(const QByteArray& path, int page, int pageSize, Done done);
    void send(const Operation& operation, Done done, int pauseMs = 200);
    void finish(const Operation& operation, Done done, const HttpReply& reply);

    ConnectionFault m_fault;
};
