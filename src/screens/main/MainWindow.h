#pragma once

#include <QQuickView>
#include <optional>

#include "core/events/notifications.h"
#include "screens/dialogs/popups.h"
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
    void fitFrame();
    void uncoverScreen();
    void followState(Qt::WindowState state);

    bool m_minimised = false;
    TapLaw m_tapLaw{*this};
    int m_covered;  // the screen below what is open
    std::optional<PopupsAside> m_aside;
    Registration m_screens, m_tuner;
};
