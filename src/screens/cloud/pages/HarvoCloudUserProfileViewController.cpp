/*
 * Shows at once what is known of a player, then asks the service for his record by his id. Without
 * an id or a connection the page stays with the fields that open() was given.
 */
#include "screens/cloud/pages/HarvoCloudUserProfileViewController.h"

#include "cloud/Cloud.h"

using Profile = HarvoCloudUserProfileViewController;

void Profile::open(const QJsonObject& user) {
    m_user = user;
    reload();
    if (isShown()) appear();
}

QString Profile::title() const { return fullNameOf(m_user); }

void Profile::appear() {
    if (idOf(m_user).isEmpty() || !isReachable()) return;
    m_cloud.api.userInfoById(idOf(m_user),
                             {newRequest(), [this](int status, const QJsonValue& user) {
                                  // After any other status the earlier fields stay.
                                  if (status == 200) m_user = user.toObject();
                                  reload();
                              }});
}

QJsonObject Profile::context() {
    QJsonObject fields = m_user;
    fields["image"] = imageOfUser(m_user, "portrait");
    return fields;
}
