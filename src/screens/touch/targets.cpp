#include "screens/touch/targets.h"

#include <QQuickItem>
#include <algorithm>

namespace {

/// The toolkit's overlay covers the window while anything is drawn there, such as the value above a
/// knob, but takes no finger: a dialog has a shade of its own.
bool isTouched(const QQuickItem& item) {
    return (item.acceptTouchEvents() || item.acceptedMouseButtons()) &&
           !item.inherits("QQuickOverlay");
}

void collect(QQuickItem& item, QRectF clip, std::vector<Target>& targets) {
    if (!item.isVisible()) return;
    const QRectF seen = clip & item.mapRectToScene({0.0, 0.0, item.width(), item.height()});
    const QRectF within = item.clip() ? seen : clip;
    QList<QQuickItem*> children = item.childItems();
    std::ranges::stable_sort(children, {}, &QQuickItem::z);
    const auto front = std::ranges::lower_bound(children, 0.0, {}, &QQuickItem::z);
    for (auto child = children.end(); child != front;) collect(**--child, within, targets);
    if (isTouched(item) && !seen.isEmpty()) targets.emplace_back(&item, seen);
    for (auto child = front; child != children.begin();) collect(**--child, within, targets);
}

}  // namespace

std::vector<Target> targetsIn(const QQuickWindow& window) {
    std::vector<Target> targets;
    collect(*window.contentItem(), QRectF({}, window.size()), targets);
    return targets;
}

QQuickItem* frontTarget(const std::vector<Target>& targets, QPointF at) {
    const auto found =
        std::ranges::find_if(targets, [&](const Target& one) { return one.seen.contains(at); });
    return found == targets.end() ? nullptr : found->item.get();
}
