#pragma once

#include "engine/chain/CFx.h"
#include "engine/graph/AudioProcessorGroup.h"

/// The effects that the player hears, in their order. It owns them, except for amp packs.
///
/// The chain has two channels. An effect for one runs once, and its result is copied, as long as
/// none before it has two channels of its own; whether that one is on doesn't matter, so that
/// switching never rebuilds anything.
class CFxs : public qk::audioprocessor::SerialAudioProcessorGroup {
public:
    CFxs() { ownsItems = true; }

    std::string GetName() override { return "CFxs"; }
    /// Both effects start afresh.
    void Exchange(int first, int second) override;

    int Count() const noexcept { return static_cast<int>(items().size()); }
    CFx* At(int index) const noexcept {
        return static_cast<CFx*>(items()[static_cast<std::size_t>(index)]);
    }

    /// For `for (CFx& fx : chain)`. Nothing in such a loop may edit the chain.
    struct Iterator {
        std::vector<qk::audioprocessor::AudioProcessor*>::const_iterator at;

        CFx& operator*() const noexcept { return static_cast<CFx&>(**at); }
        void operator++() noexcept { ++at; }
        bool operator==(const Iterator&) const = default;
    };
    Iterator begin() const noexcept { return {items().begin()}; }
    Iterator end() const noexcept { return {items().end()}; }

    /// Whether the effect belongs to its descriptor and outlives its place in the chain.
    static bool IsKept(const CFx& fx) { return fx.GetDescriptor()->GetTypeName() == L"OlvexAmp"; }

    /// Between the two, edits decide nothing about channels: the last one counts.
    void BeginEdits() noexcept { m_editing = true; }
    void EndEdits();

protected:
    void OnListChanged() override;
    void discard(qk::audioprocessor::AudioProcessor* fx) override;

private:
    void ArrangeChannels();

    bool m_editing = false;
};
