/*
 * Loads the featured lists and turns them into plain maps for QML. appear() calls loadData() until
 * a load has succeeded, and receive() takes the outcome. The old lists are replaced only by a
 * reply with status 200, so a failed reload leaves them in view.
 */
#include "screens/cloud/lists/HarvoCloudFeaturedPresetCategoryTableViewController.h"

#include "cloud/Cloud.h"
#include "screens/cloud/pictures/CloudPictures.h"

using Featured = HarvoCloudFeaturedPresetCategoryTableViewController;

void Featured::appear() {
    if (!m_isDataLoaded || m_isLoading) loadData();  // a request ends when the view goes
}

void Featured::loadData() {
    CloudPictures::sharedInstance().forgetFailures();
    // If the service can't be reached, no request goes out and the list counts as neither loading
    // nor failed.
    m_isLoading = isReachable();
    m_hasFailed = false;
    if (m_isLoading) {
        m_cloud.api.featuredPresetLists({newRequest(), [this](int status, const QJsonValue& reply) {
                                             receive(status,
                                                     reply["featured_preset_list"].toArray());
                                         }});
    }
    emit changed();
}

void Featured::receive(int status, const QJsonArray& lists) {
    m_isLoading = false;
    m_hasFailed = status != 200;
    if (status == 200) {
        m_lists.clear();
        for (const QJsonValue& list : lists) {
            // A list without an id is left out.
            if (idOf(list).isEmpty()) continue;
            m_lists << QVariantMap{{"id", idOf(list)},
                                   {"title", list["title"].toString().left(200)},
                                   {"picture", list["thumb_url"].toString()}};
        }
        m_isDataLoaded = true;
        m_lastUpdatedDate = QDateTime::currentDateTime();
        emit listsChanged();
    } else if (status != 0) {
        // Other errors go to the account as well; status 0 only sets m_hasFailed.
        m_cloud.account.handleLoftwaveError(status);
    }
    emit changed();
}
