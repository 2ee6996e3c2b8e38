#include "app/files/exports.h"

#include <cmath>

#include "app/OutputVolume.h"
#include "app/desktop/musicFolder.h"

namespace {

constexpr float kQuietDb = -12.0f;

}  // namespace

std::filesystem::path exportFileOf(const std::string& name) {
    const std::filesystem::path folder = musicFolder() / "Voxari";
    std::error_code error;  // whoever writes there will find out
    create_directories(folder, error);
    return folder / (name + ".m4a");
}

std::string shownExportPath(const std::filesystem::path& file) {
    return file.lexically_relative(musicFolder().parent_path());
}

std::string quietExportText(const OutputVolume& volume) {
    const float db = volume.volumeInDb();
    if (db > kQuietDb) return {};
    const std::string level =
        db < -99.0f ? "off" : "at −" + std::to_string(std::lround(-db)) + " dB";
    return "The volume is " + level + ", and the file will be as quiet";
}
