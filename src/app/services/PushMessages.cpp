#include "app/services/PushMessages.h"

#include "app/desktop/openInBrowser.h"
#include "core/AppPreference.h"
#include "core/text/numbers.h"

QUrl PushMessages::linkOf(const PushMessage& message) {
    const std::string text = stringIn(member(message.additionalData, "url"));
    const QUrl url(QString::fromStdString(text), QUrl::StrictMode);
    return isWebPage(url) ? url : QUrl();
}

void PushMessages::show(const PushMessage& message) {
    shown.call(message);
    log("Push_display", message);
    const Json::Value& index = member(message.additionalData, "index");
    if (!index.isNull()) {
        AppPreference::setIntValue(toInt(numberIn(index)), "main.news.lastIndex");
    }
}

void PushMessages::answer(const PushMessage& message, bool isView) {
    const QUrl link = linkOf(message);
    if (!link.isValid()) return;
    if (isView) openInBrowser(link);
    log(isView ? "Push_viewUrl" : "Push_skipUrl", message);
}
