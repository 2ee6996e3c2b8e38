#include "control/controlFiles.h"

#include "core/events/PlayerNews.h"
#include "core/files/files.h"

namespace {

Result<void> replace(const std::filesystem::path& file, std::string_view content,
                     const ControlParser& parse) {
    std::error_code ignored;
    std::filesystem::create_directories(file.parent_path(), ignored);
    if (std::filesystem::exists(file, ignored) && readControlFile(file, parse).isNull()) {
        if (const auto aside = putAside(file); !aside) return Failure{aside.error()};
    }
    return writeWhole(file, content);
}

}  // namespace

Json::Value readControlFile(const std::filesystem::path& file, const ControlParser& parse) {
    const auto bytes = readWhole(file, 1 << 16);
    if (!bytes) return {};
    const auto content = parse(*bytes);
    return content && content->isObject() ? *content : Json::Value();
}

void writeControlFile(const std::filesystem::path& file, std::string_view content,
                      const ControlParser& parse) {
    const auto written = replace(file, content, parse);
    if (!written) tellPlayer("The assignment could not be saved. " + written.error());
}
