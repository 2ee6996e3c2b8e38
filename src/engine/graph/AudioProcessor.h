#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "core/AutoBuffer.h"
#include "engine/graph/SystemParam.h"

/// Where a block belongs in time.
struct AudioTimeStamp {
    double sampleTime = 0.0;  // frames since the start
};

struct ProcessBuffers;

namespace qk::audioprocessor {

/// A node of the tree that makes the sound.
///
/// Threads: Process runs on the audio thread, everything else on the main thread. `format` belongs
/// to the main thread; a node that needs some of it while it plays copies that to an atomic in its
/// SetFormat.
class AudioProcessor {
public:
    /// Tells whether this block has used up its time.
    class ITimeoutHandler {
    public:
        virtual ~ITimeoutHandler() = default;
        virtual bool IsTimedOut() = 0;
        virtual void IsCancelled(bool* cancelled) { *cancelled = false; }
    };

    AudioProcessor() = default;
    AudioProcessor(const AudioProcessor&) = delete;
    AudioProcessor& operator=(const AudioProcessor&) = delete;
    virtual ~AudioProcessor() = default;

    virtual void Activate();
    virtual void Deactivate();
    /// The group around this node is about to be switched off: it returns when it has faded out.
    virtual void Suspend() {}
    /// That group is on again.
    virtual void Resume() {}
    /// One block. Not 0 when the outputs were written; 0 leaves them alone, and the input counts as
    /// what this node has to say.
    virtual int Process(const ProcessBuffers& buffers) noexcept = 0;
    virtual std::string GetName() = 0;
    /// Prints this node, and what is below it, to the standard output.
    virtual void Dump(int indent);
    /// Takes up a new format, which already stands in `format`. See PushFormat.
    virtual void SetFormat(const SystemParam& /*format*/, uint32_t /*mask*/) {}

    /// How every caller gives a node its format.
    void PushFormat(const SystemParam& newFormat, uint32_t mask) {
        format = newFormat;
        SetFormat(format, mask);
    }

    /// Calls `listener` after every Activate and Deactivate, also when nothing changed. Owners are
    /// called in the order of their addresses; no listener may add or remove one of the same node.
    void AddActiveStatusListener(const std::function<void()>& listener, void* owner);
    /// False when the owner had none.
    bool RemoveActiveStatusListeners(void* owner);
    void NotifyActiveStatusChanged();

    std::atomic<bool> active = false;
    SystemParam format;

private:
    std::map<void*, std::vector<std::function<void()>>, std::less<>> m_listeners;
};

}  // namespace qk::audioprocessor

/// What a node works on during one call. All channels have as many frames as the first input.
struct ProcessBuffers {
    int32_t channels = 0;  // at most kMaxChannels
    AutoBuffer* inputs = nullptr;
    AutoBuffer* outputs = nullptr;  // a node sizes what it writes
    const AudioTimeStamp* timeStamp = nullptr;
    qk::audioprocessor::AudioProcessor::ITimeoutHandler* timeoutHandler = nullptr;
    AutoBuffer* sideChainInputs = nullptr;  // the chain's own input, or null

    int32_t frames() const noexcept { return inputs[0].size; }
};

inline constexpr int32_t kMaxChannels = 8;
