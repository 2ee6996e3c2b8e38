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
    /// Of a device that plays: "No input" or "No sound" while nothing is wired to it, and the
    /// reason.
    Q_PROPERTY(QString unwiredSign MEMBER m_unwiredSign NOTIFY unwiredChanged)
    Q_PROPERTY(QString unwiredReason MEMBER m_unwiredReason NOTIFY unwiredChanged)
    /// The microphone is off because it would hear the speaker.
    Q_PROPERTY(bool isInputMuted MEMBER m_isInputMuted NOTIFY inputMutedChanged)

public:
    explicit SoundStatus(QObject* parent = nullptr);

    Q_INVOKABLE void setVolume(qreal value);
    Q_INVOKABLE bool hasSoundCard() const;
    /// The microphone is heard, although it may howl.
    Q_INVOKABLE void playAnyway() { m_controller.engine.mainModel().PlayAnyway(); }
    qreal volume() const { return m_controller.volume.value(); }
    QString volumeText() const { return QString::fromStdString(m_controller.volume.text()); }

signals:
    void volumeChanged();
    void levelChanged();
    void cpuPercentChanged();
    void troubleChanged();
    void unwiredChanged();
    void inputMutedChanged();

private:
    void refresh();

    MainController& m_controller = mainController();
    qreal m_level = 0.0;
    int m_cpuPercent = 0;
    QString m_trouble;
    QString m_unwiredSign;
    QString m_unwiredReason;
    bool m_isInputMuted = false;
    std::vector<Registration> m_observers;
};
