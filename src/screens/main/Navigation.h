#pragma once

#include <QtQml/qqmlregistration.h>

#include <QObject>
#include <QVariantList>

#include "app/MainController.h"

/// Which screen is shown, and the way to others: Navigation.show(Navigation.Presets).
class Navigation : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(int current READ current NOTIFY changed)
    /// Whose place in the rail is lit.
    Q_PROPERTY(int place READ place NOTIFY changed)
    /// The screen covers rail and top bar.
    Q_PROPERTY(bool isWhole READ isWhole NOTIFY changed)
    /// {id, name, icon, isWhole, file} of all.
    Q_PROPERTY(QVariantList screens READ screens CONSTANT)

public:
    enum Screen {
        Chain = kChainScreen,
        Song = kSongScreen,
        Looper = kLooperScreen,
        Tracks = kTracksScreen,
        Tuner = kTunerScreen,
        Presets = kPresetsScreen,
        Cloud = kCloudScreen,
        Live = kLiveScreen,
        Settings = kSettingsScreen,
    };
    Q_ENUM(Screen)

    explicit Navigation(QObject* parent = nullptr);

    Q_INVOKABLE void show(int id) { m_content.switchToId(id); }
    /// `section` is its description file, such as "Account".
    Q_INVOKABLE void showSettings(const QString& section) {
        show(Settings);
        emit sectionWanted(section);
    }
    /// From Cloud, Live or Settings to the screen before.
    Q_INVOKABLE void back() { m_content.goBack(); }

    int current() const { return m_content.current().id; }
    int place() const { return m_content.current().place; }
    bool isWhole() const { return m_content.current().visit == Visit::Whole; }
    QVariantList screens() const;

signals:
    void changed();
    void sectionWanted(const QString& section);

private:
    ContentSwitcher& m_content = mainController().content;
    Registration m_observer;
};
