#pragma once

#include <map>

#include "app/chain/SoundFlowController.h"
#include "app/chain/cabinetSwitch.h"

/// Other effects in the place of the selected one, to compare them by ear. Each keeps the values
/// that it was given, and what stood there first can come back as it was.
class FxTrial {
public:
    /// An effect is selected.
    explicit FxTrial(SoundFlowController& chain);

    /// False once another place is selected.
    bool isHere() const;
    /// Switched on, to be heard.
    void put(IFxDescriptor& descriptor);
    void bringBack();
    /// What the player does to the chain meanwhile is meant for the one that comes back, too.
    void followSwitch(int place, bool on);
    void followExchange(int first, int second);
    /// Something else than what would be brought back.
    bool isHeard() const;
    /// How an effect of the chain would be set then.
    FxValues chosen(CFx& fx) const;

private:
    /// The chain as it would be without the trial.
    struct Before {
        FxValues first;
        FxParts chain;
    };
    CFx& heard() const { return *m_chain.model().Fxs().At(m_place); }

    SoundFlowController& m_chain;
    int m_place;
    std::optional<Before> m_before;  // while something was put here
    std::map<IFxDescriptor*, FxValues> m_values;
};
