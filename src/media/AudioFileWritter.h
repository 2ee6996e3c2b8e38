#pragma once

#include <filesystem>
#include <functional>

#include "core/Result.h"
#include "media/IAudioReadableStream.h"

/// Writes all that a stream still has into an audio file: "*.wav" holds 16-bit samples at 44,100
/// Hz, any other name AAC in an M4A container at 160 kbit/s.
class AudioFileWritter {
public:
    /// Of an M4A file; 0 stands for the stream's own.
    struct OutputFormat {
        int sampleRate = 0;
        int channels = 0;
    };
    OutputFormat outputFormat;
    float outputVolumeMultiplier = 0.0f;  // 0 and 1 change nothing

    using Progress = std::function<void(float part)>;  // up to 1, after each block that was read

    /// Returns when the file is complete. If that fails, what stood there before stays.
    Result<void> WriteStream(IAudioReadableStream& stream, const std::filesystem::path& file,
                             const Progress& progress = {});
};
