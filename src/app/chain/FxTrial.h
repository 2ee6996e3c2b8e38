#pragma once

#include <map>

#include "app/chain/SoundFlowController.h"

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
    /// These two have changed places.
    void follow(int first, int second);
    /// Something else than what would be brought back.
    bool isHeard() const;
    /// How an effect of the chain would be set then.
    FxValues chosen(CFx& fx) const;

private:
    CFx& heard() const { return *m_chain.model().Fxs().At(m_place); }

    SoundFlowController& m_chain;
    int m_place;
    std::map<int, FxValues> m_before;  // how the places were that the trial has changed
    std::map<IFxDescriptor*, FxValues> m_values;
};
