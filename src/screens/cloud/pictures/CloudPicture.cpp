/*
 * Holds a finished image and paints just that. A change of property, size or visibility, or the
 * arrival of its picture, asks for a polish, in which updatePolish() draws the image anew.
 */
#include "screens/cloud/pictures/CloudPicture.h"

#include "screens/cloud/pictures/CloudPictures.h"

CloudPicture::CloudPicture(QQuickItem* parent) : PaintedItem(parent) {
    connect(this, &CloudPicture::changed, this, &QQuickItem::polish);
    for (const auto signal :
         {&QQuickItem::widthChanged, &QQuickItem::heightChanged, &QQuickItem::visibleChanged}) {
        connect(this, signal, this, &QQuickItem::polish);
    }
    connect(&CloudPictures::sharedInstance(), &CloudPictures::arrived, this,
            [this](const QString& address) {
                if (address == m_address) polish();
            });
}

void CloudPicture::updatePolish() {
    // Nothing is fetched for a hidden or empty item.
    if (!isVisible() || size().isEmpty()) return;
    m_drawn = CloudPictures::sharedInstance().draw({m_address, m_name, size(), m_radius});
    update();
}
