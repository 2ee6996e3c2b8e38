#include "practice/looper/TakeRecorder.h"

#include "practice/looper/takeFiles.h"

Result<void> TakeRecorder::writeRecorded() {
    if (!m_file) m_file.emplace(nextTakePath(), SampleFile::Mode::Create);
    for (; m_saved < m_recorded; ++m_saved) m_file->write(offsetOfPacket(m_saved), packet(m_saved));
    return m_file->result();
}

Result<void> TakeRecorder::finish(const Take& take) {
    if (writeRecorded()) {
        const SamplerFileHead head = take.head();
        m_file->resize(offsetOfPacket(take.loopPackets + take.tailPackets));
        m_file->write(0, std::as_bytes(std::span(&head, 1)));
        m_file->flush();
    }
    const auto written = m_file->result();
    m_file.reset();
    return commitRecording(written);
}

void TakeRecorder::drop() {
    m_file.reset();
    removeTake(nextTakePath());
}
