#pragma once

#include <QObject>

class Accessory;

/// Page turners are keyboards. While they are switched on, this takes their keys from all windows,
/// unless a text is being edited.
class PageTurnerKeys : public QObject {
public:
    explicit PageTurnerKeys(Accessory& pageTurner);

private:
    bool eventFilter(QObject* receiver, QEvent* event) override;

    Accessory& m_pageTurner;
    int m_releasedKey = 0;
    quint64 m_releasedAtMs = 0;
};
