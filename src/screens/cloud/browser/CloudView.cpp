/*
 * Ties requests to the visibility of a view: hiding it destroys their context, showing it or
 * regaining the service calls appear().
 */
#include "screens/cloud/browser/CloudView.h"

#include "app/MainController.h"
#include "cloud/Cloud.h"

CloudView::CloudView(QObject* parent) : QObject(parent), m_cloud(*mainController().cloud) {
    connect(&m_cloud.reachability, &HarvoApiReachability::changed, this, [this] {
        if (m_shown && isReachable()) appear();
    });
}

void CloudView::setShown(bool shown) {
    // The new state is stored before the signal, so listeners already read it.
    if (std::exchange(m_shown, shown) == shown) return;
    if (!shown) m_request.reset();
    emit shownChanged();
    if (shown) appear();
}

QObject* CloudView::newRequest() {
    m_request = std::make_unique<QObject>();
    return m_request.get();
}

bool CloudView::isReachable() const {
    return HarvoApiImpl::address() && m_cloud.reachability.isHarvoApiReachable();
}
