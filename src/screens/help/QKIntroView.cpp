#include "screens/help/QKIntroView.h"

#include <QUrl>

#include "app/help/tutorial.h"
#include "core/files/files.h"
#include "core/files/folders.h"
#include "screens/main/appTypes.h"

namespace {

QUrl pictureNamed(const Json::Value& name) {
    if (stringIn(name).empty()) return {};
    return QUrl::fromLocalFile(QString::fromStdString(resourcePath() / stringIn(name)));
}

QVariantMap page(const std::string& item, const QVariantMap& properties = {}) {
    return {{"file", QString::fromStdString(item + ".qml")}, {"properties", properties}};
}

QVariantMap describedPage(const Json::Value& description) {
    const auto text = [&](const char* key) {
        return QString::fromStdString(stringIn(member(description, key)));
    };
    QVariantMap properties = {{"title", text("title")},
                              {"text", text("text")},
                              {"image", pictureNamed(member(description, "image"))}};
    for (const char* key : {"color", "titleSize", "textSize"}) {
        if (description.isMember(key)) properties[key] = text(key);
    }
    return page("IntroPage", properties);
}

/// Empty for what is no page.
QVariantMap buildPage(const Json::Value& resource, bool shadow) {
    if (resource.isString())
        return page("IntroPicture", {{"source", pictureNamed(resource)}, {"shadow", shadow}});
    if (member(resource, "item").isString()) return page(resource["item"].asString());
    return member(resource, "title").isString() ? describedPage(resource) : QVariantMap();
}

}  // namespace

QKIntroView& QKIntroView::sharedView() {
    static QKIntroView view;
    return view;
}

QKIntroView* QKIntroView::create(QQmlEngine*, QJSEngine*) { return lentToQml(sharedView()); }

void QKIntroView::playIntro(const Json::Value& resources, IntroOptions options,
                            std::function<void()> finished) {
    QVariantList pages;
    for (const Json::Value& resource : resources.isArray() ? resources : Json::Value()) {
        if (const QVariantMap built = buildPage(resource, options.shadow); !built.isEmpty())
            pages += built;
    }
    if (pages.isEmpty()) return;
    m_pages = pages;
    m_options = options;
    m_finished = std::move(finished);
    m_playing = true;
    emit pagesChanged();
    emit playingChanged();
}

void QKIntroView::showTutorialView(const std::string& playlist) {
    const auto text = readWhole(resourcePath() / (playlist + ".json"), 1 << 20);
    const auto list = parseJson(text ? *text : "");
    if (list) playIntro(*list, {.hideSkip = true, .shadow = false}, noteTutorialFinished);
}

void QKIntroView::stopIntro() {
    if (!std::exchange(m_playing, false)) return;
    emit playingChanged();
    if (m_finished) std::exchange(m_finished, {})();
}
