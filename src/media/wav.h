#pragma once

#include <cstddef>
#include <filesystem>
#include <vector>

#include "core/Result.h"

/// A whole sound in memory: all channels are equally long.
struct Sound {
    int rateHz = 44100;
    std::vector<std::vector<float>> channels;

    std::size_t frames() const noexcept { return channels.empty() ? 0 : channels[0].size(); }
};

/// Reads a whole file, as AudioFileReader does.
Result<Sound> readWav(const std::filesystem::path& file);

/// Writes 32-bit float samples as they are, also beyond -1 and 1. Leaves no file when it fails.
Result<void> writeWav(const std::filesystem::path& file, const Sound& sound);
