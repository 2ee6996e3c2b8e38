#pragma once

#include "app/contentScreens.h"
#include "core/events/Observers.h"

/// Knows which screen fills the window. Main thread.
class ContentSwitcher {
public:
    /// An id that no screen has changes nothing.
    void switchToId(int id);
    /// To the screen where the last run ended.
    void restore();
    /// From a screen that is only visited to the one before it.
    void goBack() { show(m_home); }
    /// To the screen where it was opened; nothing while another is shown.
    void closeTuner();

    const ContentScreen& current() const { return *m_current; }

    Observers<> changed;

private:
    void show(int id);
    void setHome(int id);

    const ContentScreen* m_current = contentScreen(kChainScreen);
    int m_home = kChainScreen;
    int m_beforeTuner = kChainScreen;
    int m_homeBeforeTuner = kChainScreen;
};
