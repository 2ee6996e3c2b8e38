#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

/// The size of the MPEG layer III frame that these bytes begin with, as its header tells it. 0 if
/// they begin with none.
inline std::size_t mp3FrameBytes(std::span<const uint8_t> bytes) noexcept {
    constexpr int kKilobits[2][16] = {
        {0, 8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160},       // MPEG 2 and 2.5
        {0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320}};  // MPEG 1
    constexpr int kRatesHz[4][4] = {
        {11025, 12000, 8000}, {}, {22050, 24000, 16000}, {44100, 48000, 32000}};
    if (bytes.size() < 4 || bytes[0] != 0xFF || (bytes[1] & 0xE6) != 0xE2) return 0;
    const int version = bytes[1] >> 3 & 3;
    const bool isMpeg1 = version == 3;
    const int kilobits = kKilobits[isMpeg1][bytes[2] >> 4];
    const int rateHz = kRatesHz[version][bytes[2] >> 2 & 3];
    if (kilobits == 0 || rateHz == 0) return 0;
    const int padding = bytes[2] >> 1 & 1;
    return static_cast<std::size_t>((isMpeg1 ? 144000 : 72000) * kilobits / rateHz + padding);
}
