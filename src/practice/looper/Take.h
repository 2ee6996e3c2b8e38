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

/// Where a packet lies in a take file, in bytes.
constexpr int64_t offsetOfPacket(int64_t packet) {
    return SamplerFileHead::kSize + packet * int64_t{sizeof(Packet)};
}

/// The shape of a take: a loop, and a tail that fades out over the loop's start.
struct Take {
    int rateHz = 44100;
    float tempo = 120.0f;
    int beatsPerMeasure = 4;
    int loopPackets = 0;
    int tailPackets = 0;

    bool operator==(const Take&) const = default;

    /// Of a file that is fit to be played.
    static Result<Take> of(const std::filesystem::path& file);
    SamplerFileHead head() const;

    double framesPerBeat() const noexcept { return 60.0 / tempo * rateHz; }
    /// The bar, from 1, that is reached after so many packets.
    int barAfter(int packets) const noexcept;
    /// The nearest whole number, and at least 1.
    int bars() const noexcept;
    Take ofBars(int count) const noexcept;
    /// A recording of so many packets, cut or padded to the nearest bar line.
    Take trimmed(int recordedPackets) const noexcept;
    /// A recording of under half a second isn't kept: the second of two taps on Record must not
    /// cost the loop that was there.
    bool isTooShort(int recordedPackets) const noexcept {
        return recordedPackets * int64_t{kPacketFrames} < rateHz / 2;
    }
    /// Tempo and beats make sense, whoever wrote them.
    bool hasBars() const noexcept;

private:
    float packetsPerBar() const noexcept;
};
