#include "core/formats/zip.h"

#include <minizip/unzip.h>
#include <minizip/zip.h>
#include <sys/stat.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <ctime>
#include <utility>

namespace fs = std::filesystem;

namespace {

constexpr unsigned kEncryptedFlag = 1;
constexpr unsigned kUtf8Flag = 1 << 11;
constexpr unsigned kMadeOnUnix = 3 << 8;  // the upper half of the attributes is a file mode then
constexpr std::size_t kChunk = 1 << 16;
constexpr std::uintmax_t kLargestHint = 16 << 20;

Failure damaged() { return {"The archive is damaged."}; }
Failure tooLarge() { return {"The archive holds too much."}; }

/// An archive without entries is its end record alone, which the library doesn't find.
bool isEmptyArchive(const fs::path& file) {
    constexpr std::size_t kEndRecordBytes = 22;
    const auto bytes = readWhole(file, kEndRecordBytes);
    return bytes && *bytes == "PK\5\6" + std::string(kEndRecordBytes - 4, '\0');
}

zip_fileinfo plainFileOfToday() {
    const std::time_t now = std::time(nullptr);
    std::tm time{};
    localtime_r(&now, &time);
    zip_fileinfo info{};
    info.tmz_date.tm_sec = time.tm_sec;
    info.tmz_date.tm_min = time.tm_min;
    info.tmz_date.tm_hour = time.tm_hour;
    info.tmz_date.tm_mday = time.tm_mday;
    info.tmz_date.tm_mon = time.tm_mon;
    info.tmz_date.tm_year = time.tm_year + 1900;
    info.external_fa = (S_IFREG | 0644ul) << 16;
    return info;
}

}  // namespace

ZipWriter::ZipWriter(fs::path file)
    : m_draft(std::move(file)),
      m_archive(zipOpen64(m_draft.path().c_str(), APPEND_STATUS_CREATE)),
      m_good(m_archive) {}

ZipWriter::~ZipWriter() {
    if (m_archive) zipClose(m_archive, nullptr);
}

Result<void> ZipWriter::add(const std::string& name, std::string_view content) {
    const zip_fileinfo info = plainFileOfToday();
    m_good = m_good && m_archive &&
             zipOpenNewFileInZip4(m_archive, name.c_str(), &info, nullptr, 0, nullptr, 0, nullptr,
                                  Z_DEFLATED, Z_BEST_COMPRESSION, 0, -MAX_WBITS, DEF_MEM_LEVEL,
                                  Z_DEFAULT_STRATEGY, nullptr, 0, kMadeOnUnix, kUtf8Flag) == ZIP_OK;
    for (std::size_t done = 0; m_good && done < content.size(); done += kChunk) {
        const std::string_view chunk = content.substr(done, kChunk);
        m_good = zipWriteInFileInZip(m_archive, chunk.data(),
                                     static_cast<unsigned>(chunk.size())) == ZIP_OK;
    }
    m_good = m_good && zipCloseFileInZip(m_archive) == ZIP_OK;
    return outcome();
}

Result<void> ZipWriter::finish() {
    m_good = m_good && m_archive && zipClose(std::exchange(m_archive, nullptr), nullptr) == ZIP_OK;
    return m_good ? m_draft.finish() : outcome();
}

Result<void> ZipWriter::outcome() const {
    return m_good ? Result<void>() : systemFailure(errno ? errno : EIO);
}

void ZipReader::Close::operator()(void* archive) const { unzClose(archive); }

Result<ZipReader> ZipReader::open(const fs::path& file, ZipLimits limits) {
    std::error_code ignored;
    if (!fs::is_regular_file(file, ignored)) return Failure{"There is no such file."};
    ZipReader reader;
    if (isEmptyArchive(file)) return reader;
    reader.m_bytesLeft = limits.bytes;
    reader.m_archive.reset(unzOpen64(file.c_str()));
    void* archive = reader.m_archive.get();
    unz_global_info64 all{};
    if (!archive || unzGetGlobalInfo64(archive, &all) != UNZ_OK) return damaged();
    if (all.number_entry > limits.entries) return tooLarge();
    for (std::size_t i = 0; i < all.number_entry; ++i) {
        if ((i == 0 ? unzGoToFirstFile : unzGoToNextFile)(archive) != UNZ_OK) return damaged();
        if (const auto listed = reader.listCurrent(); !listed) return Failure{listed.error()};
    }
    return reader;
}

Result<void> ZipReader::listCurrent() {
    unz_file_info64 info{};
    const auto describe = [&](std::string& name) {
        return unzGetCurrentFileInfo64(m_archive.get(), &info, name.data(), name.size(), nullptr, 0,
                                       nullptr, 0) == UNZ_OK;
    };
    ZipEntry entry;
    if (!describe(entry.name)) return damaged();
    if (info.size_filename > 4096) return tooLarge();
    entry.name.resize(info.size_filename);
    unz64_file_pos place{};
    if (!describe(entry.name) || unzGetFilePos64(m_archive.get(), &place) != UNZ_OK) {
        return damaged();
    }
    if (info.flag & kEncryptedFlag) return Failure{"The archive is encrypted."};
    entry.isLink = S_ISLNK(info.external_fa >> 16);
    m_entries.push_back(std::move(entry));
    m_places.push_back(
        {place.pos_in_zip_directory, place.num_of_file, info.crc, info.uncompressed_size});
    return {};
}

Result<std::string> ZipReader::read(std::size_t index, std::uintmax_t limit) {
    std::string content;
    content.reserve(std::min<std::uintmax_t>({m_places.at(index).statedSize, limit, kLargestHint}));
    const auto streamed = stream(index, [&](std::string_view bytes) -> Result<void> {
        if (content.size() + bytes.size() > limit) return tooLarge();
        content += bytes;
        return {};
    });
    if (!streamed) return Failure{streamed.error()};
    return content;
}

Result<void> ZipReader::stream(std::size_t index, const Sink& sink) {
    const Place& place = m_places.at(index);
    const unz64_file_pos position{place.offset, place.number};
    void* archive = m_archive.get();
    if (unzGoToFilePos64(archive, &position) != UNZ_OK || unzOpenCurrentFile(archive) != UNZ_OK) {
        return damaged();
    }
    std::array<char, kChunk> chunk;
    // The library compares the checksum only when an entry is as long as it claims.
    unsigned long checksum = 0;
    int got = 0;
    while ((got = unzReadCurrentFile(archive, chunk.data(), kChunk)) > 0) {
        const auto size = static_cast<std::size_t>(got);
        if (size > m_bytesLeft) return tooLarge();
        m_bytesLeft -= size;
        checksum = crc32_z(checksum, reinterpret_cast<const Bytef*>(chunk.data()), size);
        if (auto taken = sink({chunk.data(), size}); !taken) return taken;
    }
    if (got < 0 || unzCloseCurrentFile(archive) != UNZ_OK || checksum != place.checksum) {
        return damaged();
    }
    return {};
}
