// The looper's audio thread. It works through a packet in slices, and takes up what the player has
// asked for when a packet begins.

#include <algorithm>
#include <cmath>
#include <limits>

#include "practice/CountIn.h"
#include "practice/looper/CSamplerModel.h"

using enum SamplerStatus;

namespace {

constexpr float kStartLevel = 0.2f;
constexpr int kStopDelayPackets = 4;
constexpr int kClickHoldPackets = 3;
constexpr float kJustClickedBeats = 0.5f;
constexpr float kPastTheClick = std::numeric_limits<float>::min();
constexpr int kLongestTakePackets = 1 << 22;  // the header counts samples in 31 bits

}  // namespace

/// The looper has three tasks waiting at most, so the queue has room.
template <CSamplerModel::DiskTask task>
void CSamplerModel::post() noexcept {
    (void)m_disk->postFromRender([](void* self) { (static_cast<CSamplerModel*>(self)->*task)(); },
                                 this);
}

void CSamplerModel::callDisk() noexcept {
    if (!m_isDiskCalled.exchange(true)) post<&CSamplerModel::catchUp>();
}

int CSamplerModel::Process(const ProcessBuffers& buffers) noexcept {
    if (m_isHeld.exchange(true, std::memory_order_acquire)) return 0;
    m_hasRendered.store(true, std::memory_order_relaxed);
    m_blockFrame = 0;
    if (m_run == Run::None) beginRun(buffers.inputs[0].span());

    const float guitar = active ? guitarLevel.load() : 1.0f;
    const bool glides = std::exchange(m_hasLevels, true);
    glides ? m_guitar.glideTo(guitar) : m_guitar.jumpTo(guitar);
    (glides && m_run == Run::Playing) ? m_track.glideTo(trackLevel) : m_track.jumpTo(trackLevel);
    const bool writes = m_run != Run::None || !m_guitar.isUnity();
    if (writes) {
        const int frames = buffers.frames();
        for (int c = 0; c < buffers.channels; ++c) buffers.outputs[c].resize(frames);
        while (m_blockFrame < frames) {
            renderSlice(buffers, std::min(frames - m_blockFrame, kPacketFrames - m_packetFrame));
        }
    }
    m_isHeld.store(false, std::memory_order_release);
    return writes;
}

void CSamplerModel::renderSlice(const ProcessBuffers& buffers, int count) noexcept {
    if (m_packetFrame == 0 && m_run == Run::Recording) beginRecordedPacket();
    if (m_packetFrame == 0 && m_run == Run::Playing) beginPlayedPacket();

    const auto sliceOf = [&](AutoBuffer& buffer) {
        return buffer.span().subspan(m_blockFrame, count);
    };
    const SamplerLevel before = m_guitar;
    for (int c = 0; c < buffers.channels; ++c) {
        m_guitar = before;
        m_guitar.apply(sliceOf(buffers.inputs[c]), sliceOf(buffers.outputs[c]));
    }
    const auto guitar = sliceOf(buffers.outputs[0]);
    if (m_run == Run::Recording) {
        float* const to = &m_recorder.packet(m_recorder.recorded())[m_packetFrame];
        for (int i = 0; i < count; ++i) {
            to[i] = guitar[i] * packetFade(1.0f, m_lastGain, m_packetFrame + i);
        }
    } else if (m_run == Run::Playing) {
        Packet space;
        const auto loop = std::span(space).first(count);
        m_player.play(m_packetFrame, guitar, loop);
        m_track.apply(loop, loop);
        for (int c = 0; c < buffers.channels; ++c) {
            const auto out = sliceOf(buffers.outputs[c]);
            for (int i = 0; i < count; ++i) out[i] += loop[i];
        }
    }

    m_blockFrame += count;
    m_packetFrame = (m_packetFrame + count) % kPacketFrames;
    if (m_packetFrame != 0) return;
    switch (m_run) {
        case Run::None: break;
        case Run::Recording: endRecordedPacket(); break;
        case Run::Playing: endPlayedPacket(); break;
        case Run::Pause:
            // The bar line that ended the recording has just had its click.
            m_metronome->setBeatPosition(
                m_metronome->getBeatPosition() < kJustClickedBeats ? kPastTheClick : 0.0f);
            beginPlaying();
            m_status = Playing;
            if (m_barsToRecord == 0) change(Playing, StoppingPlayback);  // the disk has failed
            show(Playing, 1);
    }
}

void CSamplerModel::beginRun(std::span<const float> input) noexcept {
    const Status status = m_status;
    if (status == Playing || status == Overdubbing || status == StoppingPlayback ||
        status == StoppingOverdub) {
        beginPlaying();
    } else if (status == Armed && isTimeToRecord(input) && change(Armed, Recording)) {
        m_metronome->setBeatPosition(0.0f);
        m_recording = {m_rateHz, m_tempo, m_beatsPerMeasure};
        m_recorder.begin();
        m_run = Run::Recording;
        m_packetFrame = 0;
        m_stopDelay = kStopDelayPackets;
        callDisk();  // a file that can't be made shows at once
        show(Recording, 1);
    }
}

