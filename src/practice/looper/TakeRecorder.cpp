#include "practice/looper/TakeRecorder.h"

#include "practice/looper/takeFiles.h"

namespace {

void writeHead(SampleFile& file, const Take& take) {
    const SamplerFileHead head = take.head();
    file.write(0, std::as_bytes(std::span(&head, 1)));
}

void fadeOut(SampleFile& file, int packet) {
    Packet sound;
    file.read(offsetOfPacket(packet), sound);
    for (int i = 0; i < kPacketFrames; ++i) sound[i] *= packetFade(1.0f, 0.0f, i);
    file.write(offsetOfPacket(packet), sound);
}

}  // namespace

Result<void> TakeRecorder::writeRecorded() {
    if (!m_file) {
        m_file.emplace(nextTakePath(), SampleFile::Mode::Create);
        writeHead(*m_file, m_take);
    }
    for (; m_saved < m_recorded; ++m_saved) m_file->write(offsetOfPacket(m_saved), packet(m_saved));
    const auto written = m_file->result();
    if (!written) return Failure{"The recording has ended early: " + written.error()};
    return {};
}

Result<void> TakeRecorder::finish(const Take& take) {
    auto written = writeRecorded();
    if (written) {
        m_file->resize(offsetOfPacket(take.loopPackets + take.tailPackets));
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
    const int recorded = (*reader)->getLength() / kPacketFrames;
    if (!recording.hasBars() || recording.isTooShort(recorded)) return {};

    Take take = recording.trimmed(recorded);
    // Nobody has chosen this end, so no sound is cut off for the nearest bar line.
    if (take.loopPackets + take.tailPackets < recorded) take = take.ofBars(take.bars() + 1);
    const int packets = take.loopPackets + take.tailPackets;
    SampleFile file(nextTakePath(), SampleFile::Mode::Update);
    file.resize(offsetOfPacket(recorded));  // a part of a packet would click
    file.resize(offsetOfPacket(packets));
    if (recorded < packets) fadeOut(file, recorded - 1);  // silence follows
    writeHead(file, take);
    file.flush();
    return file.result();
}
