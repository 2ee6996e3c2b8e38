/*
 * Fetches keywords when the page appears and offers them as numbered links. loadSearchKeywords()
 * replaces the list, context() gives each keyword its index as the link, and keywordOf() turns the
 * link back into the keyword.
 */
#include "screens/cloud/pages/HarvoCloudSearchViewController.h"

#include "cloud/Cloud.h"
#include "cloud/presets/categories.h"

namespace {
using Search = HarvoCloudSearchViewController;
constexpr int kMostKeywords = 100;
}  // namespace

QStringList Search::categoryList() const {
    return {kPresetCategories.begin(), kPresetCategories.end()};
}

void Search::appear() {
    if (!isReachable()) return;
    m_cloud.api.searchKeywords({newRequest(), [this](int status, const QJsonValue& reply) {
                                    // Status 0 matches neither branch: nothing is reported, and
                                    // the keywords so far stay.
                                    if (status == 200) {
                                        loadSearchKeywords(reply["search_keywords"].toArray());
                                    } else if (status != 0) {
                                        m_cloud.account.handleLoftwaveError(status);
                                    }
                                }});
}

void Search::loadSearchKeywords(const QJsonArray& entries) {
    m_keywords.clear();
    for (const QJsonValue& entry : entries) {
        const QString keyword = entry["keyword"].toString().left(200);
        if (!keyword.isEmpty() && m_keywords.size() < kMostKeywords) m_keywords << keyword;
    }
    reload();
}

QJsonObject Search::context() {
    QJsonArray keywords;
    for (const QString& keyword : m_keywords) {
        // The size is read before the keyword is added, so the links count from 0 just like
        // m_keywords.
        keywords << QJsonObject{{"keyword", keyword}, {"link", keywords.size()}};
    }
    return {{"search_keywords", keywords}, {"has_keywords", !keywords.isEmpty()}};
}
