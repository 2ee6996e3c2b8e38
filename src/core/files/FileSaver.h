#pragma once

#include <condition_variable>
#include <functional>
#include <mutex>
#include <string>
#include <thread>

#include "core/files/files.h"

/// Writes one file whole, again and again, on a thread of its own: nobody waits for the disk.
class FileSaver {
public:
    /// `content` is called on that thread, once for all changes since the last write.
    FileSaver(std::filesystem::path file, std::function<std::string()> content,
              Readers readers = Readers::Everyone);
    ~FileSaver() = default;  // returns when the last change is written

    void noteChange();
    /// What came of the last write that has ended.
    Result<void> outcome();
    /// Waits until the last change is written, and says whether it could be.
    Result<void> flush();

private:
    void save(const std::stop_token& stop);

    const std::filesystem::path m_file;
    const std::function<std::string()> m_content;
    const Readers m_readers;
    std::mutex m_lock;
    std::condition_variable_any m_news;
    bool m_changed = false;
    bool m_writing = false;
    Result<void> m_written;
    std::jthread m_thread;  // last: it uses all the others
};
