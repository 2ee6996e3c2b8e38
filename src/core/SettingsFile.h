#pragma once

#include <filesystem>
#include <mutex>
#include <string>

#include "core/files/FileSaver.h"
#include "core/formats/json.h"
#include "core/keptFile.h"

/// A key-value store in one JSON file that only its owner can read. Changes reach the file at once,
/// but on a thread of their own: nobody waits for the disk. Used from the main thread.
class SettingsFile {
public:
    /// A file that is missing or damaged gives way to the last good copy (see readKept), or counts
    /// as empty.
    explicit SettingsFile(std::filesystem::path file, Copies copies = Copies::Kept);
    ~SettingsFile() = default;  // returns when the last change is written
    SettingsFile(const SettingsFile&) = delete;
    SettingsFile& operator=(const SettingsFile&) = delete;

    /// Null if the key has none.
    const Json::Value& value(const std::string& key) const { return member(m_values, key); }
    const Json::Value& values() const { return m_values; }
    /// Null takes the key away.
    void set(const std::string& key, Json::Value value);
    /// Waits until the last change is written, and says whether it could be.
    Result<void> flush() { return m_saver.flush(); }

private:
    std::string text();

    Json::Value m_values;  // only the main thread changes it, under the lock
    const bool m_isKept;   // false for good where the file may not be read
    std::mutex m_lock;
    FileSaver m_saver;  // last: it uses the others
};
