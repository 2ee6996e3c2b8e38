/*
 * Creates the folder where needed and writes the content; a failure goes to the player, not to the
 * caller.
 */
#include "control/controlFiles.h"

#include "core/events/PlayerNews.h"
#include "core/files/files.h"

void writeControlFile(const std::filesystem::path& file, std::string_view content) {
    std::error_code ignored;
    std::filesystem::create_directories(file.parent_path(), ignored);
    const auto written = writeWhole(file, content);
    if (!written) tellPlayer("The assignment could not be saved. " + written.error());
}
