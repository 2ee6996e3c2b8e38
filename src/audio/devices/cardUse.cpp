#include "audio/devices/cardUse.h"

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

}  // namespace

Access accessTo(const CardPair& cards, const std::string& open, const fs::path& asound) {
    const auto way = [&](const CardDevice& device, char direction) {
        const std::string number = device.address.substr(device.address.rfind(',') + 1);
        const Access access = accessTo(asound / ("card" + std::to_string(device.card)) /
                                       ("pcm" + number + direction));
        const bool isOurs = (open + " ").find(":" + device.address + " ") != std::string::npos;
        return access == Access::Taken && isOurs ? Access::HeldByOpen : access;
    };
    return std::max(way(cards.input, 'c'), way(cards.output, 'p'));
}
