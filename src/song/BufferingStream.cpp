/*
 * Turns wishes left by the main thread into pieces of sound in a ring. load(), seek() and
 * setSettings() write under the lock and wake the thread; run() copies the wishes, lets go of the
 * lock and takes one step: it opens a file, seeks or makes one piece. Each load and seek begins an
 * epoch in the ring, and a difference from m_madeEpoch tells the thread to start anew from the
 * wanted place.
 */
#include "song/BufferingStream.h"

#include <utility>

#include "core/threads/FlushDenormals.h"

namespace {

constexpr std::chrono::milliseconds kRefill{20};  // the render thread wakes nobody
constexpr std::size_t kPiecesToBegin = 8;

}  // namespace

void BufferingStream::load(const std::filesystem::path& file, int rateHz) {
    const std::lock_guard hold(m_lock);
    m_load = {file, rateHz};
    // An answer that nobody has taken yet would be about the song before.
    m_opened.reset();
    m_seek = {m_ring.beginEpoch()};
    m_news.notify_all();
}

std::optional<Result<BufferingStream::Opened>> BufferingStream::takeOpened() {
    const std::lock_guard hold(m_lock);
    return std::exchange(m_opened, std::nullopt);
}

void BufferingStream::setSettings(const Settings& settings) {
    const std::lock_guard hold(m_lock);
    m_settings = settings;
    m_news.notify_all();
}

void BufferingStream::seek(int frame, bool fadesIn) {
    const std::lock_guard hold(m_lock);
    m_seek = {m_ring.beginEpoch(), frame, fadesIn};
    m_news.notify_all();
}

// A seek that isn't heard yet keeps its fade. Once the ring has a heard position, the sound is
// made anew from there without one.
void BufferingStream::flush() { seek(getPosition(), m_seek.fadesIn && !m_ring.heardPosition()); }

void BufferingStream::waitUntilIdle() {
    std::unique_lock hold(m_lock);
    // Cleared so that only a fresh look at hasWork() by the thread can end the wait; a true from
    // earlier may be out of date.
    m_isIdle = false;
    m_news.notify_all();
    m_news.wait(hold, [this] { return m_isIdle; });
}

bool BufferingStream::hasWork() const {
    if (m_load) return true;
    if (!m_chain) return false;
    // A seek is done even while nothing is buffered, so the chain already stands at its place when
    // buffering begins.
    if (m_madeEpoch != m_seek.epoch) return true;
    // The count is never higher than what this epoch has made, so pieces that may be left in the
    // ring from before a seek don't hold back new ones.
    return m_settings.isBuffering && !m_isAtEnd && m_ring.hasRoom() &&
           std::min(m_ring.size(), m_madePieces) < m_mostPieces;
}

void BufferingStream::run(const std::stop_token& stop) {
    const FlushDenormals flushed;
    while (!stop.stop_requested()) {
        std::unique_lock hold(m_lock);
        m_isIdle = !hasWork();
        if (m_isIdle) {
            m_news.notify_all();
            const bool isBuffering = m_settings.isBuffering;
            const auto isCalled = [&] {
                return !m_isIdle || hasWork() || m_settings.isBuffering != isBuffering;
            };
            // A switch of isBuffering ends the wait even if it brings no work, because it decides
            // whether the next wait has a time limit.
            isBuffering ? m_news.wait_for(hold, stop, kRefill, isCalled)
                        : m_news.wait(hold, stop, isCalled);
            continue;
        }
        const auto load = std::exchange(m_load, std::nullopt);
        const Settings settings = m_settings;
        const Seek seek = m_seek;
        hold.unlock();
        if (load) {
            open(*load);
            // Begins again with fresh wishes: they may have changed meanwhile, and m_chain is null
            // if opening failed or the path was empty.
            continue;
        }
        m_chain->engine().setSpeed(settings.speed);
        m_chain->engine().setPitch(settings.pitchRatio);
        m_chain->setLoop(settings.loop);
        if (m_madeEpoch != seek.epoch) {
            m_chain->seek(seek.position, seek.fadesIn);
            m_madeEpoch = seek.epoch;
            m_madePieces = 0;
            m_isAtEnd = false;
        } else {
            makePiece();
        }
    }
}

void BufferingStream::open(const Load& load) {
    m_chain.reset();
    if (load.file.empty()) return;
    auto chain = SongChain::open(load.file, load.rateHz);
    if (chain) m_chain = std::move(*chain);
    m_mostPieces = static_cast<std::size_t>(load.rateHz / 2 / SongRing::kPieceFrames);
    const std::lock_guard hold(m_lock);
    if (m_load) return;  // another one is wanted by now
    m_opened =
        m_chain ? Result<Opened>({m_chain->getLength(), m_chain->isCut()}) : Failure{chain.error()};
}

void BufferingStream::makePiece() {
    PhaseVocoder& engine = m_chain->engine();
    SongRing::Piece piece{m_madeEpoch, false, engine.getPosition(), {}};
    float* channels[] = {piece.channels[0].data(), piece.channels[1].data()};
    // No samples means the end. The piece is pushed all the same, to carry isEnd to the reader.
    piece.isEnd = m_isAtEnd = engine.getSamples(channels, SongRing::kPieceFrames) == 0;
    m_ring.push(piece);
    // Released at the eighth piece, and at the end too, or a rest of fewer than eight pieces would
    // never be released.
    if (++m_madePieces == kPiecesToBegin || m_isAtEnd) m_ring.release(m_madeEpoch);
}
