#include "packs/storage/packId.h"

#include <array>
#include <cctype>
#include <random>

std::string newPackId() {
    std::random_device random;
    std::array<unsigned, 4> bits{random(), random(), random(), random()};
    bits[1] = (bits[1] & 0xFFFF0FFF) | 0x4000;      // made from random numbers
    bits[2] = (bits[2] & 0x3FFFFFFF) | 0x80000000;  // in the usual form
    char text[37];
    std::snprintf(text, sizeof text, "%08X-%04X-%04X-%04X-%04X%08X", bits[0], bits[1] >> 16,
                  bits[1] & 0xFFFF, bits[2] >> 16, bits[2] & 0xFFFF, bits[3]);
    return text;
}

std::string newPackIdBehind(const std::string& pack) {
    std::string id = newPackId();
    for (int tries = 0; tries < 200 && id < pack; ++tries) id = newPackId();
    return id;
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
