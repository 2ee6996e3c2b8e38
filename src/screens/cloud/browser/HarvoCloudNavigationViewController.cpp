/*
 * Decides which tabs are offered and selected, depending on whether somebody is logged in, and
 * keeps the view in step with account and service. appear() is where account and host are read
 * anew; isMember() and the tabs rest on the name it stored. It runs when the browser is shown,
 * when the account changes and when the service returns, the latter two only while in sight.
 */
#include "screens/cloud/browser/HarvoCloudNavigationViewController.h"

#include "cloud/Cloud.h"
#include "screens/cloud/pictures/CloudPictures.h"

namespace {

using Browser = HarvoCloudNavigationViewController;

struct TabRow {
    Browser::Tab id;
    const char* text;
    const char* icon;
    bool isForGuests;
};
// clang-format off
constexpr TabRow kTabs[] = {
    {Browser::Latest,     "Latest",     "",       false},
    {Browser::Featured,   "Featured",   "",       true},
    {Browser::Popular,    "Popular",    "",       false},
    {Browser::Search,     "Search",     "search", false},
    {Browser::Downloaded, "Downloaded", "",       true},
};
// clang-format on

}  // namespace

Browser::HarvoCloudNavigationViewController(QObject* parent) : CloudView(parent) {
    // Queued, since asking for the credential may itself find that the account has changed.
    connect(
        &m_cloud.account, &HarvoRegistrationManager::changed, this,
        [this] {
            // Out of sight nothing is lost: appear() runs when the browser is shown again.
            if (isShown()) appear();
        },
        Qt::QueuedConnection);
    connect(&m_cloud.reachability, &HarvoApiReachability::changed, this, &Browser::changed);
    // setShown() emits this signal before it calls appear(), so the watch has begun by then.
    connect(this, &CloudView::shownChanged, this,
            [this] { m_cloud.reachability.setWatched(isShown()); });
}

Browser::~HarvoCloudNavigationViewController() {
    // No signal tells of the end of a visible browser, so the watch is stopped here.
    if (isShown()) m_cloud.reachability.setWatched(false);
}

void Browser::appear() {
    const auto& credential = m_cloud.account.loggedInCredential();
    const QString username = credential ? credential->username : QString();
    const QString host = HarvoApiImpl::hostSetting();
    if (username != m_username || host != m_host) {
        // Stored before the signal, because tabs() is read in answer to it and asks isMember().
        m_username = username;
        m_host = host;
        emit accountChanged();
    }
    if (m_cloud.cache.currentUserInfo().isEmpty()) m_cloud.account.loadUserInfo();
    // Pictures that failed earlier get another chance each time.
    CloudPictures::sharedInstance().forgetFailures();
    emit changed();
}

QString Browser::addressFault() const {
    const auto address = HarvoApiImpl::address();
    return address ? QString() : QString::fromStdString(address.error());
}

QVariantList Browser::tabs() const {
    QVariantList offered;
    for (const TabRow& tab : kTabs) {
        // A guest gets Featured and Downloaded, a member all five, in the order of the table and
        // not of the ids.
        if (!isMember() && !tab.isForGuests) continue;
        offered << QVariantMap{{"id", int(tab.id)}, {"text", tab.text}, {"icon", tab.icon}};
    }
    return offered;
}

void Browser::switchToId(int id) {
    const auto* const tab = std::ranges::find(kTabs, id, &TabRow::id);
    // Member and guest each keep a tab of their own, so logging in or out never selects one that
    // isn't offered.
    if (tab == std::end(kTabs) || (!isMember() && !tab->isForGuests)) return;
    (isMember() ? m_memberTab : m_guestTab) = id;
    emit changed();
}

void Browser::hideIntroView() {
    m_introHidden = true;
    emit changed();
}
