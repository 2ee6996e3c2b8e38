#include "practice/tracks/RecorderFileBuffer.h"

#include <algorithm>

#include "practice/tracks/trackFiles.h"

void RecorderFileBuffer::open(const std::filesystem::path& file) {
    m_file.emplace(file, SampleFile::Mode::Read);
    m_filledTo = 0;
}

void RecorderFileBuffer::fill(int64_t position) {
    const int64_t first = position - position % kChunkFrames;
    for (int64_t at = std::max(first, m_filledTo.load()); at < first + kRingFrames;) {
        m_file->read(byteOfFrame(at), std::span(m_ring).subspan(at % kRingFrames, kChunkFrames));
        m_filledTo = at += kChunkFrames;
    }
}

bool RecorderFileBuffer::read(int64_t position, int stride,
                              std::span<float> samples) const noexcept {
    const auto count = std::ssize(samples);
    if (position + stride * count > m_filledTo) return false;
    const int64_t at = position % kRingFrames;
    if (stride == 1 && at + count <= kRingFrames) {
        std::copy_n(m_ring.begin() + at, count, samples.begin());
    } else {
        for (int i = 0; i < count; ++i) samples[i] = m_ring[(at + stride * i) % kRingFrames];
    }
    return true;
}
