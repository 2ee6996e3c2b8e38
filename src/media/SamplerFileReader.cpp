/*
 * Streams the float samples of a sampler's take straight from disk. `open` checks the head against
 * the file's size, so that later reads can rely on its counts. At first the stream covers all
 * samples in the file; `closeLoop` shortens it to the loop and keeps the tail in memory, which
 * `getSamples` then blends into the loop's start.
 */
#include "media/SamplerFileReader.h"

#include <algorithm>
#include <cmath>
#include <limits>

Result<std::unique_ptr<SamplerFileReader>> SamplerFileReader::open(
    const std::filesystem::path& file) {
    std::unique_ptr<SamplerFileReader> reader(new SamplerFileReader);
    SamplerFileHead& head = reader->m_head;
    reader->m_file.open(file, std::ios::binary);
    if (!reader->m_file) {
        return Failure{file.filename().string() + " can't be read: " + systemFailure().reason};
    }
    reader->m_file.read(reinterpret_cast<char*>(&head), sizeof head);
    std::error_code error;
    const auto size = std::filesystem::file_size(file, error);
    if (!reader->m_file || error || size < SamplerFileHead::kSize) {
        return Failure{file.filename().string() + " is no take of the sampler"};
    }
    // Whole samples only: 4002 bytes after the head make 1000, and the last 2 bytes are ignored.
    const auto samples = (size - SamplerFileHead::kSize) / sizeof(float);
    // In 64 bits, as the sum of two large counts could overflow an int.
    const auto promised = int64_t{head.loopSamples} + head.tailSamples;
    // More samples than promised are fine, since both counts can still be 0. The upper limit
    // exists because positions are ints.
    if (head.sampleRate <= 0 || head.loopSamples < 0 || head.tailSamples < 0 ||
        samples < static_cast<std::uintmax_t>(promised) ||
        samples > std::numeric_limits<int>::max()) {
        return Failure{file.filename().string() + " is damaged"};
    }
    reader->m_length = static_cast<int>(samples);
    reader->setPosition(0);
    return reader;
}

void SamplerFileReader::setPosition(int frame) {
    m_position = std::clamp(frame, 0, m_length);
    // A read that hit the end leaves the stream in a failed state, in which seeking would do
    // nothing.
    m_file.clear();
    m_file.seekg(SamplerFileHead::kSize + std::streamoff{m_position} * 4);
}

// The tail is read while `m_length` still reaches over it and `m_tail` is empty, so it comes out
// unmixed. Call it once: afterwards the tail lies beyond the stream's end.
void SamplerFileReader::closeLoop() {
    std::vector<float> tail(static_cast<std::size_t>(m_head.tailSamples));
    float* channel = tail.data();
    setPosition(m_head.loopSamples);
    getSamples(&channel, m_head.tailSamples);
    m_tail = std::move(tail);
    m_length = m_head.loopSamples;
    setPosition(0);
}

int SamplerFileReader::getSamples(float** channels, int frames) {
    const int count = std::clamp(frames, 0, m_length - m_position);
    m_file.read(reinterpret_cast<char*>(channels[0]), std::streamoff{count} * 4);
    const int read = static_cast<int>(m_file.gcount() / 4);
    // A NaN or an infinity would spread through later mixing and filtering, so it becomes silence.
    std::replace_if(
        channels[0], channels[0] + read, [](float x) { return !std::isfinite(x); }, 0.0f);
    for (int i = 0; i < read && m_position + i < std::ssize(m_tail); ++i) {
        const int at = m_position + i;
        // With a tail of 100 samples, sample 0 is all tail, sample 25 is a quarter loop and three
        // quarters tail, and from 100 on the loop plays alone.
        const float fadeIn = static_cast<float>(at) / static_cast<float>(m_tail.size());
        channels[0][i] = channels[0][i] * fadeIn + m_tail[at] * (1.0f - fadeIn);
    }
    m_position += read;
    return read;
}
