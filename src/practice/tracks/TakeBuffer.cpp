#include "practice/tracks/TakeBuffer.h"

#include <algorithm>

#include "practice/tracks/trackFiles.h"

void TakeBuffer::begin(int track, int64_t position) noexcept {
    m_track = track;
    m_start = m_written = m_end = position;
    m_isOpen = true;
}

bool TakeBuffer::push(const StereoSlice& input) noexcept {
    const int64_t end = m_end, count = std::ssize(input[0]);
    if (end + count - m_written > kRingFrames) return false;
    const int64_t at = end % kRingFrames, untilWrap = std::min(count, kRingFrames - at);
    for (int c = 0; c < kTrackChannels; ++c) {
        std::ranges::copy(input[c].first(untilWrap), m_channels[c].ring.begin() + at);
        std::ranges::copy(input[c].subspan(untilWrap), m_channels[c].ring.begin());
    }
    m_end.store(end + count, std::memory_order_release);
    return true;
}

Result<void> TakeBuffer::write(const std::filesystem::path& folder) {
    if (!m_isOpen || m_hasFailed) return {};
    for (const int64_t end = m_end; m_written < end;) {
        const int64_t at = m_written % kRingFrames;
        const int64_t count = std::min(end - m_written, kRingFrames - at);
        for (int c = 0; c < kTrackChannels; ++c) {
            auto& [ring, file] = m_channels[c];
            if (!file) {
                createTrackFiles(folder);  // somebody may have deleted them
                file.emplace(filePathOfTrack(folder, m_track, c), SampleFile::Mode::Update);
            }
            file->write(byteOfFrame(m_written), std::span<const float>(ring).subspan(at, count));
            m_hasFailed = !file->result();
            if (m_hasFailed) return file->result();
        }
        m_written += count;
    }
    return {};
}

void TakeBuffer::close() {
    for (Channel& channel : m_channels) channel.file.reset();
    m_hasFailed = false;
    m_isOpen = false;
}
