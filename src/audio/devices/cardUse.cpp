/*
 * Finds out who has a sound card open by reading the kernel's files under /proc, without opening
 * the card. Each device has one directory for recording and one for playing; wayOf builds its
 * path, and the status files of the streams in it tell state and owner. The other functions
 * combine these answers for a pair or a list of cards.
 */
#include "audio/devices/cardUse.h"

#include <algorithm>
#include <cstdio>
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
        // One closed stream is enough to open the device, so it outweighs those in use. Without a
        // readable status the answer stays Unknown.
        if (state == "closed") return Access::Free;
        access = Access::Taken;
    }
    return access;
}

std::string deviceNumber(const CardDevice& card) {
    return card.address.substr(card.address.rfind(',') + 1);
}

fs::path wayOf(const CardDevice& card, char direction, const fs::path& asound) {
    return asound / ("card" + std::to_string(card.card)) / ("pcm" + deviceNumber(card) + direction);
}

}  // namespace

bool isOpenHere(const CardDevice& card, const fs::path& root) {
    const fs::path open = "/proc/self/fd";
    const std::string file = "pcmC" + std::to_string(card.card) + "D" + deviceNumber(card);
    return std::ranges::any_of(namesIn(open), [&](const std::string& name) {
        // A descriptor may be gone by now; the error then leaves an empty path, which matches
        // neither file.
        std::error_code ignored;
        const fs::path target = fs::read_symlink(open / name, ignored);
        return target == root / (file + "c") || target == root / (file + "p");
    });
}

bool isOpenIn(const std::string& program, const CardDevice& card, const fs::path& asound) {
    const auto isOwner = [&program](const fs::path& stream) {
        std::ifstream status(stream / "status");
        for (std::string line; std::getline(status, line);) {
            int process = 0;
            if (std::sscanf(line.c_str(), "owner_pid : %d", &process) != 1) continue;
            std::ifstream comm(fs::path("/proc") / std::to_string(process) / "comm");
            std::string name;
            // The first owner_pid decides. A search for jackd finds jackdbus as well, since only
            // the beginning is compared.
            return std::getline(comm, name) && name.starts_with(program);
        }
        return false;
    };
    return std::ranges::any_of(std::string_view("cp"), [&](char direction) {
        const fs::path way = wayOf(card, direction, asound);
        return std::ranges::any_of(
            namesIn(way), [&](const std::string& stream) { return isOwner(way / stream); });
    });
}

AudioRoute playedRoute(const std::vector<CardDevice>& cards, const fs::path& asound) {
    const auto inUse = [&](char direction) {
        const CardDevice* found = nullptr;
        for (const CardDevice& one : cards) {
            if (accessTo(wayOf(one, direction, asound)) != Access::Taken) continue;
            // The first card in use is kept until a later one is open to the room; of several such
            // cards the last wins.
            if (!found || one.isOpenToTheRoom()) found = &one;
        }
        return found;
    };
    const CardDevice* const input = inUse('c');
    const CardDevice* const output = inUse('p');
    return input && output ? routeOf({*input, *output}) : likelyRoute(cards);
}

Access accessTo(const CardPair& cards, const std::string& open, const fs::path& asound,
                const fs::path& devices) {
    const auto isOurs = [&](const CardDevice& device) {
        if (open == kAlsaDefault) return isOpenHere(device, devices);
        // The added space ends the address, so that USB,1 isn't found in USB,10.
        return (open + " ").find(":" + device.address + " ") != std::string::npos;
    };
    // A card is reserved with all its devices.
    const auto isReserved = [&open](const CardDevice& device) {
        const std::string card = device.address.substr(0, device.address.rfind(',') + 1);
        return open.find(":" + card) != std::string::npos;
    };
    const auto way = [&](const CardDevice& device, char direction) {
        const Access access = accessTo(wayOf(device, direction, asound));
        // A device in use is ours only if that very device is open here. One that isn't in use
        // still counts as held when another device of its card is in the id.
        const bool isHeld = access == Access::Taken ? isOurs(device) : isReserved(device);
        return isHeld ? Access::HeldByOpen : access;
    };
    // The greater value decides, so this rests on the order of the enumerators of Access.
    return std::max(way(cards.input, 'c'), way(cards.output, 'p'));
}
