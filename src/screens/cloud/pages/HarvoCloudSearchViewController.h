#pragma once

#include <QStringList>

#include "screens/cloud/pages/CloudPage.h"

/// What the search offers to choose from: the categories, and a page of popular keywords.
class HarvoCloudSearchViewController : public CloudPage {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QStringList categoryList READ categoryList CONSTANT)

public:
    explicit HarvoCloudSearchViewController(QObject* parent = nullptr)
        : CloudPage("HarvoCloudSearchKeywords", parent) {}

    QStringList categoryList() const;
    /// The keyword that a link of the page stands for.
    Q_INVOKABLE QString keywordOf(const QString& link) const {
        return m_keywords.value(link.toInt());
    }

private:
    void appear() override;
    QJsonObject context() override;
    void loadSearchKeywords(const QJsonArray& entries);

    QStringList m_keywords;
};
