/*
 * Collects the files of a pack in the folder of a draft. begin() comes first, as it makes that
 * folder; the other calls put single files into it.
 */
#include "packs/storage/PackWriter.h"

#include "packs/storage/packJson.h"

namespace fs = std::filesystem;

Result<void> PackWriter::begin(const fs::path& like) {
    std::error_code error;
    fs::create_directories(workFolder(), error);
    if (error) return systemFailure(error.value());
    // Without a pack to start from, the draft stays empty, which is no failure.
    if (!fs::exists(like, error)) return {};
    // What stays as it is in the same pack needn't be written again.
    return copyFolder(like, workFolder(), like == m_pack ? linkFile : copyFile);
}

Result<void> PackWriter::write(const std::string& name, const Json::Value& document) {
    const auto text = formatPackJson(document);
    return text ? writeWhole(workFolder() / name, *text) : Failure{text.error()};
}

Result<void> PackWriter::tag(const std::string& name) {
    return writeWhole(workFolder() / name, "");
}

Result<void> PackWriter::copy(const fs::path& file) {
    // Only the last part of the path counts, so the file lands directly in the draft.
    return copyFile(file, workFolder() / file.filename());
}

Result<void> PackWriter::move(const fs::path& file) {
    return moveFile(file, workFolder() / file.filename());
}
