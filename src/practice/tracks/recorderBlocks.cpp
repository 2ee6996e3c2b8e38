// What the recorder does with a block.

#include <algorithm>
#include <cmath>
#include <utility>

#include "practice/tracks/RecorderModel.h"
#include "practice/tracks/trackFiles.h"

using enum RecorderState;

int RecorderModel::Process(const ProcessBuffers& buffers) noexcept {
    // Tested before the lock, so an idle recorder costs next to nothing. The outputs are left
    // alone then.
    if (!m_isNeeded) return 0;
    const ScopeLock held(m_lock);
    const int frames = buffers.frames();
    for (int c = 0; c < buffers.channels; ++c) buffers.outputs[c].resize(frames);
    for (int done = 0; done < frames;) {
        // Each pass handles one slice of at most kSliceFrames. countIn() may cut it short, so that
        // a take can begin at the start of the next one.
        const int count = countIn(std::min(frames - done, kSliceFrames));
        const StereoSlice sound = m_slice.first(count);
        for (int c = 0; c < kTrackChannels; ++c) {
            // With one channel, the modulo feeds the same input to both sides, and below sends
            // just the left side to the output. It needs at least one channel.
            const AutoBuffer& input = buffers.inputs[c % buffers.channels];
            std::ranges::copy(input.span().subspan(done, count), sound[c].begin());
        }
        renderSlice(sound);
        for (int c = 0; c < buffers.channels; ++c) {
            std::ranges::copy(sound[c % kTrackChannels], buffers.outputs[c].buffer() + done);
        }
        done += count;
    }
    // The recorder drops out once nothing is left to do: it stands, the last ramp has been played
    // to its end, and the guitar passes through unchanged.
    if (m_state == Standing && m_fadeOutFrame == kSliceFrames && m_mixer.isGuitarUntouched()) {
        m_isNeeded = false;
    }
    return 1;
}

double RecorderModel::beat() const noexcept {
    // At 48000 Hz and 120 beats per minute, frame 96000 is beat 4, which in a measure of four is 0
    // again.
    const double beats = m_position / (60.0 * m_rateHz) * m_metronome->getTempo();
    return std::fmod(beats, m_metronome->getBeatsPerMeasure());
}

void RecorderModel::alignClick() noexcept {
    if (m_metronome->isActive() && !m_metronome->isLocked()) {
        m_metronome->setBeatPosition(static_cast<float>(beat()));
    }
}

/// How many of the frames make the next slice: the take begins with the frame of its beat.
int RecorderModel::countIn(int frames) noexcept {
    if (m_state != Counting) return frames;
    constexpr double kRounding = 1e-6;
    // Beats are counted down rather than frames, so a change of tempo during the count-in applies
    // from the next slice on.
    const double framesPerBeat = 60.0 * m_rateHz / m_metronome->getTempo();
    // At 48000 Hz and 120 beats per minute a beat has 24000 frames, so 0.01 beats left make a
    // slice of 240. The next call finds 0 and starts recording. The small addition keeps a product
    // of 239.9999999 from being cut to 239.
    const int count = std::min(frames, static_cast<int>(m_beatsLeft * framesPerBeat + kRounding));
    if (count <= 0) {
        m_state = Recording;
        return frames;
    }
    m_beatsLeft -= count / framesPerBeat;
    return count;
}

void RecorderModel::beginTake() noexcept {
    if (!arePrimed() || !m_take.isFree()) {
        // m_wantedTrack stays set, so the next slice tries again. Tracks that are already moving
        // play on meanwhile and don't count as late.
        m_isLate = !m_isMoving;
        return;
    }
    m_recordingTrack = std::exchange(m_wantedTrack, -1);
    m_take.begin(m_recordingTrack, m_position);
    m_isMoving = true;
}

