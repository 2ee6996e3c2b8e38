#pragma once

#include <cstdint>
#include <filesystem>
#include <fstream>
#include <memory>
#include <vector>

#include "core/Result.h"
#include "media/IAudioReadableStream.h"

/// The start of a sampler's take. Its samples follow from byte 1024 on, 32-bit floats of one
/// channel: first the loop's, then the tail's.
struct SamplerFileHead {
    static constexpr int kSize = 1024;  // in the file

    int32_t sampleRate;
    int32_t packetSize;
    float tempo;
    int32_t beatsPerMeasure;
    int32_t loopSamples;  // 0 while recording
    int32_t tailSamples;  // 0 until its end is chosen
};
static_assert(sizeof(SamplerFileHead) == 24);

/// Reads a sampler's take.
class SamplerFileReader : public IAudioReadableStream {
public:
    static Result<std::unique_ptr<SamplerFileReader>> open(const std::filesystem::path& file);

    int getPosition() override { return m_position; }
    void setPosition(int frame) override;
    int getLength() override { return m_length; }
    int getChannelCount() override { return 1; }
    int getSampleRate() override { return m_head.sampleRate; }
    int getSamples(float** channels, int frames) override;
    const SamplerFileHead& head() const { return m_head; }
    /// For whoever repeats the sound: the loop as its later passes play it, with the tail fading
    /// out over its start. Of a take that is fit to be played.
    void closeLoop();

private:
    SamplerFileReader() = default;

    std::ifstream m_file;
    SamplerFileHead m_head = {};
    std::vector<float> m_tail;  // of a closed loop
    int m_length = 0;
    int m_position = 0;
};
