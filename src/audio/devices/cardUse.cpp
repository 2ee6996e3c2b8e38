#include "audio/devices/cardUse.h"

#include <algorithm>
#include <fstream>

#include "core/files/folders.h"

namespace fs = std::filesystem;

namespace {

/// One way of a device, such as "card1/pcm0c", has one stream or more, each with its state.
Access accessTo(const fs::path& way) {
    Access access = Access::Unknown;
    for (const std::string& stream : namesIn(way)) {
        std::ifstream file(way / stream / "status");
        std::string state;
        if (!std::getline(file, state)) continue;
        if (state == "closed") return Access::Free;
        access = Access::Taken;
    }
    return access;
}

std::string deviceNumber(const CardDevice& card) {
    return card.address.substr(card.address.rfind(',') + 1);
}

}  // namespace

bool isOpenHere(const CardDevice& card, const fs::path& root) {
    const fs::path open = "/proc/self/fd";
    const std::string file = "pcmC" + std::to_string(card.card) + "D" + deviceNumber(card);
    return std::ranges::any_of(namesIn(open), [&](const std::string& name) {
        std::error_code ignored;
        const fs::path target = fs::read_symlink(open / name, ignored);
        return target == root / (file + "c") || target == root / (file + "p");
    });
}

Access accessTo(const CardPair& cards, const std::string& open, const fs::path& asound,
                const fs::path& devices) {
    const auto isOurs = [&](const CardDevice& device) {
        if (open == kAlsaDefault) return isOpenHere(device, devices);
        return (open + " ").find(":" + device.address + " ") != std::string::npos;
    };
    const auto way = [&](const CardDevice& device, char direction) {
        const Access access = accessTo(asound / ("card" + std::to_string(device.card)) /
                                       ("pcm" + deviceNumber(device) + direction));
        return access == Access::Taken && isOurs(device) ? Access::HeldByOpen : access;
    };
    return std::max(way(cards.input, 'c'), way(cards.output, 'p'));
}
