#pragma once

#include <filesystem>
#include <string>

class OutputVolume;

/// Where a sound of this name is exported to: "Voxari" in the player's music folder. What other
/// systems allow in no file name becomes "-".
std::filesystem::path exportFileOf(const std::string& name);
/// The same as the player sees it, from his music folder on: "Music/Voxari/Riff.m4a".
std::string shownExportPath(const std::filesystem::path& file);
/// Exports are as loud as the output. This tells the player so.
std::string exportLevelText(const OutputVolume& volume);
