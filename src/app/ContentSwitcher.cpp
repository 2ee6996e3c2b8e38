#include "app/ContentSwitcher.h"

#include "core/AppPreference.h"
#include "core/debugOutput.h"

namespace {
constexpr char kInitContentId[] = "Main.InitContentId";
}

void ContentSwitcher::switchToId(int id) {
    const ContentScreen* screen = contentScreen(id);
    if (!screen) return debugOutput(__FILE__, __LINE__, "there is no screen %d", id);
    if (screen->visit == Visit::Stays) {
        m_home = id;
        AppPreference::setIntValue(id, kInitContentId);
    }
    if (screen == m_current) return;
    m_current = screen;
    changed.call();
}

void ContentSwitcher::restore() {
    switchToId(AppPreference::intValueOf(kInitContentId, kChainScreen));
}
