// The looper's main thread and disk thread.

#include "practice/looper/CSamplerModel.h"

#include <utility>

#include "practice/looper/takeFiles.h"

using enum SamplerStatus;

CSamplerModel::~CSamplerModel() {
    finishWithoutBlocks();
    waitForDisk();
}

void CSamplerModel::SetFormat(const SystemParam& newFormat, uint32_t) {
    const int rate = newFormat.sampleRate;
    if (rate == m_rateHz || rate == SystemParam().sampleRate) return;
    finishWithoutBlocks();
    if (m_rateHz.exchange(rate) != 0) return;
    lookAtTake();
    waitForDisk();
}

CSamplerModel::News CSamplerModel::takeNews() {
    const std::lock_guard held(m_newsLock);
    return std::exchange(m_news, {});
}

void CSamplerModel::arm(float tempo, int beatsPerMeasure, SamplerStartMode start, int bars) {
    m_tempo = tempo;
    m_beatsPerMeasure = beatsPerMeasure;
    m_startMode = start;
    m_barsToRecord = bars;
    m_framesCounted = 0;
    m_isUndoWanted = false;
    m_status = Armed;
}

void CSamplerModel::open(const Take& take, bool overdubs) {
    m_isUndoWanted = false;
    m_status = Opening;
    m_disk->post([this, take, overdubs] {
        if (check(m_ring.load(take))) {
            m_isStreaming = true;
            m_metronome->setBeatPosition(0.0f);
            m_bar = 1;
            if (change(Opening, overdubs ? Overdubbing : Playing)) {
                if (!check(m_ring.attach())) stop();
                return;
            }
        }
        check(m_ring.close({}));
        rest();
    });
}

void CSamplerModel::undoStopped() {
    m_status = Finishing;
    m_disk->post([this] {
        check(undoTake());
        rest();
    });
}

void CSamplerModel::lookAtTake() {
    m_status = Finishing;
    m_disk->post([this] {
        readTake();
        rest();
    });
}

void CSamplerModel::toggleOverdub() {
    if (!change(Playing, Overdubbing)) change(Overdubbing, Playing);
}

/// The disk thread calls it too. The order is that in which other threads move the status on.
void CSamplerModel::stop() {
    if (change(Armed, Finishing)) return m_disk->post([this] { rest(); });
    change(Recording, FinishingRecording);
    change(Opening, Finishing);
    change(Playing, StoppingPlayback);
    change(Overdubbing, StoppingOverdub);
}

void CSamplerModel::finishWithoutBlocks() {
    while (m_isHeld.exchange(true)) std::this_thread::yield();
    stop();
    const Status status = m_status;
    const Run run = std::exchange(m_run, Run::None);
    if (run == Run::Recording) {
        if (m_packetFrame > 0) {
            Packet& last = m_recorder.packet(m_recorder.recorded());
            std::fill(last.begin() + m_packetFrame, last.end(), 0.0f);
            m_recorder.endPacket();
        }
        m_recording = m_recording.trimmed(m_recorder.recorded());
        m_status = Finishing;
        m_disk->post([this] { endRecording(); });
    } else if (run != Run::None || status == StoppingPlayback || status == StoppingOverdub) {
        if (run != Run::Playing) m_player.begin();
        if (m_isUndoWanted.exchange(false)) m_player.beginUndo();
        m_status = Finishing;
        m_disk->post([this] { endPlaying(); });
    }
    m_isHeld = false;
}

void CSamplerModel::catchUp() {
    m_isDiskCalled = false;
    if (!check(m_isStreaming ? m_ring.refill() : m_recorder.writeRecorded())) stop();
}

void CSamplerModel::endRecording() {
    if (check(m_recorder.finish(m_recording))) {
        readTake();
        if (m_hasOverrun) check(Failure{"The disk was too slow: the recording has ended early."});
    }
    rest();
}

void CSamplerModel::endRecordingAndPlay() {
    m_isStreaming = true;
    const bool isKept = check(m_recorder.finish(m_recording));
    if (isKept) readTake();
    if (isKept && check(m_ring.attach())) return;
    m_barsToRecord = 0;  // for a first pass that hasn't begun yet
    stop();
}

void CSamplerModel::endPlaying() {
    check(m_ring.close(m_player.undoRest()));
    rest();
}

void CSamplerModel::rest() {
    m_isStreaming = false;
    m_hasOverrun = false;
    m_lastFailure.clear();
    m_bar = m_packetsElapsed = 0;
    std::error_code error;
    m_status = exists(takePath(), error) ? Stopped : Empty;
}

bool CSamplerModel::check(const Result<void>& done) {
    if (done) return true;
    const std::lock_guard held(m_newsLock);
    if (std::exchange(m_lastFailure, done.error()) != done.error()) {
        m_news.failures.push_back(done.error());
    }
    return false;
}

void CSamplerModel::readTake() {
    auto take = Take::of(takePath());
    const std::lock_guard held(m_newsLock);
    m_news.take = std::move(take);
}
