#pragma once

#include <QtQml/qqmlregistration.h>

#include <QPainter>

#include "screens/theme/PaintedItem.h"

/// The picture at an address on the web. While it isn't here, the face that is computed from the
/// name. It is fetched when it is first drawn.
class CloudPicture : public PaintedItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString address MEMBER m_address NOTIFY changed)
    Q_PROPERTY(QString name MEMBER m_name NOTIFY changed)
    Q_PROPERTY(qreal radius MEMBER m_radius NOTIFY changed)

public:
    explicit CloudPicture(QQuickItem* parent = nullptr);
    void paint(QPainter* painter) override { painter->drawImage(boundingRect(), m_drawn); }

signals:
    void changed();

private:
    /// On the main thread, which paint() is not with every renderer.
    void updatePolish() override;

    QString m_address;
    QString m_name;
    qreal m_radius = 12.0;
    QImage m_drawn;
};