void RecorderModel::renderSlice(const StereoSlice& sound) noexcept {
    const int frames = static_cast<int>(sound[0].size());
    if (m_state == Recording && m_wantedTrack >= 0) beginTake();
    if (m_state == Recording && m_recordingTrack >= 0) {
        // Grows up to the start of this slice and never shrinks: recording into the middle of a
        // longer track keeps its length.
        auto& length = m_tracks[m_recordingTrack].frames;
        length = std::max(length.load(), m_position.load());
        // The slice is still the bare input here. The steps below turn the same memory into the
        // output, so the take must be pushed before them. If it can't be, recording ends but the
        // tracks play on.
        if (!m_take.push(sound)) {
            m_hasOverrun = true;
            m_state = Playing;
        }
    }
    m_mixer.advance(frames);
    m_mixer.passGuitar(sound, m_recordingTrack);
    addFadeOut(sound);
    if (!m_isMoving) return;
    // Position stands still until the rings have caught up; then the click, which ran on, is set
    // back to the position's beat.
    if (!arePrimed()) return (void)(m_isLate = true);
    if (std::exchange(m_isLate, false)) alignClick();
    addTracks(sound, false);
    moveOn(frames * m_stride);
}

void RecorderModel::addTracks(const StereoSlice& sum, bool fadesOut) noexcept {
    const StereoSlice sound = m_trackSlice.first(static_cast<int>(sum[0].size()));
    for (int track = 0; track < kTracks; ++track) {
        // Fetched even if the track is silent, since addTrack() may still have to ramp it down.
        if (!fetch(m_tracks[track], sound)) {
            m_mixer.dropTrack(track);
            continue;
        }
        const bool sounds = !fadesOut && m_mixer.maySound(track, m_recordingTrack);
        // The first beat is there whole; a start in the middle of a sound fades in.
        if (sounds && m_position == 0) m_mixer.skipRamp(track);
        m_mixer.addTrack(track, sound, sounds, sum);
    }
}

/// False after the track's end, and where the disk is late.
bool RecorderModel::fetch(Track& track, const StereoSlice& sound) noexcept {
    if (m_position >= track.frames) return false;
    for (int c = 0; c < kTrackChannels; ++c) {
        // The position counts frames of the track, of which each sample of the slice takes
        // m_stride.
        if (!track.buffers[c].read(m_position, m_stride, sound[c])) return false;
        fadeTrackEnd(sound[c], track.frames - m_position, m_stride);
    }
    if (!m_sumsToMono) return true;
    for (std::size_t i = 0; i < sound[0].size(); ++i) {
        sound[0][i] = sound[1][i] = 0.5f * (sound[0][i] + sound[1][i]);
    }
    return true;
}

void RecorderModel::moveOn(int frames) noexcept {
    constexpr int kChunk = RecorderFileBuffer::kChunkFrames;
    // fetch_add() gives the position before the move. If chunks had 1000 frames, moving 64 on from
    // 2950 would leave the chunk, as 950 + 64 >= 1000.
    const bool leavesChunk = m_position.fetch_add(frames) % kChunk + frames >= kChunk;
    if (!leavesChunk) return;
    // A thread that is so late that its queue is full does it all with one of the calls in there.
    const auto fill = [](void* model) { static_cast<RecorderModel*>(model)->fillRings(); };
    const auto write = [](void* model) { static_cast<RecorderModel*>(model)->writeTake(false); };
    (void)reader.postFromRender(fill, this);
    if (m_recordingTrack >= 0) (void)writer.postFromRender(write, this);
}

/// Stop renders the tracks' last ramp at once: then position and rings are free to change.
void RecorderModel::renderFadeOut() noexcept {
    if (!arePrimed()) return;
    // What is unplayed of an earlier ramp moves to the front, and the new one is added on top, so
    // stopping twice quickly doesn't cut the first off. Once that ramp is fully played,
    // shift_left() returns the beginning and all of it is cleared.
    for (auto& samples : m_fadeOut.samples) {
        std::fill(std::shift_left(samples.begin(), samples.end(), m_fadeOutFrame), samples.end(),
                  0.0f);
    }
    m_fadeOutFrame = 0;
    addTracks(m_fadeOut.first(kSliceFrames), true);
}

void RecorderModel::addFadeOut(const StereoSlice& sum) noexcept {
    // Comes to 0 when the ramp has been played, which makes the call do nothing.
    const int count = std::min(static_cast<int>(sum[0].size()), kSliceFrames - m_fadeOutFrame);
    for (int c = 0; c < kTrackChannels; ++c) {
        for (int i = 0; i < count; ++i) sum[c][i] += m_fadeOut.samples[c][m_fadeOutFrame + i];
    }
    m_fadeOutFrame += count;
}
