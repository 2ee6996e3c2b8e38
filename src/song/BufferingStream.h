#pragma once

#include <condition_variable>
#include <filesystem>
#include <mutex>
#include <optional>
#include <thread>

#include "song/SongChain.h"
#include "song/SongRing.h"

/// The read-ahead: a thread that opens the song, seeks, decodes and stretches, and keeps half a
/// second of the result in a ring. The main thread only leaves its wishes, and never waits for it.
class BufferingStream {
public:
    /// These hold from the next piece on.
    struct Settings {
        bool isBuffering = false;
        float speed = 1.0f;
        float pitchRatio = 1.0f;
        SongLoop loop;
    };

    struct Opened {
        int length;
        bool isCut;  // its end is missing
    };

    // The main thread.
    /// An empty path only closes the song before.
    void load(const std::filesystem::path& file, int rateHz);
    /// What the song that was asked for last is like, or why it can't be opened. Given once.
    std::optional<Result<Opened>> takeOpened();
    void setSettings(const Settings& settings);
    /// Of several seeks that wait, only the last is done.
    void seek(int frame, bool fadesIn);
    /// Makes anew what isn't heard yet, with the settings as they are now.
    void flush();
    /// Where the song is being heard.
    int getPosition() const { return m_ring.heardPosition().value_or(m_seek.position); }
    /// For runs without a clock: returns once there is nothing left to do.
    void waitUntilIdle();

    SongRing& ring() { return m_ring; }

private:
    struct Load {
        std::filesystem::path file;
        int rateHz;
    };
    struct Seek {
        SongEpoch epoch = 0;
        int position = 0;
        bool fadesIn = false;
    };

    // The read-ahead thread.
    void run(const std::stop_token& stop);
    bool hasWork() const;
    void open(const Load& load);
    void makePiece();

    SongRing m_ring;

    // Between the two threads; only the main thread changes the first two.
    std::mutex m_lock;
    std::condition_variable_any m_news;
    Settings m_settings;
    Seek m_seek;
    std::optional<Load> m_load;
    std::optional<Result<Opened>> m_opened;
    bool m_isIdle = false;

    // The read-ahead thread's.
    std::unique_ptr<SongChain> m_chain;
    SongEpoch m_madeEpoch = 0;
    std::size_t m_madePieces = 0;  // in that epoch
    std::size_t m_mostPieces = 0;
    bool m_isAtEnd = false;

    std::jthread m_thread{[this](const std::stop_token& stop) { run(stop); }};
};
