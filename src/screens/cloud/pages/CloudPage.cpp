/*
 * Turns a page's template and data into rich text, at most once for changes that come together. A
 * new look, being shown and an arriving picture all start the same single-shot timer, and its
 * timeout renders the page if it is shown. While context() builds the fields, imageOf() notes the
 * addresses used, so that a picture renders only the pages that asked for it.
 */
#include "screens/cloud/pages/CloudPage.h"

#include <QQmlEngine>

#include "cloud/presets/LoftwavePreset.h"
#include "screens/cloud/pages/renderTemplate.h"
#include "screens/cloud/pictures/CloudTileProvider.h"

namespace {
constexpr int kPicturePauseMs = 100;  // pictures come in bursts
}

CloudPage::CloudPage(QString templateName, QObject* parent)
    : CloudView(parent), m_templateName(std::move(templateName)) {
    m_soon.setSingleShot(true);
    m_soon.callOnTimeout(this, &CloudPage::render);
    connect(this, &CloudPage::lookChanged, this, &CloudPage::reload);
    connect(this, &CloudView::shownChanged, this, &CloudPage::reload);
    connect(&CloudPictures::sharedInstance(), &CloudPictures::arrived, this,
            [this](const QString& address) {
                // A running timer isn't started again, as a steady stream of pictures would put
                // the rendering off each time.
                if (m_pictures.contains(address) && !m_soon.isActive()) {
                    m_soon.start(kPicturePauseMs);
                }
            });
}

// Zero waits only for the event loop, and cuts short a pause that runs for pictures.
void CloudPage::reload() { m_soon.start(0); }

void CloudPage::render() {
    if (!isShown()) return;
    if (QQmlEngine* const engine = qmlEngine(this)) CloudTileProvider::addTo(*engine);
    QJsonObject fields = context();
    fields["look"] = QJsonObject::fromVariantMap(m_look);
    m_html = renderTemplate(m_templateName, fields);
    emit rendered();
}

QString CloudPage::imageOf(const QString& address, const QString& name, const char* sideName) {
    const double side = m_look.value(sideName).toDouble();
    m_pictures << address;
    return CloudTileProvider::sourceOf({address, name.left(200), {side, side}, side / 6.0});
}

QString CloudPage::imageOfUser(const QJsonValue& user, const char* sideName) {
    return imageOf(pictureAddressOf(user), fullNameOf(user), sideName);
}
