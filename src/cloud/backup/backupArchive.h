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
    /// Swaps in each amp and pedal whole. Those that the backup doesn't hold stay.
    Result<void> replacePacks() const;
    /// What was replaced is kept until the next time if the banks have taken their places by now.
    /// Else it comes back: after a failure, or at the start after a kill.
    void settlePacks() const;
    /// Exchanges the amps and pedals that were kept with the present ones.
    Result<void> exchangePacks() const;
    /// For PresetManager::replacePresetFolder.
    std::filesystem::path banks() const;

    bool exists() const;
    void discard() const;

private:
    std::filesystem::path folder() const { return m_documents / ".restoring"; }

    std::filesystem::path m_documents;
};
