#pragma once

#include <QJsonObject>

/// Fills the Mustache template NAME.template.htm from the resources' folder "cloud". Templates use
/// double braces only, so every value comes out as text. An empty text counts as false. Without
/// the template the result is empty.
QString renderTemplate(const QString& name, const QJsonObject& context);
