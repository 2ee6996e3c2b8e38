#pragma once

#include <QQuickView>

#include "screens/touch/SecondTap.h"

/// The one window, on the screen once it is made.
class MainWindow : public QQuickView {
public:
    MainWindow();

protected:
    void closeEvent(QCloseEvent* event) override;

private:
    void fitScreen();
    void followState(Qt::WindowState state);

    bool m_minimised = false;
    SecondTap m_secondTap{*this};
};
