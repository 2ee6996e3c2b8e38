#include "practice/looper/Take.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double kMostBars = 1e6;  // a file may name any tempo

}  // namespace

Result<Take> Take::of(const std::filesystem::path& file) {
    const auto reader = SamplerFileReader::open(file);
    if (!reader) return Failure{reader.error()};
    const SamplerFileHead& head = (*reader)->head();
    const Take take{head.sampleRate, head.tempo, head.beatsPerMeasure, head.loopSamples,
                    head.tailSamples / kPacketFrames};
    const int spare = (*reader)->getLength() - take.frames();
    if (!take.hasBars() || take.loopFrames < kPacketFrames || take.tailPackets > kMostTailPackets ||
        spare >= 2 * kPacketFrames) {
        return Failure{file.filename().string() + " is damaged"};
    }
    return take;
}

SamplerFileHead Take::head() const {
    return {rateHz, kPacketFrames, tempo, beatsPerMeasure, loopFrames, tailPackets * kPacketFrames};
}

bool Take::hasBars() const noexcept {
    return std::isfinite(tempo) && tempo > 0.0f && beatsPerMeasure >= 1;
}

int Take::barAfter(int packets) const noexcept {
    const double beats = std::floor(double{kPacketFrames} * packets / framesPerBeat());
    return static_cast<int>(std::min(beats / beatsPerMeasure, kMostBars)) + 1;
}

int Take::bars() const noexcept {
    return static_cast<int>(std::clamp(frames() / framesPerBar() + 0.5, 1.0, kMostBars));
}

Take Take::ofBars(int count) const noexcept {
    constexpr double kMostFrames = 1 << 30;
    const double frames = std::round(std::min(framesPerBar() * count, kMostFrames));
    return {rateHz, tempo, beatsPerMeasure, static_cast<int>(frames), kRecordedTailPackets};
}

Take Take::trimmed(int recorded) const noexcept {
    const int up = static_cast<int>(recorded / framesPerBar()) + 1;
    const Take longer = ofBars(up);
    const Take shorter = ofBars(up - 1);
    const bool isPadded = up == 1 || longer.loopFrames - recorded <= recorded - shorter.loopFrames;
    return isPadded ? longer : shorter;
}
