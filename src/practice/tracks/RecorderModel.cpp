// The recorder's main thread and disk threads.

#include "practice/tracks/RecorderModel.h"

#include <utility>

#include "practice/tracks/trackFiles.h"

using enum RecorderState;

RecorderModel::~RecorderModel() {
    if (m_recordingTrack >= 0) closeTake();
    waitForDisk();
}

void RecorderModel::SetFormat(const SystemParam& newFormat, uint32_t) {
    const RouteClass route = newFormat.routeType;
    m_sumsToMono = !newFormat.audiobusConnected &&
                   (route == RouteClass::HeadphonesWithMicrophone || route == RouteClass::Headset);
    const int rate = newFormat.sampleRate;
    if (rate == m_rateHz || rate == SystemParam().sampleRate) return;
    stand();
    m_rateHz = rate;
}

void RecorderModel::setFolder(const std::filesystem::path& folder) {
    createTrackFiles(folder);
    for (int track = 0; track < kTracks; ++track) {
        m_tracks[track].frames = framesOfTrack(folder, track);
    }
    writer.post([this, folder] { m_folder = folder; });
    prime();
}

void RecorderModel::setChannels(const RecorderChannels& channels) {
    const ScopeLock held(m_lock);
    m_mixer.setChannels(channels);
}

void RecorderModel::play() { start(Playing, -1, 0); }

void RecorderModel::record(int track, int countInBeats) {
    start(countInBeats > 0 ? Counting : Recording, track, countInBeats);
}

void RecorderModel::stand() {
    if (m_state != Standing) start(Standing, -1, 0);
}

void RecorderModel::start(RecorderState state, int track, int countInBeats) {
    bool hasRecorded = false;
    {
        const ScopeLock held(m_lock);
        if (state == Standing && m_isMoving) renderFadeOut();
        if (state == Standing || state == Playing) m_isMoving = state == Playing;
        hasRecorded = std::exchange(m_recordingTrack, -1) >= 0;
        m_wantedTrack = track;
        m_beatsLeft = countInBeats;
        m_isLate = false;
        m_state = state;
        m_isNeeded = true;
    }
    if (hasRecorded) closeTake();
    state == Standing ? Deactivate() : Activate();
}

void RecorderModel::rewind() {
    m_position = 0;
    prime();
}

Result<void> RecorderModel::takeFailure() {
    if (m_hasOverrun.exchange(false)) {
        return Failure{"The disk was too slow: the recording has ended early."};
    }
    const std::lock_guard held(m_failureLock);
    return std::exchange(m_failure, {});
}

void RecorderModel::closeTake() {
    writer.post([this] {
        writeTake(true);
        m_takenTrack = m_take.writtenTrack();
        m_take.close();
    });
}

/// Once the writer is through with the last take.
void RecorderModel::prime() {
    ++m_primesWanted;
    const auto openAll = [this](const std::filesystem::path& folder) {
        for (int track = 0; track < kTracks; ++track) {
            m_tracks[track].frames = framesOfTrack(folder, track);
            for (int c = 0; c < kTrackChannels; ++c) {
                m_tracks[track].buffers[c].open(filePathOfTrack(folder, track, c));
            }
        }
        fillRings();
        ++m_primesDone;
    };
    writer.post([=, this] { reader.post([=, folder = m_folder] { openAll(folder); }); });
}

void RecorderModel::writeTake(bool isOver) {
    if (auto written = m_take.write(m_folder, isOver); !written) {
        const std::lock_guard held(m_failureLock);
        m_failure = Failure{"The recording has ended early: " + written.error()};
    }
}

void RecorderModel::fillRings() {
    for (Track& track : m_tracks) {
        for (RecorderFileBuffer& buffer : track.buffers) buffer.fill(m_position);
    }
}
