/*
 * Plays a song into the tree: a BufferingStream prepares the sound on its own thread, and
 * Process() has a SongMixer take it from the stream's ring. The main thread keeps the state that
 * callers see, hands speed, pitch and loop over in tellReadAhead(), and learns in poll() that a
 * file has opened or a song has ended. So loadSong() only begins a load, and finishLoad() sets the
 * length and tells the observers. Until SetFormat() brings a sample rate nothing is opened; then
 * reopen() does it.
 */
#include "song/CVrillModel.h"

#include <algorithm>
#include <cmath>

#include "audio/render/audioElements.h"

namespace {

constexpr int kShortestLoop = 256;

}  // namespace

void addSongElement() {
    audioElements()["AGVrill"] = [] { return new CVrillModel; };
}

void CVrillModel::loadSong(const std::filesystem::path& file) {
    m_songPath = file;
    m_length.reset();
    m_loop = {};
    m_isLoading = !file.empty();
    tellReadAhead(false);
    if (m_rateHz > 0) m_bufferingStream.load(m_songPath, m_rateHz);
    Deactivate();
}

void CVrillModel::finishLoad(const Result<BufferingStream::Opened>& song) {
    m_isLoading = false;
    if (!song) {
        m_length.reset();
        // Takes back a play() that was given while the file was still opening.
        pause();
        return notify(&CVrillModelObserver::OnSongOpened, Result<void>(Failure{song.error()}));
    }
    // A new song gets a loop over its whole length, switched off. After a change of rate the
    // length is still there, and the loop that reopen() has scaled stays.
    if (!hasSong()) m_loop = {false, 0, song->length};
    m_length = song->length;
    m_isCut = song->isCut;
    notify(&CVrillModelObserver::OnSongOpened, Result<void>());
    notify(&CVrillModelObserver::OnLoopSettingChanged);
}

void CVrillModel::play() {
    if (active || (!hasSong() && !m_isLoading)) return;
    // Has to come before Activate(): afterwards a block may already have set it.
    m_hasRendered = false;
    tellReadAhead(true);
    Activate();
}

void CVrillModel::pause() {
    tellReadAhead(false);
    Deactivate();
}

void CVrillModel::setPosition(int frame) {
    if (hasSong()) m_bufferingStream.seek(std::clamp(frame, 0, *m_length), true);
}

void CVrillModel::setLoop(bool on, int start, int end) {
    m_loop = {on, start, end};
    takeNewSettings();
    notify(&CVrillModelObserver::OnLoopSettingChanged);
}

// Sorts and bounds the ends for the read-ahead: 5000 to 1000 in a song of 4000 frames plays as
// 1000 to 4000. m_loop stays as it was given, and without a song the length of 0 turns the loop
// off.
SongLoop CVrillModel::playedLoop() const {
    const int start = std::clamp(std::min(m_loop.start, m_loop.end), 0, getSongLength());
    const int end = std::clamp(std::max(m_loop.start, m_loop.end), 0, getSongLength());
    return {m_loop.isOn && end - start >= kShortestLoop, start, end};
}

void CVrillModel::setSpeed(float factor) { setStretch(m_speed, factor, kSlowest, kFastest); }

void CVrillModel::setPitch(float semitones) {
    setStretch(m_pitch, semitones, -kMostSemitones, kMostSemitones);
}

void CVrillModel::setStretch(std::atomic<float>& knob, float value, float lowest, float highest) {
    // NaN would pass through std::clamp, since comparisons with it are false.
    if (!std::isfinite(value)) return;
    value = std::clamp(value, lowest, highest);
    // The same value again must not flush what was read ahead, nor notify anyone.
    if (knob.exchange(value) == value) return;
    takeNewSettings();
    notify(&CVrillModelObserver::OnKnobsChanged);
}

void CVrillModel::setVolume(float value) {
    if (!std::isfinite(value)) return;
    m_volume = std::clamp(value, 0.0f, 1.0f);
    // Each eighth of the way doubles the gain: 0.5 gives 1, 1 gives 16, and 0 gives 1/16, which
    // isn't silence.
    m_mixer.gain = std::exp2((m_volume - 0.5f) * 8.0f);
    notify(&CVrillModelObserver::OnKnobsChanged);
}

void CVrillModel::tellReadAhead(bool isBuffering) {
    // Semitones become a ratio of frequencies: 5 give 2^(5/12), about 1.33.
    m_bufferingStream.setSettings({isBuffering, m_speed, std::exp2(m_pitch / 12.0f), playedLoop()});
}

/// A song that sounds goes on through what was read ahead. One that doesn't begins with them.
void CVrillModel::takeNewSettings() {
    tellReadAhead(active);
    if (!active || !m_hasRendered) m_bufferingStream.flush();
}

void CVrillModel::poll() {
    if (const auto song = m_bufferingStream.takeOpened()) finishLoad(*song);
    const bool hasEnded = m_bufferingStream.ring().hasEnded();
    const SongLoop loop = playedLoop();
    // Asked before the plain end, so that a song which ran out with a loop on goes back to the
    // loop's start instead of stopping.
    if (loop.isOn && active && (hasEnded || getPosition() > loop.end)) {
        setPosition(loop.start);  // the read-ahead was past the loop's end when that was set
    } else if (hasEnded) {
        tellReadAhead(false);
        // Goes back to the first frame, where the next play() begins. Buffering is off by now, so
        // no pieces are made until then.
        m_bufferingStream.seek(0, false);
        Deactivate();
    }
}

int CVrillModel::Process(const ProcessBuffers& buffers) noexcept {
    m_hasRendered = true;
    return m_mixer.process(buffers, m_bufferingStream.ring(), active);
}

void CVrillModel::SetFormat(const SystemParam& newFormat, uint32_t) {
    m_mixer.foldsToMono = !newFormat.audiobusConnected &&
                          (newFormat.routeType == RouteClass::HeadphonesWithMicrophone ||
                           newFormat.routeType == RouteClass::Headset);
    const int rateHz = newFormat.sampleRate;
    // The rate of a default SystemParam doesn't count as one, and the same rate again needs no new
    // opening.
    if (rateHz == m_rateHz || rateHz == SystemParam().sampleRate) return;
    const double growth = m_rateHz > 0 ? static_cast<double>(rateHz) / m_rateHz : 1.0;
    m_rateHz = rateHz;
    if (hasSong() || m_isLoading) reopen(growth);
}

/// The file is read at another rate from now on, and all else stays: place, loop, and whether it
/// plays.
void CVrillModel::reopen(double growth) {
    // Keeps the place in time: from 48000 to 96000 Hz growth is 2, and frame 1000 becomes 2000.
    const auto scaled = [growth](int frame) { return static_cast<int>(frame * growth); };
    // Read before load(), which sets the wanted place to 0; for the same reason the seek comes
    // after it. The scaled length serves until finishLoad() brings the real one.
    const int position = scaled(getPosition());
    m_loop = {m_loop.isOn, scaled(m_loop.start), scaled(m_loop.end)};
    if (m_length) m_length = scaled(*m_length);
    m_isLoading = true;
    m_bufferingStream.load(m_songPath, m_rateHz);
    m_bufferingStream.seek(position, position > 0);
    tellReadAhead(active);
    NotifyActiveStatusChanged();  // somebody must poll until it has opened
}
