#pragma once

#include <filesystem>
#include <functional>
#include <string_view>

#include "core/formats/json.h"

using ControlParser = std::function<Result<Json::Value>(std::string_view)>;

/// A scene or a MIDI table of up to 64 KB. Null unless the file holds a dictionary.
Json::Value readControlFile(const std::filesystem::path& file, const ControlParser& parse);
/// Puts aside a file that can't be read before it replaces it. The player is told of a failure.
void writeControlFile(const std::filesystem::path& file, std::string_view content,
                      const ControlParser& parse);
