#pragma once

#include <QQuickPaintedItem>

/// An item that is painted only while it is seen. Hidden screens follow the sound, too, and with
/// each preset their pictures would hold up the next foot switch.
class PaintedItem : public QQuickPaintedItem {
protected:
    using QQuickPaintedItem::QQuickPaintedItem;

    QSGNode* updatePaintNode(QSGNode* node, UpdatePaintNodeData* data) override {
        return isVisible() ? QQuickPaintedItem::updatePaintNode(node, data) : node;
    }
    void itemChange(ItemChange change, const ItemChangeData& value) override {
        if (change == ItemVisibleHasChanged && value.boolValue) update();
        QQuickPaintedItem::itemChange(change, value);
    }
};
