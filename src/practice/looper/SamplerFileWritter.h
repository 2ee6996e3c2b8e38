#pragma once

#include <functional>

#include "media/SamplerFileReader.h"

/// Writes a stream as a take without a tail, two channels as their mean.
struct SamplerFileWritter {
    SamplerFileHead head = {};            // the caller fills in packet size, tempo and beats
    float outputVolumeMultiplier = 0.0f;  // 0 and 1 change nothing
    std::function<void(float part)> progressBlock;

    Result<void> WriteStream(IAudioReadableStream& stream, const std::filesystem::path& file);
};
