#include "app/ContentSwitcher.h"

#include "core/AppPreference.h"
#include "core/debugOutput.h"

namespace {
constexpr char kInitContentId[] = "Main.InitContentId";
}

void ContentSwitcher::switchToId(int id) {
    if (id == kTunerScreen && m_current->id != id) {
        m_beforeTuner = m_current->id;
        if (m_home != id) m_homeBeforeTuner = m_home;
    }
    show(id);
}

void ContentSwitcher::closeTuner() {
    if (m_current->id != kTunerScreen) return;
    setHome(m_homeBeforeTuner);
    show(m_beforeTuner);
}

void ContentSwitcher::show(int id) {
    const ContentScreen* screen = contentScreen(id);
    if (!screen) return debugOutput(__FILE__, __LINE__, "there is no screen %d", id);
    if (screen->visit == Visit::Stays) setHome(id);
    if (screen == m_current) return;
    m_current = screen;
    changed.call();
}

void ContentSwitcher::setHome(int id) {
    m_home = id;
    AppPreference::setIntValue(id, kInitContentId);
}

void ContentSwitcher::restore() {
    switchToId(AppPreference::intValueOf(kInitContentId, kChainScreen));
}
