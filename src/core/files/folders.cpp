/*
 * Finds the folders the program works with and lists the names in them. The base directories come
 * from environment variables or lie below the home, and folderBelow() makes each folder at the
 * call. Resources are searched upwards from the executable. namesIn() hides the drafts of
 * files.cpp, so work in progress doesn't show up in a list.
 */
#include "core/files/folders.h"

#include <linux/capability.h>
#include <pwd.h>
#include <string.h>
#include <sys/fsuid.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>

#include "core/files/files.h"
#include "core/text/lowerCase.h"

namespace fs = std::filesystem;

namespace {

// Without an absolute HOME the user database decides, and "/" is the last resort.
fs::path homePath() {
    if (const char* home = std::getenv("HOME"); home && *home == '/') return home;
    const passwd* user = getpwuid(getuid());
    return user && user->pw_dir ? user->pw_dir : "/";
}

/// A base directory's variable counts only when it holds an absolute path.
fs::path folderBelow(const char* variable, const char* insideHome, const char* name) {
    const char* base = std::getenv(variable);
    const fs::path folder =
        (base && *base == '/' ? fs::path(base) : homePath() / insideHome) / name;
    std::error_code ignored;  // whoever writes there learns the reason
    fs::create_directories(folder, ignored);
    return folder;
}

// For /opt/x/bin/voxari this tries /opt/x/bin, /opt/x and /opt, each with the installed layout
// first; the root itself is left out. If the link can't be read, the path is empty, the loop
// doesn't run and a relative "resources" comes back.
fs::path findResources() {
    std::error_code error;
    const fs::path program = fs::read_symlink("/proc/self/exe", error);
    for (fs::path folder = program.parent_path(); folder != folder.root_path();
         folder = folder.parent_path()) {
        for (const char* name : {"share/voxari/resources", "resources"}) {
            if (fs::is_directory(folder / name, error)) return folder / name;
        }
    }
    return program.parent_path() / "resources";
}

// Names that differ only in case count as equal, so their order among themselves isn't fixed.
bool comesBefore(const std::string& a, const std::string& b) {
    return strverscmp(lowerCase(a).c_str(), lowerCase(b).c_str()) < 0;
}

}  // namespace

fs::path docPath() { return folderBelow("XDG_DATA_HOME", ".local/share", "voxari"); }
fs::path libPath() { return folderBelow("XDG_DATA_HOME", ".local/share", "voxari/Library"); }
fs::path configPath() { return folderBelow("XDG_CONFIG_HOME", ".config", "voxari"); }
fs::path statePath() { return folderBelow("XDG_STATE_HOME", ".local/state", "voxari"); }
fs::path cachePath() { return folderBelow("XDG_CACHE_HOME", ".cache", "voxari"); }
fs::path tmpPath() { return folderBelow("XDG_CACHE_HOME", ".cache", "voxari/tmp"); }

void makeFilesAsOwnerOfHome() {
    struct stat home = {};
    if (geteuid() != 0 || stat(homePath().c_str(), &home) != 0) return;
    __user_cap_header_struct thisThread = {_LINUX_CAPABILITY_VERSION_3, 0};
    __user_cap_data_struct rights[_LINUX_CAPABILITY_U32S_3] = {};
    // Leaving user 0 with setfsuid() clears the file capabilities from the effective set. They are
    // saved here and put back below, so new files get the other owner while root's access stays.
    // This concerns the calling thread and those it starts later.
    const bool areKnown = syscall(SYS_capget, &thisThread, rights) == 0;
    setfsgid(home.st_gid);
    setfsuid(home.st_uid);  // this takes the rights to other people's files, too
    if (areKnown) syscall(SYS_capset, &thisThread, rights);
}

fs::path resourcePath() {
    if (const char* chosen = std::getenv("VOXARI_RESOURCES"); chosen && *chosen) return chosen;
    // The search runs once; the variable above is read at each call.
    static const fs::path found = findResources();
    return found;
}

std::vector<std::string> namesIn(const fs::path& folder, std::string_view extension) {
    std::vector<std::string> names;
    std::error_code error;
    for (fs::directory_iterator entry(folder, error), end; entry != end; entry.increment(error)) {
        std::string name = entry->path().filename().string();
        if (isDraft(name) || !name.ends_with(extension)) continue;
        // With ".json", "Bank 2.json" becomes "Bank 2"; an empty extension cuts nothing.
        name.resize(name.size() - extension.size());
        names.push_back(std::move(name));
    }
    std::ranges::sort(names, comesBefore);
    return names;
}
