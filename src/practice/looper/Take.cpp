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
    const Take take{head.sampleRate, head.tempo, head.beatsPerMeasure,
                    head.loopSamples / kPacketFrames, head.tailSamples / kPacketFrames};
    const int spare = (*reader)->getLength() / kPacketFrames - take.loopPackets - take.tailPackets;
    if (!take.hasBars() || take.loopPackets < 1 || take.tailPackets > kMostTailPackets ||
        spare > 1) {
        return Failure{file.filename().string() + " is damaged"};
    }
    return take;
}

SamplerFileHead Take::head() const {
    return {rateHz,
            kPacketFrames,
            tempo,
            beatsPerMeasure,
            loopPackets * kPacketFrames,
            tailPackets * kPacketFrames};
}

bool Take::hasBars() const noexcept {
    return std::isfinite(tempo) && tempo > 0.0f && beatsPerMeasure >= 1;
}

float Take::packetsPerBar() const noexcept {
    return static_cast<float>(framesPerBeat() / kPacketFrames * beatsPerMeasure);
}

int Take::barAfter(int packets) const noexcept {
    const double beats = std::floor(double{kPacketFrames} * packets / framesPerBeat());
    return static_cast<int>(std::min(beats / beatsPerMeasure, kMostBars)) + 1;
}

int Take::bars() const noexcept {
    const double nearest = static_cast<float>(loopPackets + tailPackets) / packetsPerBar() + 0.5;
    return static_cast<int>(std::clamp(nearest, 1.0, kMostBars));
}

Take Take::ofBars(int count) const noexcept {
    constexpr float kMostPackets = 1 << 30;
    const int packets = static_cast<int>(std::min(packetsPerBar() * float(count), kMostPackets));
    return {rateHz, tempo, beatsPerMeasure, packets + packets % 2, kRecordedTailPackets};
}

Take Take::trimmed(int recorded) const noexcept {
    const int up = static_cast<int>(static_cast<float>(recorded) / packetsPerBar() + 1.0f);
    const Take longer = ofBars(up);
    const Take shorter = ofBars(up - 1);
    const bool isPadded =
        up == 1 || longer.loopPackets - recorded <= recorded - shorter.loopPackets;
    return isPadded ? longer : shorter;
}
