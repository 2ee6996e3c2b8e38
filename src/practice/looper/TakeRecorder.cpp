#include "practice/looper/TakeRecorder.h"

#include <algorithm>

#include "practice/looper/takeFiles.h"

namespace {

void writeHead(SampleFile& file, const Take& take) {
    const SamplerFileHead head = take.head();
    file.write(0, std::as_bytes(std::span(&head, 1)));
}

void fadeOutUntil(SampleFile& file, int end) {
    Packet sound;
    file.read(offsetOfFrame(end - kPacketFrames), sound);
    for (int i = 0; i < kPacketFrames; ++i) sound[i] *= packetFade(1.0f, 0.0f, i);
    file.write(offsetOfFrame(end - kPacketFrames), sound);
}

}  // namespace

Result<void> TakeRecorder::writeRecorded() {
    if (!m_file) {
        m_file.emplace(nextTakePath(), SampleFile::Mode::Create);
        writeHead(*m_file, m_take);
    }
    while (m_saved < m_recorded) {
        const int at = m_saved % kRingFrames;
        const int count = std::min({m_recorded - m_saved, kRingFrames - at, kPacketFrames});
        m_file->write(offsetOfFrame(m_saved), std::span(m_ring).subspan(at, count));
        m_saved += count;
    }
    const auto written = m_file->result();
    if (!written) return Failure{"The recording has ended early: " + written.error()};
    return {};
}

Result<void> TakeRecorder::markEnd() {
    auto written = writeRecorded();
    Take ended = m_take;
    ended.tailPackets = kRecordedTailPackets;
    writeHead(*m_file, ended);
    return written;
}

Result<void> TakeRecorder::finish(const Take& take) {
    auto written = writeRecorded();
    if (written) {
        m_file->resize(offsetOfFrame(take.frames()));
        writeHead(*m_file, take);
        m_file->flush();
        written = m_file->result();
    }
    m_file.reset();
    return written;
}

void TakeRecorder::drop() {
    m_file.reset();
    removeTake(nextTakePath());
}

Result<void> TakeRecorder::completeCutOff() {
    const auto reader = SamplerFileReader::open(nextTakePath());
    if (!reader || (*reader)->head().loopSamples > 0) return {};
    const SamplerFileHead& head = (*reader)->head();
    const Take recording{head.sampleRate, head.tempo, head.beatsPerMeasure};
    const int recorded = (*reader)->getLength();
    if (!recording.hasBars() || recording.isTooShort(recorded)) return {};

    Take take = recording.trimmed(recorded);
    const bool isEndMarked = head.tailSamples > 0;
    if (!isEndMarked && take.frames() < recorded) take = take.ofBars(take.bars() + 1);
    SampleFile file(nextTakePath(), SampleFile::Mode::Update);
    file.resize(offsetOfFrame(take.frames()));
    if (recorded < take.frames()) fadeOutUntil(file, recorded);  // silence follows
    writeHead(file, take);
    file.flush();
    return file.result();
}
