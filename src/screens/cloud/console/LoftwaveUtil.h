#pragma once

#include <QJsonArray>
#include <QJsonObject>
#include <functional>
#include <map>

/// The two directions of the bridge to the console's page.
struct LoftwaveUtil {
    /// Returns its reply, or nothing.
    using Command = std::function<std::optional<QJsonObject>(const QJsonObject& param)>;

    /// A message is {"command", "param"}, or a text for the log. Parameters are never logged: they
    /// may hold a password.
    std::optional<QJsonObject> webViewReceiveFromJavascript(const QString& json) const;
    /// A call of a function of the page's "Loftwave". As JSON, no argument can break out of it.
    static QString statement(const char* function, const QJsonArray& arguments = {});

    std::map<QString, Command> commands;
};
