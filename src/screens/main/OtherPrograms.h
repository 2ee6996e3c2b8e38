#pragma once

#include <QtQml/qqmlregistration.h>

#include <QObject>

#include "app/MainController.h"

/// The programs that are wired to ours, in words for the top bar.
class OtherPrograms : public QObject {
    Q_OBJECT
    QML_ELEMENT
    /// "" while there is none.
    Q_PROPERTY(QString names READ names NOTIFY changed)
    /// What each takes or sends.
    Q_PROPERTY(QString description READ description NOTIFY changed)

public:
    explicit OtherPrograms(QObject* parent = nullptr);

    QString names() const;
    QString description() const;

signals:
    void changed();

private:
    std::vector<OtherProgram> m_programs;
    Registration m_tick;
};
