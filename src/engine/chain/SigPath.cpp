/*
 * Keeps a selection over the chain's effects and tells observers when it is set. It observes its
 * own chain, so a removal or replacement drops a selected effect that is no longer there, without
 * a notification; Clear sends one afterwards.
 */
#include "engine/chain/SigPath.h"

#include <algorithm>

namespace {

bool isAmp(const CFx& fx) {
    IFxCategory* category = fx.GetDescriptor()->GetCategory();
    return category && (category->IsAmpCategory() || category->GetName() == L"AMP");
}

}  // namespace

SigPath::SigPath() {
    m_fxs.Activate();
    m_fxs.addObserver(this);
}

SigPath::~SigPath() {
    RemoveAll();
    m_fxs.removeObserver(this);
}

void SigPath::SetSelectedFx(CFx* fx, int reason) {
    // Choosing the current effect again overrides the caller's reason, and the observers are
    // called all the same.
    if (fx == m_selected) reason = kSelectedAgain;
    m_selected = fx;
    notify(&ISigPathObserver::OnSelectedFxChanged, reason);
}

void SigPath::Clear() {
    RemoveAll();
    SetSelectedFx(nullptr, kSelectedByEngine);
}

void SigPath::RemoveAll() {
    while (m_fxs.Count() > 0) m_fxs.Remove(m_fxs.Count() - 1);
}

void SigPath::SelectDefaultFx() {
    if (m_selected || m_fxs.Count() == 0) return;
    for (int i = m_fxs.Count(); i-- > 0;) {
        if (isAmp(*m_fxs.At(i))) return SetSelectedFx(m_fxs.At(i), kSelectedByEngine);
    }
    SetSelectedFx(m_fxs.At(0), kSelectedByEngine);
}

void SigPath::CheckSelection() {
    const auto& fxs = m_fxs.items();
    if (std::ranges::find(fxs, m_selected) == fxs.end()) m_selected = nullptr;
}
