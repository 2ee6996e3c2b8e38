#pragma once

#include <QtQml/qqmlregistration.h>

#include <QObject>
#include <QQmlEngine>
#include <QVariantList>
#include <functional>

#include "core/formats/json.h"

/// How pages are played.
struct IntroOptions {
    bool hideSkip = false;
    bool hideIndicator = false;
    bool shadow = true;  // a pale rim around pictures
};

/// Plays pages over the window; IntroPages.qml shows them. There is one.
class QKIntroView : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    /// Each is {file, properties} for a Loader. They stay while the last one fades.
    Q_PROPERTY(QVariantList pages MEMBER m_pages NOTIFY pagesChanged)
    Q_PROPERTY(bool hideSkip READ hideSkip NOTIFY pagesChanged)
    Q_PROPERTY(bool hideIndicator READ hideIndicator NOTIFY pagesChanged)
    Q_PROPERTY(bool playing MEMBER m_playing NOTIFY playingChanged)

public:
    static QKIntroView& sharedView();
    static QKIntroView* create(QQmlEngine*, QJSEngine*);

    /// `resources` is a list. A text in it is a picture among the program's resources, an object
    /// with "item" one of the screens' QML files, and one with "title" a described page, which may
    /// have "text", "image", "color", "titleSize" and "textSize". Anything else is skipped. Without
    /// a page nothing is shown, and `finished` is never called.
    void playIntro(const Json::Value& resources, IntroOptions options,
                   std::function<void()> finished);
    /// Plays a list of the program's resources, such as "tutorial-playlist", as the tutorial.
    void showTutorialView(const std::string& playlist);
    /// After the last page, or when the player skips.
    Q_INVOKABLE void stopIntro();

    bool hideSkip() const { return m_options.hideSkip; }
    bool hideIndicator() const { return m_options.hideIndicator; }

signals:
    void pagesChanged();
    void playingChanged();

private:
    QKIntroView() = default;

    QVariantList m_pages;
    IntroOptions m_options;
    bool m_playing = false;
    std::function<void()> m_finished;
};
