/*
 * Keeps the ids of one list and fetches its pages in order. Each way of loading ends in request(),
 * which drops the request under way, sets the flags anew and asks for the page after the last one
 * received. receive() puts the records into the cache, adds the ids and reports the change.
 * Account changes, newly shared presets and a service that is back start the list again from its
 * first page.
 */
#include "cloud/presets/SharedPresetPages.h"

SharedPresetPages::SharedPresetPages(Cloud& cloud) : m_cloud(cloud) {
    // Queued, since building a request may itself find that the account has changed.
    connect(
        &cloud.cache, &HarvoCloudBufferingManager::cleared, this,
        [this] { show(m_type, m_argument); }, Qt::QueuedConnection);
    connect(&cloud.cache, &HarvoCloudBufferingManager::presetShared, this, [this] {
        if (m_type == Type::Latest || m_type == Type::Category) loadDataFromPage0();
    });
    connect(&cloud.reachability, &HarvoApiReachability::changed, this, [this] {
        if (m_cloud.reachability.isHarvoApiReachable()) loadDataFromPage0();
    });
}

void SharedPresetPages::show(Type type, const QString& argument) {
    m_type = type;
    m_argument = argument;
    // The old rows belong to another list or account, so they go at once; a plain reload keeps
    // them until the new ones are there.
    m_ids.clear();
    loadDataFromPage0();
}

void SharedPresetPages::loadDataFromPage0() {
    m_pages = 0;
    m_hasMore = true;
    request();
}

void SharedPresetPages::loadNextPageData() {
    if (!m_loading && m_hasMore) request();
}

void SharedPresetPages::setPaused(bool paused) {
    m_paused = paused;
    // Pausing during a load calls request() to drop that page and mark it as postponed. Resuming
    // asks for the same page again, since m_pages hasn't moved, and does nothing if nothing was
    // missed.
    if (paused ? m_loading : m_postponed) request();
}

void SharedPresetPages::request() {
    // Runs even when nothing will be sent, so that a late answer for an earlier list can't reach
    // receive().
    m_request = std::make_unique<QObject>();
    m_postponed = m_paused;
    m_failed = false;
    m_loading = !m_paused && m_type != Type::None && m_cloud.reachability.isHarvoApiReachable();
    const CloudCallback done{m_request.get(), [this](int status, const QJsonValue& result) {
                                 receive(status, result["presets"].toArray());
                             }};
    const int page = m_pages + 1;
    HarvoApiImpl& api = m_cloud.api;
    // clang-format off
    switch (m_loading ? m_type : Type::None) {
        case Type::None:         break;
        case Type::Latest:       api.sharedPresetsOfPage(page, done); break;
        case Type::Popular:      api.popularPresetsOfPage(page, done); break;
        case Type::Featured:     api.featuredPresetsOfPage(page, done); break;
        case Type::FeaturedList: api.featuredPresetsOfPage(page, m_argument, done); break;
        case Type::Category:     api.sharedPresetsOfPage(page, m_argument, done); break;
        case Type::Search:       api.search(m_argument, page, done); break;
    }
    // clang-format on
    emit changed();
}

void SharedPresetPages::receive(int status, const QJsonArray& presets) {
    if (status == 200) {
        // The records come before the ids, so that a listener finds each listed preset in the
        // cache.
        m_cloud.cache.updatePresets(presets);
        if (m_pages++ == 0) m_ids.clear();
        for (const QJsonValue& preset : presets) {
            if (const QString id = idOf(preset); !id.isEmpty()) m_ids << id;
        }
        // A full page suggests another. If the last page is exactly full, one more request brings
        // an empty page and ends the list.
        m_hasMore = presets.size() >= HarvoApiImpl::kPageSize;
        if (m_pages == 1) emit reloaded();
    } else if (status != 0) {
        m_cloud.account.handleLoftwaveError(status);
    }
    m_loading = false;
    m_failed = status != 200;
    emit changed();
}
