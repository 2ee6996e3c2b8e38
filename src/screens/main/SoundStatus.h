#pragma once

#include <QtQml/qqmlregistration.h>

#include <QObject>

#include "app/MainController.h"

/// The output as top bar and stage show it, and what is wrong with the sound.
class SoundStatus : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(qreal volume READ volume NOTIFY volumeChanged)  // 0 to 1
    Q_PROPERTY(QString volumeText READ volumeText NOTIFY volumeChanged)
    Q_PROPERTY(qreal level MEMBER m_level NOTIFY levelChanged)  // 0 to 1
    Q_PROPERTY(int cpuPercent MEMBER m_cpuPercent NOTIFY cpuPercentChanged)
    /// Why there is no sound; "" when there is.
    Q_PROPERTY(QString trouble MEMBER m_trouble NOTIFY troubleChanged)
    /// What is wrong, in a word or two such as "No input"; "" if nothing is.
    Q_PROPERTY(QString sign MEMBER m_sign NOTIFY signChanged)
    /// Of a device that plays: why nothing is heard, or nothing comes in.
    Q_PROPERTY(QString unwiredReason MEMBER m_unwiredReason NOTIFY signChanged)
    /// Whether the output leads anywhere.
    Q_PROPERTY(bool isHeard MEMBER m_isHeard NOTIFY signChanged)
    /// By the player, on the stage.
    Q_PROPERTY(bool muted READ isMuted WRITE setMuted NOTIFY signChanged)

public:
    explicit SoundStatus(QObject* parent = nullptr);

    Q_INVOKABLE void setVolume(qreal value);
    /// Whether there is a sound card that a guitar can be plugged into.
    Q_INVOKABLE bool hasInput() const;
    /// Why an interface that is plugged in doesn't play; "" otherwise.
    Q_INVOKABLE QString whyNoInterface() const {
        return QString::fromStdString(m_controller.engine.audioIO().whyNoInterface());
    }
    /// What the player can choose in the settings to stay with it; "" if that doesn't help.
    Q_INVOKABLE QString deviceToKeep() const {
        return QString::fromStdString(m_controller.engine.audioIO().deviceToKeep());
    }
    /// The microphone is heard, although it may howl.
    Q_INVOKABLE void playAnyway() { m_controller.engine.mainModel().PlayAnyway(); }
    qreal volume() const { return m_controller.volume.value(); }
    QString volumeText() const { return QString::fromStdString(m_controller.volume.text()); }
    bool isMuted() const { return m_controller.engine.mainModel().IsOutputMuted(); }
    void setMuted(bool muted) {
        m_controller.engine.mainModel().SetOutputMuted(muted);
        emit signChanged();
    }

signals:
    void volumeChanged();
    void levelChanged();
    void cpuPercentChanged();
    void troubleChanged();
    void signChanged();
    /// The player has touched the sign, and wants to know more.
    void asked();

private:
    void refresh();

    MainController& m_controller = mainController();
    qreal m_level = 0.0;
    int m_cpuPercent = 0;
    QString m_trouble;
    QString m_sign;
    QString m_unwiredReason;
    bool m_isHeard = true;
    std::vector<Registration> m_observers;
};
