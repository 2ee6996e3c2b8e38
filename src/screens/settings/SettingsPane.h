#pragma once

#include <QtQml/qqmlregistration.h>

#include <QAbstractListModel>
#include <memory>

#include "app/settings/QKSettingsController.h"
#include "core/events/Observers.h"

/// The rows of one pane of settings for a list. Each is a "cell" with all that SettingsCell has.
class SettingsPane : public QAbstractListModel {
    Q_OBJECT
    QML_ELEMENT
    /// The name of the description file; "" for no rows.
    Q_PROPERTY(QString file READ file WRITE setFile NOTIFY fileChanged)
    Q_PROPERTY(QString title READ title NOTIFY fileChanged)

public:
    enum Kind {
        Group = SettingsRow::Group,
        Switch = SettingsRow::Switch,
        Slider = SettingsRow::Slider,
        Text = SettingsRow::Text,
        Masked = SettingsRow::Masked,
        Choice = SettingsRow::Choice,
        Button = SettingsRow::Button,
        Info = SettingsRow::Info,
        Page = SettingsRow::Page,
    };
    Q_ENUM(Kind)

    explicit SettingsPane(QObject* parent = nullptr);

    int rowCount(const QModelIndex& parent = {}) const override;
    QVariant data(const QModelIndex& at, int role) const override;
    QHash<int, QByteArray> roleNames() const override { return {{Qt::UserRole, "cell"}}; }

    QString file() const;
    void setFile(const QString& file);
    QString title() const;

    /// See QKSettingsController.
    Q_INVOKABLE void edit(int row, const QVariant& to);
    Q_INVOKABLE void tap(int row);
    /// Shows what has changed by itself since: the sound card, a log-in.
    Q_INVOKABLE void refresh();

signals:
    void fileChanged();

private:
    ptrdiff_t describedRow(int shown) const;

    std::unique_ptr<QKSettingsController> m_controller;
    std::vector<SettingsCell> m_cells;  // as the list shows them
    Registration m_settings;
};
