#pragma once

#include <QtQml/qqmlregistration.h>

#include <QObject>
#include <vector>

#include "app/MainController.h"

/// Messages from the makers, for dialogs.
class PushNews : public QObject {
    Q_OBJECT
    QML_ELEMENT

public:
    explicit PushNews(QObject* parent = nullptr);

    /// The dialog has been closed, by "View" or without.
    Q_INVOKABLE void answer(int message, bool isView);

signals:
    void shown(int message, const QString& title, const QString& text, bool hasLink);

private:
    PushMessages& m_push = mainController().push;
    std::vector<PushMessage> m_messages;
    Registration m_observer;
};
