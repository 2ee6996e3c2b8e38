/*
 * Finds the command that a page's message names and runs it, and for the other direction writes a
 * call as JavaScript text.
 */
#include "screens/cloud/console/LoftwaveUtil.h"

#include <QJsonDocument>

#include "core/debugOutput.h"

namespace {
// Line breaks become spaces, so a text from the page stays on one line of the log.
QByteArray forLog(const QString& text) { return text.simplified().left(200).toUtf8(); }
}  // namespace

std::optional<QJsonObject> LoftwaveUtil::webViewReceiveFromJavascript(const QString& json) const {
    // Qt parses only arrays and objects.
    const QJsonValue message = QJsonDocument::fromJson('[' + json.toUtf8() + ']')[0];
    if (message.isString()) {
        debugOutput(__FILE__, __LINE__, "[lw_console] %s", forLog(message.toString()).data());
        return {};
    }
    // Broken JSON ends up here too: it gives an empty name, which isn't among the commands.
    const QString name = message["command"].toString();
    const auto command = commands.find(name);
    if (command == commands.end()) {
        debugOutput(__FILE__, __LINE__, "[lw_error] '%s' not support", forLog(name).data());
        return {};
    }
    debugOutput(__FILE__, __LINE__, "[lw_command] %s", forLog(name).data());
    return command->second(message["param"].toObject());
}

QString LoftwaveUtil::statement(const char* function, const QJsonArray& arguments) {
    // The arguments 7, 200 and "ok" become [7,200,"ok"]; without the brackets that makes
    // Loftwave.answer(7,200,"ok").
    const QString list = QJsonDocument(arguments).toJson(QJsonDocument::Compact);
    return QString("Loftwave.") + function + '(' + list.mid(1).chopped(1) + ')';
}
