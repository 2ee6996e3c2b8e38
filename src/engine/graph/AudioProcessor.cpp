/*
 * Switches a node on or off and then calls its listeners, which are grouped by owner so that one
 * call removes all of an owner's. The flag is set first, so a listener reads the new state.
 */
#include "engine/graph/AudioProcessor.h"

#include "core/standardOutput.h"

namespace qk::audioprocessor {

void AudioProcessor::Activate() {
    active = true;
    NotifyActiveStatusChanged();
}

void AudioProcessor::Deactivate() {
    active = false;
    NotifyActiveStatusChanged();
}

void AudioProcessor::Dump(int indent) {
    // The field width makes the indent: 2 gives four spaces.
    printOut("\n%*s(%c)%s ", 2 * indent, "", active ? '+' : '-', GetName().c_str());
}

void AudioProcessor::AddActiveStatusListener(const std::function<void()>& listener, void* owner) {
    m_listeners[owner].push_back(listener);
}

bool AudioProcessor::RemoveActiveStatusListeners(void* owner) { return m_listeners.erase(owner); }

void AudioProcessor::NotifyActiveStatusChanged() {
    for (const auto& [owner, listeners] : m_listeners) {
        for (const auto& listener : listeners) listener();
    }
}

}  // namespace qk::audioprocessor
