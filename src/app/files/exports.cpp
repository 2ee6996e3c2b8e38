#include "app/files/exports.h"

#include <algorithm>

#include "app/OutputVolume.h"
#include "app/desktop/musicFolder.h"

std::filesystem::path exportFileOf(const std::string& name) {
    // Windows and most USB sticks refuse a file whose name has one of these characters.
    std::string portable = name;
    std::ranges::replace_if(
        portable,
        [](char c) { return std::string_view(R"(<>:"|?*)").find(c) != std::string_view::npos; },
        '-');
    const std::filesystem::path folder = musicFolder() / "Voxari";
    std::error_code error;  // whoever writes there will find out
    create_directories(folder, error);
    return folder / (portable + ".m4a");
}

std::string shownExportPath(const std::filesystem::path& file) {
    return file.lexically_relative(musicFolder().parent_path());
}

std::string exportLevelText(const OutputVolume& volume) {
    return "As loud as the volume at the top right: " + volume.text();
}
