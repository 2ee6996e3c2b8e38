/*
 * Lets tests compare the program's own decoding with that of ffmpeg: one helper has ffmpeg make a
 * sound file, the other has it decode a file into a Sound. Both run through the shell and throw
 * the command's text when it fails.
 */
#pragma once

#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <stdexcept>
#include <string>

#include "media/wav.h"
#include "support/folderContent.h"

inline void runTool(const std::string& command) {
    if (std::system(command.c_str()) != 0) throw std::runtime_error(command);
}

/// Has the ffmpeg program make a file of two different channels, 3.01 s long.
inline void makeSound(const std::filesystem::path& file, const std::string& options = "") {
    // The single quotes keep the shell from reading the bar and the parentheses. For ffmpeg the
    // bar parts the two channels; 3.01 s at 44100 Hz are 132741 frames.
    runTool(
        "ffmpeg -v error -y -f lavfi -i 'aevalsrc=0.4*sin(2765*t)+0.2*sin(900*t*t)|"
        "0.3*sin(5000*t)*cos(7*t):d=3.01:s=44100' " +
        options + " " + file.string());
}

/// What the ffmpeg program decodes from a file.
inline Sound decodedByFfmpeg(const std::filesystem::path& file, const std::string& options = "") {
    const std::string decoded = file.string() + ".decoded.wav";
    runTool("ffmpeg -v error -y -i " + file.string() + " " + options + " -c:a pcm_f32le " +
            decoded);
    const std::string bytes = bytesOf(decoded);
    uint16_t channels = 0;
    uint32_t rateHz = 0;
    // In a WAV file that starts with its format chunk, the channel count is at byte 22 and the
    // rate at byte 24. at() throws if the file is too short for them.
    std::memcpy(&channels, &bytes.at(22), sizeof channels);
    std::memcpy(&rateHz, &bytes.at(24), sizeof rateHz);
    Sound sound{static_cast<int>(rateHz), std::vector<std::vector<float>>(channels)};
    // Other chunks may come before the samples, so their chunk is searched for; the 8 skips its
    // name and its size, four bytes each. The samples are interleaved: with two channels, c = 0,
    // 2, 4 go to the first and 1, 3, 5 to the second.
    for (std::size_t at = bytes.find("data") + 8, c = 0; at < bytes.size(); at += sizeof(float)) {
        float sample = 0.0f;
        std::memcpy(&sample, &bytes[at], sizeof sample);
        sound.channels[c++ % channels].push_back(sample);
    }
    return sound;
}
