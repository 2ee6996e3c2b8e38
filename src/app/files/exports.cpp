#include "app/files/exports.h"

#include "app/OutputVolume.h"
#include "app/desktop/musicFolder.h"

std::filesystem::path exportFileOf(const std::string& name) {
    const std::filesystem::path folder = musicFolder() / "Voxari";
    std::error_code error;  // whoever writes there will find out
    create_directories(folder, error);
    return folder / (name + ".m4a");
}

std::string shownExportPath(const std::filesystem::path& file) {
    return file.lexically_relative(musicFolder().parent_path());
}

std::string exportLevelText(const OutputVolume& volume) {
    return "As loud as the volume at the top right: " + volume.text();
}
