#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/files/files.h"

/// Writes a ZIP archive, deflated at level 9. The file appears whole with finish(), or not at all.
class ZipWriter {
public:
    explicit ZipWriter(std::filesystem::path file);
    ~ZipWriter();
    ZipWriter(const ZipWriter&) = delete;
    ZipWriter& operator=(const ZipWriter&) = delete;

    /// `name` is UTF-8, with "/" between folders. After one failure, all that follows fails.
    Result<void> add(const std::string& name, std::string_view content);
    Result<void> finish();

private:
    Result<void> outcome() const;

    const Draft m_draft;
    void* m_archive;
    bool m_good;
};

/// One file or folder that an archive lists.
struct ZipEntry {
    std::string name;  // as the archive has it: anything, until the caller has checked it
    bool isLink = false;

    bool isFolder() const { return name.ends_with('/'); }
};

/// The bounds beyond which an archive is refused as a ZIP bomb.
struct ZipLimits {
    std::size_t entries;
    std::uintmax_t bytes;  // of all that is read from the archive, unpacked
};

/// Reads a ZIP archive from a stranger. Sizes are counted while inflating; those that the archive
/// states are not believed.
class ZipReader {
public:
    /// Refuses what is no plain file, cut short, encrypted, or has too many entries.
    static Result<ZipReader> open(const std::filesystem::path& file, ZipLimits limits);

    /// In the archive's order.
    const std::vector<ZipEntry>& entries() const { return m_entries; }
    /// The content of an entry of up to `limit` bytes whose checksum is right.
    Result<std::string> read(std::size_t index, std::uintmax_t limit);
    /// Takes one piece after another; its failure ends the reading.
    using Sink = std::function<Result<void>(std::string_view bytes)>;
    /// The same in pieces. They can be trusted only once this has succeeded.
    Result<void> stream(std::size_t index, const Sink& sink);

private:
    struct Close {
        void operator()(void* archive) const;
    };
    struct Place {
        std::uint64_t offset, number;
        unsigned long checksum;
        std::uint64_t statedSize;  // only a hint, which spares the copies of a growing string
    };
    ZipReader() = default;
    Result<void> listCurrent();

    std::unique_ptr<void, Close> m_archive;
    std::vector<ZipEntry> m_entries;
    std::vector<Place> m_places;
    std::uintmax_t m_bytesLeft = 0;
};
