#pragma once

#include <condition_variable>
#include <filesystem>
#include <mutex>
#include <string>
#include <thread>

#include "core/json.h"

/// Values by key in one JSON file that only its owner can read. Changes reach the file at once, but
/// on a thread of their own: nobody waits for the disk. Used from the main thread.
class SettingsFile {
public:
    /// A file that can't be read or understood is put aside as "NAME.broken" and counts as empty.
    explicit SettingsFile(std::filesystem::path file);
    ~SettingsFile() = default;  // returns when the last change is written
    SettingsFile(const SettingsFile&) = delete;
    SettingsFile& operator=(const SettingsFile&) = delete;

    /// Null if the key has none.
    const Json::Value& value(const std::string& key) const { return member(m_values, key); }
    const Json::Value& values() const { return m_values; }
    /// Null takes the key away.
    void set(const std::string& key, Json::Value value);
    /// Waits until the last change is written, and says whether it could be.
    Result<void> flush();

private:
    void save(const std::stop_token& stop);

    const std::filesystem::path m_file;
    Json::Value m_values{Json::objectValue};  // only the main thread changes it, under the lock
    std::mutex m_lock;
    std::condition_variable_any m_news;
    bool m_changed = false;
    bool m_writing = false;
    Result<void> m_written;
    std::jthread m_saver;  // last: it uses all the others
};
