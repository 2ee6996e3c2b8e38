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
    bool isHere() const { return m_chain.selectedFx() == m_heard; }
    /// Switched on, to be heard.
    void put(IFxDescriptor& descriptor);
    void bringBack();
    /// Something else than what would be brought back.
    bool isHeard() const;
    /// How an effect of the chain would be set then.
    FxValues chosen(CFx& fx) const;

private:
    bool canGoBack() const;
    bool isThere(const CFx* fx) const;
    void replace(IFxDescriptor& descriptor, bool isOn, CabinetSwitch cabinet);

    SoundFlowController& m_chain;
    CFx* m_heard;
    const FxValues m_first;
    std::map<IFxDescriptor*, FxValues> m_values;
    CFx* m_cabinet = nullptr;  // behind an amp that stood there first
    bool m_wasCabinetOn = false;
    CFx* m_amp = nullptr;  // in front of a cabinet that did
    float m_ampTrim = 1.0f;
    bool m_hasTried = false;
};
