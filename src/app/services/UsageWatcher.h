#pragma once

#include <QObject>
#include <set>

#include "app/ContentSwitcher.h"
#include "app/services/OutsideServices.h"
#include "engine/chain/CFx.h"
#include "engine/chain/CFxs.h"

class PresetController;
class SoundFlowController;

/// Reports what the player does with screens, effects and presets. The tools report for themselves.
class UsageWatcher : private IFxObserver {
public:
    UsageWatcher(AnalyticsService& usage, ContentSwitcher& content, SoundFlowController& chain,
                 PresetController& presets);
    ~UsageWatcher() override;

private:
    void followScreen();
    void followEffects();
    void OnFxActiveStateChanged(CFx* fx) override;

    AnalyticsService& m_usage;
    ContentSwitcher& m_content;
    CFxs& m_chain;
    const ContentScreen* m_shown = nullptr;
    std::set<CFx*> m_followed;
    Registration m_screens;
    QObject m_connections;
};
