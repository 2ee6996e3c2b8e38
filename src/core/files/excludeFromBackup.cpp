/*
 * Marks a path with an extended attribute, its value stored without a closing zero.
 */
#include "core/files/excludeFromBackup.h"

#include <sys/xattr.h>

#include <string_view>

bool excludeFromBackup(const std::filesystem::path& path) {
    constexpr std::string_view kNo = "false";
    return setxattr(path.c_str(), "user.xdg.robots.backup", kNo.data(), kNo.size(), 0) == 0;
}
