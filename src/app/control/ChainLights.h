#pragma once

#include <QTimer>

#include "engine/chain/CFxs.h"

class SoundFlowController;

/// Keeps the lights of stage buttons and foot switches true: after every switch, load or edit of
/// the chain it announces what the getter of each toggle says. Main thread.
class ChainLights : private IFxObserver {
public:
    explicit ChainLights(SoundFlowController& chain);
    ~ChainLights() override;

private:
    void follow();
    void OnFxActiveStateChanged(CFx*) override { m_soon.start(); }

    CFxs& m_fxs;
    std::vector<CFx*> m_watched;
    QTimer m_soon;  // when the edit is whole
};