bool CSamplerModel::isTimeToRecord(std::span<const float> input) noexcept {
    switch (m_startMode.load()) {
        case SamplerStartMode::Manual: return true;
        case SamplerStartMode::Auto:
            return std::ranges::any_of(input, [](float x) { return std::abs(x) >= kStartLevel; });
        case SamplerStartMode::CountIn:
            const auto counted = static_cast<double>(m_framesCounted += std::ssize(input));
            return counted / Take{m_rateHz, m_tempo}.framesPerBeat() >= CountIn::kBeats;
    }
    return false;
}

void CSamplerModel::beginPlaying() noexcept {
    m_player.begin();
    m_run = Run::Playing;
    m_packetFrame = 0;
    m_packetsElapsed = 0;
}

void CSamplerModel::beginRecordedPacket() noexcept {
    const bool isFull = m_recorder.isFull();
    if (!isFull && (m_status != FinishingRecording || --m_stopDelay > 0)) {
        const int recorded = m_recorder.recorded() + 1;
        const Take take = m_recording.trimmed(recorded);
        const bool endsInSilence =
            m_stopDelay == 1 && recorded < take.loopPackets + take.tailPackets;
        m_lastGain = endsInSilence ? 0.0f : 1.0f;
        return;
    }
    m_hasOverrun = isFull;
    m_recording = m_recording.trimmed(m_recorder.recorded());
    m_status = Finishing;
    show(Finishing, 0);
    if (!isFull && m_recording.bars() == m_barsToRecord) {
        handRecordingToRing();
        m_run = Run::Pause;
        post<&CSamplerModel::endRecordingAndPlay>();
    } else {
        m_run = Run::None;
        post<&CSamplerModel::endRecording>();
    }
}

/// The loop's start is in the ring already, so the first pass needn't wait for the disk.
void CSamplerModel::handRecordingToRing() noexcept {
    constexpr Packet kSilence = {};
    const int recorded = m_recorder.recorded();
    m_ring.rewind(m_recording);
    for (int at = recorded; at < std::min(m_recording.loopPackets, kRingPackets); ++at) {
        m_ring.slot(at).hold(kSilence);
    }
    for (int at = m_recording.loopPackets; LoopSlot & end : m_ring.tail()) {
        end.hold(at < recorded ? m_recorder.packet(at) : kSilence);
        ++at;
    }
}

void CSamplerModel::endRecordedPacket() noexcept {
    const int last = m_recorder.recorded();
    if (last < kRingPackets) m_ring.slot(last).hold(m_recorder.packet(last));
    m_recorder.endPacket();
    m_packetsElapsed = last + 1;
    if ((last + 1) % kQuarterPackets == 0) callDisk();
    if (m_status != Recording) return;
    const int bar = m_recording.barAfter(last + 1);
    if ((m_barsToRecord > 0 && bar > m_barsToRecord) || last >= kLongestTakePackets) {
        m_status = FinishingRecording;
        show(FinishingRecording, m_bar);
    } else if (bar != m_bar) {
        show(Recording, bar);
    }
}

void CSamplerModel::beginPlayedPacket() noexcept {
    using enum LoopPlayer::Mode;
    const Status status = m_status;
    if (m_isUndoWanted.exchange(false)) m_player.beginUndo();
    m_player.beginPacket(status == Playing ? Play : status == Overdubbing ? Overdub : FadeOut);
}

void CSamplerModel::endPlayedPacket() noexcept {
    if (m_player.mode() == LoopPlayer::Mode::FadeOut) {
        m_run = Run::None;
        m_status = Finishing;
        show(Finishing, 0);
        return post<&CSamplerModel::endPlaying>();
    }
    m_ring.advance();
    const int position = m_ring.position();
    m_packetsElapsed = position;
    alignClick(position);
    if (m_ring.isStreamed() && m_ring.played() % kQuarterPackets == 0) callDisk();
    const int bar = std::min(m_ring.take().barAfter(position), m_ring.take().bars());
    if (bar != m_bar) show(m_status, bar);
}

/// The click restarts with every pass. A loop is up to two packets longer than its bars, so the
/// metronome's own downbeat is held back: the two clicks would make a flam.
void CSamplerModel::alignClick(int position) noexcept {
    const Take& take = m_ring.take();
    if (position == 0) {
        m_metronome->setBeatPosition(0.0f);
    } else if (position == take.loopPackets - kClickHoldPackets) {
        const double early = (kClickHoldPackets + 1) * kPacketFrames / take.framesPerBeat();
        m_metronome->setBeatPosition(static_cast<float>(take.beatsPerMeasure - early));
    }
}

void CSamplerModel::show(Status status, int bar) noexcept {
    m_bar = bar;
    if (traced) traced(m_blockFrame, status, bar);
}
