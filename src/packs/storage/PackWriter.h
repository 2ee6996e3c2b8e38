#pragma once

#include <filesystem>
#include <string>

#include "core/Result.h"
#include "core/formats/json.h"

/// A pack on its way to the disk. It is put together in a hidden folder beside its place, and gets
/// there when it is complete: whatever happens, the player has the old pack or the new one.
class PackWriter {
public:
    /// `pack` is the folder that it will have.
    explicit PackWriter(const std::filesystem::path& pack);
    /// What wasn't finished vanishes.
    ~PackWriter();
    PackWriter(const PackWriter&) = delete;
    PackWriter& operator=(const PackWriter&) = delete;

    /// With everything that another pack has, or nothing if it doesn't exist.
    Result<void> begin(const std::filesystem::path& like);
    Result<void> write(const std::string& name, const Json::Value& document);
    /// An empty file whose name says something about the pack.
    Result<void> tag(const std::string& name);
    /// Takes this file from another pack.
    Result<void> copy(const std::filesystem::path& file);
    /// The same for a file that is needed no longer where it is.
    Result<void> move(const std::filesystem::path& file);
    /// The pack as it is so far.
    const std::filesystem::path& workFolder() const { return m_work; }
    Result<void> finish();

    /// In place of all that: the pack becomes the hidden folder, which vanishes.
    Result<void> removePack();

    /// After a crash.
    static void removeLeftovers(const std::filesystem::path& folder);

private:
    const std::filesystem::path m_pack;
    const std::filesystem::path m_work;
};
