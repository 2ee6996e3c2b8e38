#pragma once

#include <QQuickView>

#include "screens/touch/TapLaw.h"

/// The one window, on the screen once it is made.
class MainWindow : public QQuickView {
public:
    MainWindow();

    /// Before all others, also out of the minimised state.
    void bringUp();

protected:
    void closeEvent(QCloseEvent* event) override;

private:
    void fitScreen();
    void followState(Qt::WindowState state);

    bool m_minimised = false;
    TapLaw m_tapLaw{*this};
};
