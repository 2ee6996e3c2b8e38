#pragma once

#include <sys/mount.h>

#include <cstdlib>
#include <filesystem>
#include <string>

/// A disk of 64 KB that is easily full.
class SmallDisk {
public:
    SmallDisk() {
        std::string folder =
            (std::filesystem::temp_directory_path() / "voxari-disk-XXXXXX").string();
        path = mkdtemp(folder.data());
        m_mounted = mount("tmpfs", path.c_str(), "tmpfs", 0, "size=64k") == 0;
    }
    ~SmallDisk() {
        if (m_mounted) umount2(path.c_str(), MNT_DETACH);
        std::error_code ignored;
        std::filesystem::remove(path, ignored);
    }
    SmallDisk(const SmallDisk&) = delete;
    SmallDisk& operator=(const SmallDisk&) = delete;

    /// False where mounting isn't allowed.
    explicit operator bool() const { return m_mounted; }

    std::filesystem::path path;

private:
    bool m_mounted = false;
};
