/*
 * Converts JSON to the Mustache library's own data, level by level, and renders a template file
 * with it. Each value is escaped by Qt on its way into the page.
 */
#include "screens/cloud/pages/renderTemplate.h"

#include <QFile>
#include <QJsonArray>
#include <kainjow/mustache.hpp>

#include "core/files/folders.h"

namespace {

using Data = kainjow::mustache::data;

constexpr int kMostLetters = 5000;  // laying out rich text holds up the foot switches

Data dataOf(const QJsonValue& value) {
    if (value.isObject()) {
        const QJsonObject fields = value.toObject();
        Data object;
        for (const QString& key : fields.keys()) object.set(key.toStdString(), dataOf(fields[key]));
        return object;
    }
    if (value.isArray()) {
        Data list(Data::type::list);
        for (const QJsonValue& entry : value.toArray()) list.push_back(dataOf(entry));
        return list;
    }
    // Kept as they are for the template's conditions; as text, "false" wouldn't be empty and so
    // not false.
    if (value.isBool()) return value.toBool();
    // Numbers become text as well. 0 turns into "0", which isn't empty, so the link 0 of a page's
    // first entry isn't lost.
    const QString text = value.toVariant().toString().left(kMostLetters);
    return text.isEmpty() ? Data(false) : Data(text.toStdString());
}

}  // namespace

QString renderTemplate(const QString& name, const QJsonObject& context) {
    QFile file(resourcePath() / "cloud" / (name.toStdString() + ".template.htm"));
    if (!file.open(QIODevice::ReadOnly)) return {};
    kainjow::mustache::mustache page(file.readAll().toStdString());
    // Qt's rich text doesn't know the entity for an apostrophe that the library would write.
    page.set_custom_escape([](const std::string& text) {
        return QString::fromStdString(text).toHtmlEscaped().toStdString();
    });
    return QString::fromStdString(page.render(dataOf(context)));
}
