#include "core/files/FileSaver.h"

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

void FileSaver::save(const std::stop_token& stop) {
    std::unique_lock lock(m_lock);
    while (m_news.wait(lock, stop, [this] { return m_changed; })) {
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
