/*
 * Passes each kUpdateValueLabel notification on as the signal turned, with the label as it comes
 * and the value run through withUnits.
 */
#include "screens/main/ValueNews.h"

#include "app/valueLabel.h"
#include "app/withUnits.h"

ValueNews::ValueNews(QObject* parent) : QObject(parent) {
    m_observer = observeNotification(kUpdateValueLabel, [this](const Notification& news) {
        emit turned(QString::fromStdString(stringIn(member(news.info, "label"))),
                    withUnits(QString::fromStdString(stringIn(member(news.info, "value")))));
    });
}
