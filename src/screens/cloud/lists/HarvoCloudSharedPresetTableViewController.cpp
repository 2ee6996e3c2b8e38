/*
 * Connects the pages of shared presets with the rows that QML shows. show() and loadData() only
 * tell m_pages what to load; its signals then update the date and the rows. Loading is tied to
 * visibility, as the pages are paused whenever the view is hidden.
 */
#include "screens/cloud/lists/HarvoCloudSharedPresetTableViewController.h"

#include "cloud/presets/presetActions.h"
#include "screens/cloud/pictures/CloudPictures.h"

namespace {

using List = HarvoCloudSharedPresetTableViewController;
using Type = SharedPresetPages::Type;

// The name must match exactly: "latest" gives None.
Type typeNamed(const QString& name) {
    constexpr std::pair<const char*, Type> kTypes[] = {
        {"Latest", Type::Latest},     {"Popular", Type::Popular},
        {"Featured", Type::Featured}, {"FeaturedList", Type::FeaturedList},
        {"Category", Type::Category}, {"Search", Type::Search}};
    for (const auto& [text, type] : kTypes) {
        if (name == text) return type;
    }
    return Type::None;
}

}  // namespace

List::HarvoCloudSharedPresetTableViewController(QObject* parent) : CloudList(parent) {
    // Starts paused, because shownChanged reports only later changes.
    m_pages.setPaused(true);
    connect(this, &CloudView::shownChanged, this, [this] { m_pages.setPaused(!isShown()); });
    connect(&m_pages, &SharedPresetPages::reloaded, this,
            [this] { m_lastUpdatedDate = QDateTime::currentDateTime(); });
    connect(&m_pages, &SharedPresetPages::changed, this, [this] {
        // The rows are brought up to date before changed is emitted, so its receivers find the new
        // ones.
        m_rows.show(m_pages.presetArray());
        emit changed();
    });
}

void List::appear() {
    m_rows.updateAges();
    // Loads by itself only after a failure that left nothing to show; otherwise the rows stay and
    // just their ages are renewed.
    if (hasFailed() && m_pages.presetArray().isEmpty()) loadData();
}

void List::show(const QString& loadDataType, const QString& loadDataArgument) {
    m_pages.show(typeNamed(loadDataType), loadDataArgument);
}

void List::loadData() {
    CloudPictures::sharedInstance().forgetFailures();
    m_pages.loadDataFromPage0();
}

void List::like(const QString& presetId) { likePreset(m_cloud, presetId); }
