#include "app/chain/FxTrial.h"

#include "app/chain/cabinetSwitch.h"
#include "core/text/formatWide.h"

namespace {

std::string idOf(IFxDescriptor& descriptor) { return toUtf8(descriptor.GetId()); }

void switchTo(CFx& fx, bool isOn) {
    if (fx.active != isOn) SoundFlowController::toggleFx(fx);
}

}  // namespace

FxTrial::FxTrial(SoundFlowController& chain)
    : m_chain(chain),
      m_heard(chain.selectedFx()),
      m_first(idOf(*m_heard->GetDescriptor())),
      m_firstValues(chain.valuesOf(*m_heard)),
      m_wasOn(m_heard->active) {
    const CFx* cabinet = cabinetBehind(chain.model().Fxs(), chain.placeOf(*m_heard));
    m_wasCabinetOn = cabinet && cabinet->active;
}

void FxTrial::put(IFxDescriptor& descriptor) {
    if (!isHere()) return;
    m_hasTried = true;
    IFxDescriptor& old = *m_heard->GetDescriptor();
    if (&old == &descriptor) return switchTo(*m_heard, true);
    if (!m_chain.isFree(descriptor)) return;
    m_values[idOf(old)] = m_chain.valuesOf(*m_heard);
    replace(descriptor, true, CabinetSwitch::Follows);
}

void FxTrial::bringBack() {
    IFxDescriptor* const first = m_chain.model().Manager().FindDescriptor(m_first);
    if (!isHere() || !first || !m_hasTried) return;
    if (m_heard->GetDescriptor() != first) {
        m_values[m_first] = m_firstValues;
        replace(*first, m_wasOn, CabinetSwitch::Stays);
    }
    switchTo(*m_heard, m_wasOn);
    CFx* const cabinet = cabinetBehind(m_chain.model().Fxs(), m_chain.placeOf(*m_heard));
    if (cabinet) m_wasCabinetOn ? cabinet->ActivateFx() : cabinet->Deactivate();
    m_heard->SetTrim(m_firstValues.trim);  // it made up for the cabinet of the trial
}

void FxTrial::replace(IFxDescriptor& descriptor, bool isOn, CabinetSwitch cabinet) {
    const auto kept = m_values.find(idOf(descriptor));
    m_chain.replaceFx(m_chain.placeOf(*m_heard), descriptor, isOn, cabinet,
                      kept == m_values.end() ? nullptr : &kept->second);
    m_heard = m_chain.selectedFx();
}
