#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <optional>
#include <span>

#include "core/threads/BoundedQueue.h"

/// Counts the loads and seeks. What was made before the last of them is not played any more.
using SongEpoch = uint32_t;

/// The pieces of a song between the read-ahead thread and the render thread. Nobody ever flushes
/// it: the render thread fades out what belongs to an earlier epoch, and drops the rest of that.
class SongRing {
public:
    static constexpr int kPieceFrames = 256;
    static constexpr int kRampFrames = 256;

    struct Piece {
        SongEpoch epoch;
        bool isEnd;    // a mark without sound
        int position;  // in the song, of its first frame
        std::array<std::array<float, kPieceFrames>, 2> channels;
    };

    // The main thread.
    SongEpoch beginEpoch() { return ++m_epoch; }
    /// Of the piece that is being heard; nothing while none of this epoch was.
    std::optional<int> heardPosition() const;
    bool hasEnded() const { return m_ended == m_epoch; }
    /// Whether the next block will find its sound, or the end.
    bool isFed() const { return m_released == m_epoch && size() > 2; }

    // The read-ahead thread.
    std::size_t size() const { return m_pieces.size(); }
    bool hasRoom() const { return size() < m_pieces.capacity(); }
    void push(const Piece& piece) { (void)m_pieces.push(piece); }
    /// There is enough of this epoch to begin with.
    void release(SongEpoch epoch) { m_released = epoch; }

    /// The render thread. Writes the next frames, ramped up while `isPlaying` and down otherwise,
    /// and returns how many. Where there are none, it is silence.
    int getSamples(std::span<float> left, std::span<float> right, bool isPlaying) noexcept;

private:
    struct Heard {
        SongEpoch epoch;
        int position;
    };
    static_assert(std::atomic<Heard>::is_always_lock_free);

    void turnTo(SongEpoch epoch) noexcept;
    const Piece* currentPiece() noexcept;

    // Half a second, and as much again twice: pieces of old epochs stay until a block comes.
    BoundedQueue<Piece> m_pieces{288};
    std::atomic<SongEpoch> m_epoch = 1;
    std::atomic<SongEpoch> m_released = 0;
    std::atomic<SongEpoch> m_ended = 0;
    std::atomic<Heard> m_heard = Heard{0, 0};

    // The render thread's.
    SongEpoch m_playedEpoch = 0;
    int m_playedFrames = 0;  // of the first piece
    int m_level = 0;         // up to kRampFrames
};
