#pragma once

#include <array>
#include <filesystem>

#include "media/SamplerFileReader.h"

/// The looper counts in packets of this length, whatever the block.
inline constexpr int kPacketFrames = 256;
inline constexpr int kRingPackets = 1024;
inline constexpr int kMostTailPackets = 4;
inline constexpr int kRecordedTailPackets = 2;

using Packet = std::array<float, kPacketFrames>;

/// What switches in a loop does so over one packet: where that gain stands at one of its frames.
constexpr float packetFade(float from, float to, int frame) {
    return from + (to - from) * static_cast<float>(frame) / kPacketFrames;
}

/// Where a frame lies in a take file, in bytes.
constexpr int64_t offsetOfFrame(int64_t frame) {
    return SamplerFileHead::kSize + frame * int64_t{sizeof(float)};
}

/// The shape of a take: a loop, and a tail that fades out over the loop's start. The loop is as
/// long as its bars, so its last packet is mostly a shorter one, and the tail's follow that.
struct Take {
    int rateHz = 44100;
    float tempo = 120.0f;
    int beatsPerMeasure = 4;
    int loopFrames = 0;
    int tailPackets = 0;

    bool operator==(const Take&) const = default;

    /// Of a file that is fit to be played.
    static Result<Take> of(const std::filesystem::path& file);
    SamplerFileHead head() const;

    int loopPackets() const noexcept { return (loopFrames + kPacketFrames - 1) / kPacketFrames; }
    int packets() const noexcept { return loopPackets() + tailPackets; }
    int frames() const noexcept { return loopFrames + tailPackets * kPacketFrames; }
    int framesOf(int packet) const noexcept {
        return packet == loopPackets() - 1 ? loopFrames - packet * kPacketFrames : kPacketFrames;
    }
    /// Where a packet lies in the file.
    int64_t offsetOf(int packet) const noexcept {
        const int missing = loopPackets() * kPacketFrames - loopFrames;
        return offsetOfFrame(packet * kPacketFrames - (packet < loopPackets() ? 0 : missing));
    }

    double framesPerBeat() const noexcept { return 60.0 / tempo * rateHz; }
    /// The bar, from 1, that is reached after so many packets.
    int barAfter(int packets) const noexcept;
    /// The nearest whole number, and at least 1.
    int bars() const noexcept;
    Take ofBars(int count) const noexcept;
    /// A recording of so many frames, cut or padded to the nearest bar line.
    Take trimmed(int recorded) const noexcept;
    /// A recording of under half a second isn't kept: the second of two taps on Record must not
    /// cost the loop that was there.
    bool isTooShort(int recorded) const noexcept { return recorded < rateHz / 2; }
    /// Tempo and beats make sense, whoever wrote them.
    bool hasBars() const noexcept;

private:
    double framesPerBar() const noexcept { return framesPerBeat() * beatsPerMeasure; }
};
