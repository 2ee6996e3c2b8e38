#pragma once

#include <chrono>
#include <filesystem>
#include <optional>
#include <utility>

/// Notices when something was added to a folder, removed from it or renamed in it. Its owner has
/// the timer.
class DirectoryChangeMonitor {
public:
    static constexpr std::chrono::milliseconds kInterval{3000};

    explicit DirectoryChangeMonitor(std::filesystem::path folder) : m_path(std::move(folder)) {}
    const std::filesystem::path& path() const { return m_path; }

    /// Whether the folder has changed since the last check; at the first one it has. A folder that
    /// can't be looked at hasn't.
    bool checkChangeImmedately() {
        std::error_code error;
        const auto date = std::filesystem::last_write_time(m_path, error);
        if (error) return false;
        const bool isNews = date != m_modifyDate;
        m_modifyDate = date;
        // Another change within the same tick of the disk's clock would leave the date as it is. A
        // date in the future isn't fresh: every check until then would find news.
        const auto age = Clock::now() - date;
        if (age >= age.zero() && age < kClockTick) m_modifyDate.reset();
        return isNews;
    }

private:
    using Clock = std::filesystem::file_time_type::clock;
    static constexpr std::chrono::milliseconds kClockTick{10};

    std::filesystem::path m_path;
    std::optional<std::filesystem::file_time_type> m_modifyDate;
};
