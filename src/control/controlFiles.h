#pragma once

#include <filesystem>
#include <string_view>

/// Saves a scene or the MIDI table. The player is told of a failure.
void writeControlFile(const std::filesystem::path& file, std::string_view content);
