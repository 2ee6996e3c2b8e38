#pragma once

#include <filesystem>
#include <functional>

#include "core/Result.h"

// The backup is one ZIP archive: the files of the banks as "Rock.bank/Preset.3.VoxariPreset", then
// the amps below "GlobalPresets/" and the pedals below "FactoryDefaultDistortions/". These
// functions touch only the disk, and may run on any thread.

inline constexpr char kBackupFile[] = "tmp_presetBackup.zip";
inline constexpr std::size_t kMostBackupEntries = 20'000;
inline constexpr std::uintmax_t kMostBackupBytes = 512 << 20;  // unpacked

/// Is told how far the work has come, from 0 to 1, and answers whether it shall go on.
using GoesOn = std::function<bool(float fraction)>;

/// Packs what lies in `documents`, without links. It fails on a file that can't be read, and on
/// whatever would make a restore refuse the archive, except that there is no preset.
Result<void> writeBackup(const std::filesystem::path& documents,
                         const std::filesystem::path& archive, const GoesOn& goesOn);

/// A backup that waits in a hidden folder beside the presets until it is known to be whole.
class UnpackedBackup {
public:
    explicit UnpackedBackup(std::filesystem::path documents) : m_documents(std::move(documents)) {}

    /// Checks every entry and changes nothing of the player's. A failure leaves no folder.
    Result<void> unpack(const std::filesystem::path& archive, const GoesOn& goesOn) const;
    /// In place of an archive: what the last replacement has kept, which stays until the next.
    Result<void> takeReplaced() const;
    /// Puts its banks and each of its amps and pedals in the place of the present ones, all at
    /// once. Others stay. Main thread.
    Result<void> replace() const;
    /// At the start, before anybody looks for a bank: undoes what a kill has cut short.
    Result<void> settle() const;
    /// What the last replacement has replaced, until the next.
    std::filesystem::path replaced() const { return m_documents / "Sounds.before"; }
    std::filesystem::path banks() const;

    bool exists() const;
    /// Not before all that was replaced is in its place.
    Result<void> discard() const;

private:
    std::filesystem::path folder() const { return m_documents / ".restoring"; }
    std::filesystem::path leaving() const { return m_documents / ".leaving"; }
    std::filesystem::path dropped() const { return folder() / "dropped"; }

    std::filesystem::path m_documents;
};
