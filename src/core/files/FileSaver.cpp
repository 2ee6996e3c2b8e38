/*
 * Saves a file on a worker thread. noteChange() raises m_changed, and save() clears it, fetches
 * and writes the content without the lock, then stores the outcome. m_lock guards the flags and
 * m_written; m_news wakes the worker as well as callers of flush().
 */
#include "core/files/FileSaver.h"

namespace {

constexpr std::chrono::seconds kRetry{2};

}  // namespace

FileSaver::FileSaver(std::filesystem::path file, std::function<std::string()> content,
                     Readers readers)
    : m_file(std::move(file)),
      m_content(std::move(content)),
      m_readers(readers),
      m_thread([this](const std::stop_token& stop) { save(stop); }) {}

void FileSaver::noteChange() {
    const std::lock_guard lock(m_lock);
    m_changed = true;
    m_news.notify_all();
}

Result<void> FileSaver::outcome() {
    const std::lock_guard lock(m_lock);
    return m_written;
}

Result<void> FileSaver::flush() {
    if (!outcome()) noteChange();  // the disk may have room by now
    std::unique_lock lock(m_lock);
    m_news.wait(lock, [this] { return !m_changed && !m_writing; });
    return m_written;
}

// After a success a stop ends the loop only if no change is pending; after a failure it ends it
// unless a newer change waits.
void FileSaver::save(const std::stop_token& stop) {
    const auto isChanged = [this] { return m_changed; };
    std::unique_lock lock(m_lock);
    // What couldn't be written is tried again: the disk may have room by then.
    while (m_written ? m_news.wait(lock, stop, isChanged)
                     : m_news.wait_for(lock, stop, kRetry, isChanged) || !stop.stop_requested()) {
        // Cleared before the content is fetched, so a change noted during the write leads to
        // another round.
        m_changed = false;
        m_writing = true;
        lock.unlock();
        auto written = writeWhole(m_file, m_content(), m_readers);
        lock.lock();
        m_written = std::move(written);
        m_writing = false;
        m_news.notify_all();
    }
}
