#include "core/files/files.h"

#include <fcntl.h>
#include <stdio.h>
#include <sys/stat.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <set>
#include <utility>

namespace fs = std::filesystem;

namespace {

Failure failure(const char* what, const fs::path& path, int error) {
    return {std::string(what) + " \"" + path.string() +
            "\": " + std::generic_category().message(error)};
}

class OpenFile {
public:
    explicit OpenFile(int descriptor) : m_descriptor(descriptor) {}
    ~OpenFile() { close(); }
    OpenFile(const OpenFile&) = delete;
    OpenFile& operator=(const OpenFile&) = delete;

    explicit operator bool() const { return m_descriptor >= 0; }
    int descriptor() const { return m_descriptor; }
    bool close() {
        const int descriptor = std::exchange(m_descriptor, -1);
        return descriptor < 0 || ::close(descriptor) == 0;
    }

private:
    int m_descriptor;
};

/// Open for reading, if it is a plain file. A pipe must not keep the program waiting.
int openPlain(const fs::path& file) {
    const int descriptor = open(file.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK);
    struct stat status = {};
    if (descriptor < 0 || (fstat(descriptor, &status) == 0 && S_ISREG(status.st_mode))) {
        return descriptor;
    }
    close(descriptor);
    errno = S_ISDIR(status.st_mode) ? EISDIR : EINVAL;
    return -1;
}

/// Reads until the space is full or the file ends; -1 on an error.
ssize_t readUpTo(int descriptor, char* space, std::size_t size) {
    std::size_t done = 0;
    while (done < size) {
        const ssize_t got = read(descriptor, space + done, size - done);
        if (got < 0 && errno == EINTR) continue;
        if (got < 0) return -1;
        if (got == 0) break;
        done += static_cast<std::size_t>(got);
    }
    return static_cast<ssize_t>(done);
}

constexpr std::string_view kSiblingPattern = ".voxari-XXXXXX";

/// The content on its way into a file: a hidden sibling, which vanishes unless it is complete.
class Sibling {
public:
    explicit Sibling(const fs::path& target)
        : m_target(target),
          m_path((target.parent_path() / kSiblingPattern).string()),
          m_file(mkostemp(m_path.data(), O_CLOEXEC)),
          m_exists(m_file) {}
    ~Sibling() {
        if (m_exists) unlink(m_path.c_str());
    }
    Sibling(const Sibling&) = delete;
    Sibling& operator=(const Sibling&) = delete;

    bool write(std::string_view bytes) {
        while (m_file && !bytes.empty()) {
            const ssize_t written = ::write(m_file.descriptor(), bytes.data(), bytes.size());
            if (written < 0 && errno == EINTR) continue;
            if (written < 0) return false;
            bytes.remove_prefix(static_cast<std::size_t>(written));
        }
        return static_cast<bool>(m_file);
    }
    bool replaceTarget(mode_t mode) {
        if (!m_file || isForbidden(m_target)) return false;
        const fs::path folder = m_target.parent_path().empty() ? "." : m_target.parent_path();
        (void)fchmod(m_file.descriptor(), mode);  // some disks know no rights
        if (fsync(m_file.descriptor()) != 0 || !m_file.close() ||
            rename(m_path.c_str(), m_target.c_str()) != 0) {
            return false;
        }
        m_exists = false;
        const OpenFile entry(open(folder.c_str(), O_RDONLY | O_CLOEXEC));
        if (entry) fsync(entry.descriptor());  // the new name outlives a power cut, too
        return true;
    }

private:
    const fs::path m_target;
    std::string m_path;
    OpenFile m_file;
    bool m_exists;
};

constexpr mode_t kEveryoneReads = 0644;

/// Where a file system can't exchange folders.
Result<void> replaceFiles(const fs::path& from, const fs::path& to) {
    std::set<fs::path> names;
    std::error_code error;
    for (fs::directory_iterator entry(from, error), end; entry != end; entry.increment(error)) {
        const fs::path name = *names.insert(entry->path().filename()).first;
        if (fs::is_directory(entry->symlink_status())) {
            if (auto replaced = replaceFolder(from / name, to / name); !replaced) return replaced;
        } else if (rename((from / name).c_str(), (to / name).c_str()) != 0) {
            return failure("Can't replace", to / name, errno);
        }
    }
    for (fs::directory_iterator entry(to, error), end; entry != end; entry.increment(error)) {
        if (names.contains(entry->path().filename())) continue;
        std::error_code removal;
        fs::remove_all(entry->path(), removal);
        if (removal) return failure("Can't remove", entry->path(), removal.value());
    }
    return error ? failure("Can't replace", to, error.value()) : Result<void>();
}

}  // namespace

bool isForbidden(const fs::path& file) {
    return !OpenFile(openPlain(file)) && (errno == EACCES || errno == EPERM);
}

Result<void> writeWhole(const fs::path& file, std::string_view content, Readers readers) {
    Sibling sibling(file);
    const mode_t mode = readers == Readers::OwnerOnly ? 0600 : kEveryoneReads;
    if (sibling.write(content) && sibling.replaceTarget(mode)) return {};
    return failure("Can't write", file, errno);
}

