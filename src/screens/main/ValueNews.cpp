#include "screens/main/ValueNews.h"

#include "app/valueLabel.h"

ValueNews::ValueNews(QObject* parent) : QObject(parent) {
    m_observer = observeNotification(kUpdateValueLabel, [this](const Notification& news) {
        emit turned(QString::fromStdString(stringIn(member(news.info, "label"))),
                    QString::fromStdString(stringIn(member(news.info, "value"))));
    });
}
