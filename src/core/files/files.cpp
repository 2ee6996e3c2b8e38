/*
 * Builds whole-file operations on rename(): new content goes into a Draft beside the target, is
 * flushed and then takes the target's name in one step. writeWhole() and copyFile() share that
 * path, and the Draft's destructor clears away what wasn't finished. Folders are exchanged or,
 * where the file system refuses, merged entry by entry. Reasons for a failure often travel in
 * errno, which some helpers set by hand, so no call that may alter it belongs between a failure
 * and systemFailure().
 */
#include "core/files/files.h"

#include <fcntl.h>
#include <stdio.h>
#include <sys/stat.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <random>
#include <set>
#include <utility>

namespace fs = std::filesystem;

namespace {

// Owns a descriptor. A negative one, as a failed open() returns, makes write() return false and
// leaves errno alone, so a caller can test the write only and still report why the file couldn't
// be opened.
class OpenFile {
public:
    explicit OpenFile(int descriptor) : m_descriptor(descriptor) {}
    ~OpenFile() { close(); }
    OpenFile(const OpenFile&) = delete;
    OpenFile& operator=(const OpenFile&) = delete;

    explicit operator bool() const { return m_descriptor >= 0; }
    int descriptor() const { return m_descriptor; }
    bool close() {
        // Given up before it is closed, so the destructor doesn't close the same number again
        // after an explicit close().
        const int descriptor = std::exchange(m_descriptor, -1);
        return descriptor < 0 || ::close(descriptor) == 0;
    }
    bool write(std::string_view bytes) const {
        while (m_descriptor >= 0 && !bytes.empty()) {
            // May take fewer bytes than offered; the loop goes on with the rest.
            const ssize_t written = ::write(m_descriptor, bytes.data(), bytes.size());
            if (written < 0 && errno == EINTR) continue;
            if (written < 0) return false;
            bytes.remove_prefix(static_cast<std::size_t>(written));
        }
        // For empty content the loop never runs, and this alone tells whether the file was opened.
        return m_descriptor >= 0;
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
    // Set after close(), which may alter errno itself.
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

/// A new file.
int create(const fs::path& file, Readers readers = Readers::Everyone) {
    constexpr int kNew = O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC;
    // The mode holds from the moment the file exists, so an OwnerOnly file is at no time readable
    // to others. The umask still narrows 0666.
    return open(file.c_str(), kNew, readers == Readers::OwnerOnly ? 0600 : 0666);
}

/// Returns when a file, or the names in a folder, will outlive a power cut.
bool flush(const fs::path& path) {
    // A folder can't be opened for writing, and on Linux fsync() accepts a descriptor that only
    // reads.
    const OpenFile opened(open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK));
    return opened && fsync(opened.descriptor()) == 0;
}

constexpr std::string_view kDraft = ".voxari-";
// The prefix takes 8 of the 14 bytes, which leaves 6 random letters: 26^6, about 309 million
// names.
constexpr std::size_t kDraftBytes = 14;  // short, for the target's name may be as long as can be

std::string newDraftName() {
    std::random_device random;
    std::string name(kDraft);
    while (name.size() < kDraftBytes) name += static_cast<char>('a' + random() % 26);
    return name;
}

/// Whoever looks finds one of the two, at any time. The old one lies in the place of the new then.
Result<void> replaceFolder(const fs::path& from, const fs::path& to);

/// Where a file system can't exchange folders.
Result<void> replaceFiles(const fs::path& from, const fs::path& to) {
    std::set<fs::path> names;
    std::error_code error;
    for (fs::directory_iterator entry(from, error), end; entry != end; entry.increment(error)) {
        // Noted before the rename takes the entry out of `from`, as the second loop compares
        // against these names.
        const fs::path name = *names.insert(entry->path().filename()).first;
        // Looks at the link itself: a link to a folder is renamed like a file, not entered.
        if (fs::is_directory(entry->symlink_status(error))) {
            if (auto replaced = replaceFolder(from / name, to / name); !replaced) return replaced;
        } else if (rename((from / name).c_str(), (to / name).c_str()) != 0) {
            return systemFailure();
        }
    }
    for (fs::directory_iterator entry(to, error), end; entry != end; entry.increment(error)) {
        if (names.contains(entry->path().filename())) continue;
        std::error_code removal;
        fs::remove_all(entry->path(), removal);
        if (removal) return systemFailure(removal.value());
    }
    return error ? systemFailure(error.value()) : Result<void>();
}

// A free name needs just a rename. Otherwise the two folders swap places, and the old one, now at
// the draft's path, is removed by the Draft's destructor. EINVAL is the answer of a file system
// that knows no exchange.
Result<void> replaceFolder(const fs::path& from, const fs::path& to) {
    if (renameIfFree(from, to)) return {};
    const int refusal = renameat2(AT_FDCWD, from.c_str(), AT_FDCWD, to.c_str(), RENAME_EXCHANGE);
    if (refusal == 0) return {};
    return errno == EINVAL ? replaceFiles(from, to) : systemFailure();
}

}  // namespace

bool isForbidden(const fs::path& file) {
    // The temporary lives until the whole expression is evaluated, and a failed open leaves it
    // nothing to close, so errno is still that of openPlain(). A missing file gives ENOENT and
    // thus false.
    return !OpenFile(openPlain(file)) && (errno == EACCES || errno == EPERM);
}

// The draft lies in the target's own folder because rename() can't cross file systems.
Draft::Draft(fs::path target)
    : m_target(std::move(target)), m_path(m_target.parent_path() / newDraftName()) {}

Draft::~Draft() {
    std::error_code ignored;
    fs::remove_all(m_path, ignored);
}

// rename() asks only for rights to the folder and would replace a file the player can't read,
// hence the check of isForbidden(), whose errno then serves as the reason.
Result<void> Draft::finish() const {
    std::error_code ignored;
    if (fs::is_directory(m_path, ignored)) return replaceFolder(m_path, m_target);
    // What was written must be on the disk before it replaces anything.
    if (isForbidden(m_target) || !flush(m_path) || rename(m_path.c_str(), m_target.c_str()) != 0) {
        return systemFailure();
    }
    // The new name is an entry of the folder, so that is flushed, too. The result is ignored
    // because the target is replaced by now. For "a.txt" the parent is empty and "." stands for
    // it.
    flush(m_target.parent_path().empty() ? "." : m_target.parent_path());
    return {};
}

bool isDraft(const fs::path& path) {
    const std::string name = path.filename();
    // Length and prefix must both fit: ".voxari-notes" has 13 bytes and is no draft.
    return name.size() == kDraftBytes && name.starts_with(kDraft);
}

void removeDrafts(const fs::path& folder) {
    std::error_code error;
    fs::recursive_directory_iterator entry(folder, fs::directory_options::skip_permission_denied,
                                           error);
    for (; entry != fs::end(entry); entry.increment(error)) {
        if (!isDraft(*entry)) continue;
        // The folder is about to be deleted, so the iterator must not descend into it.
        entry.disable_recursion_pending();
        fs::remove_all(entry->path(), error);
    }
}

Result<void> writeWhole(const fs::path& file, std::string_view content, Readers readers) {
    const Draft draft(file);
    OpenFile to(create(draft.path(), readers));
    // close() can still report a failed write, so it has to succeed before the draft may replace
    // the file.
    if (to.write(content) && to.close()) return draft.finish();
    return systemFailure();
}

Result<std::string> readWhole(const fs::path& file, std::uintmax_t limit) {
    const OpenFile from(openPlain(file));
    struct stat status = {};
    if (!from || fstat(from.descriptor(), &status) != 0) return systemFailure();
    // Checked before the memory is allocated.
    if (static_cast<std::uintmax_t>(status.st_size) > limit) return systemFailure(EFBIG);
    std::string content(static_cast<std::size_t>(status.st_size), '\0');
    // Reads no further than the size found above. A file that has shrunk since then gives less,
    // and the string is cut to that.
    const ssize_t size = readUpTo(from.descriptor(), content.data(), content.size());
    if (size < 0) return systemFailure();
    content.resize(static_cast<std::size_t>(size));
    return content;
}

Result<void> copyFile(const fs::path& from, const fs::path& to) {
    const OpenFile source(openPlain(from));
    if (!source) return systemFailure();
    const Draft draft(to);
    OpenFile copy(create(draft.path()));
    std::array<char, 65536> part;
    // Starts at 1 only to enter the loop. An empty source still makes one round, in which writing
    // nothing reveals whether the copy could be created.
    for (ssize_t size = 1; size > 0;) {
        size = readUpTo(source.descriptor(), part.data(), part.size());
        if (size < 0 || !copy.write({part.data(), static_cast<std::size_t>(size)})) {
            return systemFailure();
        }
    }
    return copy.close() ? draft.finish() : systemFailure();
}

// Whatever makes link() fail, a name already taken included, leads to copyFile(), which replaces
// `to`.
Result<void> linkFile(const fs::path& from, const fs::path& to) {
    return link(from.c_str(), to.c_str()) == 0 ? Result<void>() : copyFile(from, to);
}

Result<void> copyFolder(const fs::path& from, const fs::path& to, decltype(copyFile)& copy) {
    std::error_code error;
    fs::create_directories(to, error);
    for (fs::directory_iterator entry(from, error), end; !error && entry != end;
         entry.increment(error)) {
        const fs::path target = to / entry->path().filename();
        // is_directory() follows links, so a link to a folder becomes a real folder with copies of
        // what lies there.
        const auto copied =
            entry->is_directory(error) ? copyFolder(*entry, target, copy) : copy(*entry, target);
        if (!copied) return copied;
    }
    return error ? systemFailure(error.value()) : Result<void>();
}

Result<void> moveFile(const fs::path& from, const fs::path& to) {
    // What was written just now must be on the disk before it replaces anything.
    if (const OpenFile source(openPlain(from)); source) fsync(source.descriptor());
    if (rename(from.c_str(), to.c_str()) == 0) return {};
    // EXDEV means another file system, which only a copy can reach. If the source can't be removed
    // afterwards, both files remain and the failure is reported.
    if (errno != EXDEV) return systemFailure();
    if (auto copied = copyFile(from, to); !copied) return copied;
    if (unlink(from.c_str()) != 0) return systemFailure();
    return {};
}

Result<void> renameIfFree(const fs::path& from, const fs::path& to) {
    if (renameat2(AT_FDCWD, from.c_str(), AT_FDCWD, to.c_str(), RENAME_NOREPLACE) == 0) return {};
    // Some file systems can't do both at once.
    if (errno == EINVAL) {
        std::error_code error;
        // A link that leads nowhere takes the name, too, so the link itself is looked at.
        const bool taken = fs::exists(fs::symlink_status(to, error));
        if (!taken && rename(from.c_str(), to.c_str()) == 0) return {};
        // Gives the same reason as a file system that does both at once.
        if (taken) errno = EEXIST;
    }
    return systemFailure();
}

Result<void> renameAll(const std::vector<std::pair<fs::path, fs::path>>& renames) {
    std::vector<std::pair<fs::path, fs::path>> done;
    for (const auto& [from, to] : renames) {
        std::error_code error;
        // Only a source known to be absent is skipped; one that can't be examined goes on to the
        // rename, which reports why.
        if (fs::symlink_status(from, error).type() == fs::file_type::not_found) continue;
        if (auto renamed = renameIfFree(from, to); !renamed) {
            // Undone from the last to the first. After b to c and a to b, the second must go back
            // first, or b's old name would still be taken.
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