Result<std::string> readWhole(const fs::path& file, std::uintmax_t limit) {
    const OpenFile from(openPlain(file));
    struct stat status = {};
    if (!from || fstat(from.descriptor(), &status) != 0) return failure("Can't read", file, errno);
    if (static_cast<std::uintmax_t>(status.st_size) > limit) {
        return failure("Can't read", file, EFBIG);
    }
    std::string content(static_cast<std::size_t>(status.st_size), '\0');
    const ssize_t size = readUpTo(from.descriptor(), content.data(), content.size());
    if (size < 0) return failure("Can't read", file, errno);
    content.resize(static_cast<std::size_t>(size));
    return content;
}

Result<void> copyFile(const fs::path& from, const fs::path& to) {
    const OpenFile source(openPlain(from));
    if (!source) return failure("Can't read", from, errno);
    Sibling sibling(to);
    std::array<char, 65536> part;
    for (;;) {
        const ssize_t size = readUpTo(source.descriptor(), part.data(), part.size());
        if (size < 0) return failure("Can't read", from, errno);
        if (!sibling.write({part.data(), static_cast<std::size_t>(size)})) break;
        if (size > 0) continue;
        if (sibling.replaceTarget(kEveryoneReads)) return {};
        break;
    }
    return failure("Can't write", to, errno);
}

Result<void> linkFile(const fs::path& from, const fs::path& to) {
    return link(from.c_str(), to.c_str()) == 0 ? Result<void>() : copyFile(from, to);
}

Result<void> copyFolder(const fs::path& from, const fs::path& to, decltype(copyFile)& copy) {
    std::error_code error;
    fs::create_directories(to, error);
    for (fs::directory_iterator entry(from, error), end; !error && entry != end;
         entry.increment(error)) {
        const fs::path target = to / entry->path().filename();
        const auto copied =
            entry->is_directory() ? copyFolder(*entry, target, copy) : copy(*entry, target);
        if (!copied) return copied;
    }
    return error ? failure("Can't copy", from, error.value()) : Result<void>();
}

Result<void> moveFile(const fs::path& from, const fs::path& to) {
    // What was written just now must be on the disk before it replaces anything.
    if (const OpenFile source(openPlain(from)); source) fsync(source.descriptor());
    if (rename(from.c_str(), to.c_str()) == 0) return {};
    if (errno != EXDEV) return failure("Can't move", from, errno);
    if (auto copied = copyFile(from, to); !copied) return copied;
    if (unlink(from.c_str()) != 0) return failure("Can't remove", from, errno);
    return {};
}

Result<void> renameIfFree(const fs::path& from, const fs::path& to) {
    if (renameat2(AT_FDCWD, from.c_str(), AT_FDCWD, to.c_str(), RENAME_NOREPLACE) == 0) return {};
    // Some file systems can't do both at once.
    if (errno == EINVAL) {
        std::error_code error;
        const bool taken = fs::exists(fs::symlink_status(to, error));
        if (!taken && rename(from.c_str(), to.c_str()) == 0) return {};
        if (taken) errno = EEXIST;
    }
    return failure("Can't rename", from, errno);
}

Result<void> renameAll(const std::vector<std::pair<fs::path, fs::path>>& renames) {
    std::vector<std::pair<fs::path, fs::path>> done;
    for (const auto& [from, to] : renames) {
        std::error_code error;
        if (fs::symlink_status(from, error).type() == fs::file_type::not_found) continue;
        if (auto renamed = renameIfFree(from, to); !renamed) {
            for (; !done.empty(); done.pop_back()) {
                (void)renameIfFree(done.back().second, done.back().first);
            }
            return renamed;
        }
        done.emplace_back(from, to);
    }
    return {};
}

Result<fs::path> putAside(const fs::path& file) {
    std::error_code error;
    fs::path aside = file.string() + ".broken";
    for (int number = 2; fs::exists(fs::symlink_status(aside, error)); ++number) {
        aside = file.string() + ".broken." + std::to_string(number);
    }
    if (const auto renamed = renameIfFree(file, aside); !renamed) return Failure{renamed.error()};
    return aside;
}

void removeUnfinishedFiles(const fs::path& folder) {
    const std::string_view start = kSiblingPattern.substr(0, kSiblingPattern.find('X'));
    std::error_code error;
    fs::recursive_directory_iterator entry(folder, fs::directory_options::skip_permission_denied,
                                           error);
    for (; entry != fs::end(entry); entry.increment(error)) {
        const std::string name = entry->path().filename();
        if (name.size() == kSiblingPattern.size() && name.starts_with(start)) {
            unlink(entry->path().c_str());
        }
    }
}

Result<void> replaceFolder(const fs::path& from, const fs::path& to) {
    if (renameIfFree(from, to)) return {};
    std::error_code error;
    if (renameat2(AT_FDCWD, from.c_str(), AT_FDCWD, to.c_str(), RENAME_EXCHANGE) != 0) {
        if (errno != EINVAL) return failure("Can't replace", to, errno);
        if (auto replaced = replaceFiles(from, to); !replaced) return replaced;
    }
    fs::remove_all(from, error);
    if (error) (void)putAside(from);  // another user's folder; the name must be free
    return {};
}
