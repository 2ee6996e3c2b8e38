#pragma once

#include <QtQml/qqmlregistration.h>

#include "screens/theme/PaintedItem.h"

/// A level as a row of 30 blocks, drawn again only when another number of them is lit.
class BlockMeter : public PaintedItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(qreal level READ level WRITE setLevel NOTIFY levelChanged)  // 0 to 1
    Q_PROPERTY(int lit READ lit NOTIFY levelChanged)
    Q_PROPERTY(bool isHeard MEMBER m_isHeard NOTIFY isHeardChanged)  // without that, it is grey

public:
    static constexpr int kBlocks = 30;

    explicit BlockMeter(QQuickItem* parent = nullptr) : PaintedItem(parent) {
        connect(this, &BlockMeter::isHeardChanged, this, [this] { update(); });
    }

    qreal level() const { return m_level; }
    void setLevel(qreal level);
    int lit() const;
    void paint(QPainter* painter) override;

signals:
    void levelChanged();
    void isHeardChanged();

private:
    qreal m_level = 0.0;
    bool m_isHeard = true;
};
