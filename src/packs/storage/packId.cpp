/*
 * Makes pack ids out of the time and random bits, and checks that a text has their form: 36
 * characters, hexadecimal but for hyphens at four fixed places.
 */
#include "packs/storage/packId.h"

#include <cctype>
#include <chrono>
#include <cstdint>
#include <random>

std::string newPackId() {
    using namespace std::chrono_literals;
    const std::uint64_t hundredths = std::chrono::system_clock::now().time_since_epoch() / 10ms;
    // The fixed FF stands before the 40 bits of time, so later ids sort behind earlier ones.
    const std::uint64_t first = 0xFF00'0000'0000 | hundredths;  // until the year 2318
    std::random_device random;
    char text[37];
    // The text fills 36 characters, and the last one holds the closing zero.
    std::snprintf(text, sizeof text, "%08X-%04X-8%03X-%04X-%04X%08X", unsigned(first >> 16),
                  unsigned(first & 0xFFFF), random() & 0xFFF, 0x8000 | (random() & 0x3FFF),
                  random() & 0xFFFF, random());
    return text;
}

bool isPackId(std::string_view text) {
    if (text.size() != 36) return false;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const bool isHyphen = i == 8 || i == 13 || i == 18 || i == 23;
        if (isHyphen ? text[i] != '-' : !std::isxdigit(static_cast<unsigned char>(text[i]))) {
            return false;
        }
    }
    return true;
}
