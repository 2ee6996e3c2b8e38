#pragma once

#include <sys/mount.h>

#include <cstdlib>
#include <filesystem>
#include <string>

/// A disk that is easily full.
class SmallDisk {
public:
    explicit SmallDisk(int kilobytes = 64) {
        std::string folder =
            (std::filesystem::temp_directory_path() / "voxari-disk-XXXXXX").string();
        path = mkdtemp(folder.data());
        const std::string size = "size=" + std::to_string(kilobytes) + "k";
        m_mounted = mount("tmpfs", path.c_str(), "tmpfs", 0, size.c_str()) == 0;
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
