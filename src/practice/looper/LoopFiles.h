#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "practice/disk/SampleFile.h"
#include "practice/looper/LoopSlot.h"

/// The take and its undo file while the loop plays. The undo file is the loop as it was before its
/// last layer, and whole at any time: what a crash can cost is that Undo does nothing. Without room
/// for it the take stays as it is. Disk thread.
class LoopFiles {
public:
    Result<void> open(const Take& take);
    bool isOpen() const { return m_file.has_value(); }
    void read(int packet, LoopSlot& into);
    /// A packet with another layer in it, or an undo. In the order in which they happened.
    void write(const LoopChange& change);
    /// As it lies in memory, whatever was written before.
    void replace(int packet, const LoopSlot& slot, int lastLayer);
    Result<void> result() const;
    /// Why a layer isn't written, once.
    Result<void> takeRefusal() { return std::exchange(m_refusal, {}); }
    /// The first layer that the last refusal was about.
    int refusedLayer() const { return m_refusedLayer; }
    Result<void> close();

private:
    /// What the file has of a packet.
    auto partOf(int packet, auto& sound) const {
        return std::span(sound).first(m_take.framesOf(packet));
    }
    void beginLayer();
    void copyDifferences(SampleFile& from, SampleFile& to);

    Take m_take;
    std::optional<SampleFile> m_file;
    std::optional<SampleFile> m_undoFile;
    std::vector<bool> m_differs;  // by packet: whether the two files may do so
    int m_layer = 0;
    Result<void> m_refusal;
    int m_refusedLayer = 0;
};
