#pragma once

#include "app/ListModel.h"
#include "screens/cloud/browser/CloudView.h"

/// The downloaded presets, by name. A tap plays one. It needs neither account nor connection.
class HarvoCloudMyPresetsTableViewController : public CloudView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QObject* list READ list CONSTANT)
    Q_PROPERTY(bool isEmpty READ isEmpty NOTIFY changed)

public:
    explicit HarvoCloudMyPresetsTableViewController(QObject* parent = nullptr);

    /// Of the preset that was tapped last. Returns why it wasn't written; empty if it was.
    Q_INVOKABLE QString assignToBank(int slot, const QString& bank);

    QObject* list() { return &m_list; }
    bool isEmpty() const { return m_list.count() == 0; }

signals:
    void changed();

private:
    void appear() override;

    ListModel m_list;
    std::string m_selectedPath;
};
