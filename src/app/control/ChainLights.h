#pragma once

#include <QTimer>

#include "engine/chain/CFxs.h"

class SoundFlowController;

/// Keeps the lights of stage buttons and foot switches true: after every switch, load or edit of
/// the chain it announces what the getter of each toggle says. Main thread.
class ChainLights : private IFxObserver,
                    private IVectorObserver<qk::audioprocessor::AudioProcessor*> {
public:
    explicit ChainLights(SoundFlowController& chain);
    ~ChainLights() override;

private:
    using Item = qk::audioprocessor::AudioProcessor*;
    void OnItemReplaced(int place, Item fx) override;
    void OnItemInserted(int place, Item fx) override;
    void OnItemRemoved(int place, Item fx) override;
    void OnItemsExchanged(int first, int second) override;
    void OnFxActiveStateChanged(CFx*) override { m_soon.start(); }

    CFxs& m_fxs;
    std::vector<CFx*> m_watched;  // in the order of the chain
    QTimer m_soon;                // when the edit is whole
};
