#pragma once

#include "core/files/files.h"
#include "core/formats/json.h"

/// A pack on its way to the disk: whatever happens, the player has the old one or the new one.
class PackWriter {
public:
    /// `pack` is the folder that it will have.
    explicit PackWriter(const std::filesystem::path& pack) : m_pack(pack), m_draft(pack) {}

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
    const std::filesystem::path& workFolder() const { return m_draft.path(); }
    Result<void> finish() { return m_draft.finish(); }

private:
    const std::filesystem::path m_pack;
    const Draft m_draft;
};
