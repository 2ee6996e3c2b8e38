/*
 * Decides anew which effects run per channel when the list changes, or once after a batch of
 * edits, and spares amp packs from deletion.
 */
#include "engine/chain/CFxs.h"

void CFxs::Exchange(int first, int second) {
    for (const int place : {first, second}) At(place)->Clear();
    SerialAudioProcessorGroup::Exchange(first, second);
}

void CFxs::OnListChanged() {
    if (!m_editing) ArrangeChannels();
}

void CFxs::EndEdits() {
    m_editing = false;
    ArrangeChannels();
}

void CFxs::ArrangeChannels() {
    bool stereo = false;
    for (CFx& fx : *this) {
        // Set before its own width counts: mono, stereo, mono give 1, 1, 2.
        fx.SetChannels(stereo ? 2 : 1);
        stereo = stereo || fx.IsStereo();
    }
}

void CFxs::discard(qk::audioprocessor::AudioProcessor* fx) {
    if (!IsKept(static_cast<CFx&>(*fx))) SerialAudioProcessorGroup::discard(fx);
}
