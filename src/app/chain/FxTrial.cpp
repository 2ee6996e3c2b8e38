#include "app/chain/FxTrial.h"

#include "app/chain/cabinetSwitch.h"
#include "core/text/formatWide.h"

namespace {

void switchTo(CFx& fx, bool isOn) {
    if (fx.active != isOn) SoundFlowController::toggleFx(fx);
}

}  // namespace

FxTrial::FxTrial(SoundFlowController& chain)
    : m_chain(chain), m_heard(chain.selectedFx()), m_first(chain.valuesOf(*m_heard)) {
    const CFx* cabinet = cabinetBehind(chain.model().Fxs(), chain.placeOf(*m_heard));
    m_wasCabinetOn = cabinet && cabinet->active;
}

void FxTrial::put(IFxDescriptor& descriptor) {
    if (!isHere()) return;
    m_hasTried = true;
    IFxDescriptor& old = *m_heard->GetDescriptor();
    if (&old == &descriptor) return switchTo(*m_heard, true);
    if (!m_chain.isFree(descriptor)) return;
    m_values[&old] = m_chain.valuesOf(*m_heard);
    replace(descriptor, true, CabinetSwitch::Follows);
}

void FxTrial::bringBack() {
    const FxState& first = m_first.now;
    const std::string id = toUtf8(first.descriptor->GetId());
    if (!isHere() || !m_hasTried || !m_chain.model().Manager().FindDescriptor(id)) return;
    if (m_heard->GetDescriptor() != first.descriptor) {
        m_values[first.descriptor] = m_first;
        replace(*first.descriptor, first.isOn, CabinetSwitch::Stays);
    }
    switchTo(*m_heard, first.isOn);
    CFx* const cabinet = cabinetBehind(m_chain.model().Fxs(), m_chain.placeOf(*m_heard));
    if (cabinet) m_wasCabinetOn ? cabinet->ActivateFx() : cabinet->Deactivate();
    m_heard->SetTrim(first.trim);  // it made up for the cabinet of the trial
}

void FxTrial::replace(IFxDescriptor& descriptor, bool isOn, CabinetSwitch cabinet) {
    const auto kept = m_values.find(&descriptor);
    m_chain.replaceFx(m_chain.placeOf(*m_heard), descriptor, isOn, cabinet,
                      kept == m_values.end() ? nullptr : &kept->second);
    m_heard = m_chain.selectedFx();
}
