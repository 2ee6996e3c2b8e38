#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/Result.h"

// Atomic file operations. A file is whole at any time: after a full disk, a crash or a power cut
// there is the old content or the new one, never a part.

/// Who may read a file.
enum class Readers { Everyone, OwnerOnly };

/// Whether a file is there that this player may not read. No write or copy replaces it.
bool isForbidden(const std::filesystem::path& file);

/// A file or folder that is put together beside its place, hidden and under a name that nobody else
/// uses, and then gets there whole. What isn't finished vanishes; after a kill, removeDrafts sees
/// to that.
class Draft {
public:
    explicit Draft(std::filesystem::path target);
    ~Draft();
    Draft(const Draft&) = delete;
    Draft& operator=(const Draft&) = delete;

    /// Nothing is there at first. Whoever writes there learns whether that is possible.
    const std::filesystem::path& path() const { return m_path; }
    /// Replaces the target.
    Result<void> finish() const;

private:
    const std::filesystem::path m_target;
    const std::filesystem::path m_path;
};

/// Whether it is one, by its name.
bool isDraft(const std::filesystem::path& path);
/// Removes those that a kill has left, in a folder and all below it. While nobody writes there.
void removeDrafts(const std::filesystem::path& folder);

Result<void> writeWhole(const std::filesystem::path& file, std::string_view content,
                        Readers readers = Readers::Everyone);
/// The content of a file of up to `limit` bytes; more is refused.
Result<std::string> readWhole(const std::filesystem::path& file, std::uintmax_t limit);

/// Replaces `to` once the copy is complete.
Result<void> copyFile(const std::filesystem::path& from, const std::filesystem::path& to);
/// A second name for a file into which nobody writes; on disks that know no such, a copy.
Result<void> linkFile(const std::filesystem::path& from, const std::filesystem::path& to);
/// Copies all that lies in a folder, or links it with linkFile. Unlike std::filesystem::copy, also
/// to disks that refuse chmod.
Result<void> copyFolder(const std::filesystem::path& from, const std::filesystem::path& to,
                        decltype(copyFile)& copy = copyFile);
/// Replaces `to`. The source goes only once the target is complete.
Result<void> moveFile(const std::filesystem::path& from, const std::filesystem::path& to);
/// Renames a file or folder within a disk, unless something has the new name already.
Result<void> renameIfFree(const std::filesystem::path& from, const std::filesystem::path& to);
/// Renames one after another, as renameIfFree does; what doesn't exist is left out. All are done,
/// or none.
Result<void> renameAll(
    const std::vector<std::pair<std::filesystem::path, std::filesystem::path>>& renames);
/// Renames a file that can't be used to "NAME.broken", or to "NAME.broken.2" and so on where that
/// is taken. Gives its new name.
Result<std::filesystem::path> putAside(const std::filesystem::path& file);
