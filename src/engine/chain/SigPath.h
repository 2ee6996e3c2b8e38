#pragma once

#include "engine/chain/CFxs.h"
#include "engine/chain/Treadles.h"

/// Why another effect is selected.
enum SelectionReason { kTapped = 0, kSelectedByEngine = 1, kSelectedAgain = 3 };

class ISigPathObserver : public IObserver {
public:
    virtual void OnSelectedFxChanged(int /*reason*/) {}
};

/// The chain, and which of its effects the player looks at.
class SigPath : public IVectorObserver<qk::audioprocessor::AudioProcessor*>,
                public Observable<ISigPathObserver> {
public:
    SigPath();
    ~SigPath() override;

    CFxs& Fxs() noexcept { return m_fxs; }

    CFx* SelectedFx() const noexcept { return m_selected; }
    void SetSelectedFx(CFx* fx, int reason);
    /// Takes all effects out, the last one first.
    void Clear();
    /// The last amp, or the first effect when there is none; nothing when an effect is selected.
    void SelectDefaultFx();

    // A selected effect that leaves the chain is forgotten before it dies.
    void OnItemReplaced(int, qk::audioprocessor::AudioProcessor*) override { CheckSelection(); }
    void OnItemRemoved(int, qk::audioprocessor::AudioProcessor*) override { CheckSelection(); }

    Treadles treadles{m_fxs};

protected:
    void RemoveAll();

private:
    void CheckSelection();

    CFxs m_fxs;
    CFx* m_selected = nullptr;
};
