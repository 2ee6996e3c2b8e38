/*
 * Hands out the queued pieces of a song, with a level that moves by 1/256 a frame to ramp starts,
 * pauses and seeks. A seek only raises the epoch: getSamples() then fades the old piece out, and
 * turnTo() drops what is left of it once the level is zero. On the way, currentPiece() publishes
 * the position and the end for the main thread.
 */
#include "song/SongRing.h"

#include <algorithm>

std::optional<int> SongRing::heardPosition() const {
    // One load of the pair, so that the position belongs to the epoch it is compared by.
    const Heard heard = m_heard;
    return heard.epoch == m_epoch ? std::optional(heard.position) : std::nullopt;
}

int SongRing::getSamples(std::span<float> left, std::span<float> right, bool isPlaying) noexcept {
    const SongEpoch epoch = m_epoch;
    std::size_t done = 0;
    for (; done < left.size(); ++done) {
        // After a pause the piece and m_playedFrames are kept, so the song goes on where it faded
        // out.
        if (m_level == 0) {
            turnTo(epoch);
            if (!isPlaying || m_released != epoch) break;
        }
        const Piece* const piece = currentPiece();
        if (!piece) {
            m_level = 0;
            break;
        }
        const bool rises = isPlaying && piece->epoch == epoch;
        m_level = std::min(m_level + (rises ? 1 : -1), kRampFrames);
        const float gain = static_cast<float>(m_level) / kRampFrames;
        left[done] = gain * piece->channels[0][m_playedFrames];
        right[done] = gain * piece->channels[1][m_playedFrames];
        if (++m_playedFrames < kPieceFrames) continue;
        m_playedFrames = 0;
        m_pieces.drop();
    }
    if (done > 0) currentPiece();  // tells where the block has ended
    return static_cast<int>(done);
}

void SongRing::turnTo(SongEpoch epoch) noexcept {
    if (m_playedEpoch != epoch) m_playedFrames = 0;
    m_playedEpoch = epoch;
    // Pieces newer than `epoch` stay, as the main thread may have raised it since getSamples()
    // read it.
    for (const Piece* piece; (piece = m_pieces.front()) && piece->epoch < epoch;) m_pieces.drop();
}

/// Null when the read-ahead is late, or the epoch is over.
const SongRing::Piece* SongRing::currentPiece() noexcept {
    const Piece* piece = m_pieces.front();
    if (!piece || piece->epoch != m_playedEpoch) return nullptr;
    if (m_playedFrames == 0) m_heard = Heard{piece->epoch, piece->position};
    if (!piece->isEnd) return piece;
    m_ended = piece->epoch;
    return nullptr;
}
