/*
 * Sorts machines into numbered families and looks up a name and buffer sizes by that number.
 * platformType goes through kRules to find the type; familyOf uses it as an index into kFamilies
 * for platformString and bufferFrames. So the numbers in the rules and the order of the rows have
 * to agree.
 */
#include "audio/devices/deviceFamily.h"

#include <sys/utsname.h>

#include <algorithm>
#include <iterator>
#include <string_view>

namespace {

// Whole tells apart names that share a beginning, such as iPhone1,1 and iPhone1,2; Start covers
// all names with that beginning.
enum class Match { Whole, Start };

// The broad iPhone, iPod and iPad have to come last: iPhone3,1 stops at type 7, while iPhone5,1
// goes on to 20.
struct Rule {
    Match match;
    std::string_view machine;
    int32_t type;
};

// clang-format off
constexpr Rule kRules[] = {  // the first that fits holds
    {Match::Whole, "iFPGA",     23},
    {Match::Whole, "iPhone1,1",  4},
    {Match::Whole, "iPhone1,2",  5},
    {Match::Start, "iPhone2",    6},
    {Match::Start, "iPhone3",    7},
    {Match::Start, "iPhone4",    8},
    {Match::Whole, "iPhone7,1",  9},
    {Match::Whole, "iPhone7,2", 10},
    {Match::Start, "iPod1",     11},
    {Match::Start, "iPod2",     12},
    {Match::Start, "iPod3",     13},
    {Match::Start, "iPod4",     14},
    {Match::Start, "iPad1",     15},
    {Match::Start, "iPad2",     16},
    {Match::Start, "iPad3",     17},
    {Match::Start, "AppleTV2",  18},
    {Match::Start, "iPhone",    20},
    {Match::Start, "iPod",      21},
    {Match::Start, "iPad",      22},
};

struct Family {
    const char* text;
    int32_t frames;
    int32_t ultraLowFrames;
};

// The type is the index: type 7 is the eighth row, with 512 frames or 256. A row put in between
// would shift all types after it.
constexpr Family kFamilies[] = {
    {"Unknown iOS device", 256, 128},
    {"iPhone Simulator",   256, 128},
    {"iPhone Simulator",   256, 128},
    {"iPad Simulator",     256, 128},
    {"iPhone 1G",          256, 128},
    {"iPhone 3G",          256, 128},
    {"iPhone 3GS",         512, 256},
    {"iPhone 4",           512, 256},
    {"iPhone 5",           256, 128},
    {"Unknown iOS device", 256, 128},
    {"Unknown iOS device", 256, 128},
    {"iPod touch 1G",      256, 128},
    {"iPod touch 2G",      256, 128},
    {"iPod touch 3G",      512, 256},
    {"iPod touch 4G",      512, 256},
    {"iPad 1G",            512, 256},
    {"iPad 2G",            256, 128},
    {"iPad 3G",            256, 128},
    {"Apple TV 2G",        256, 128},
    {"Unknown Apple TV",   256, 128},
    {"Unknown iPhone",     256, 128},
    {"Unknown iPod",       256, 128},
    {"Unknown iPad",       256, 128},
    {"iFPGA",              256, 128},
};
// clang-format on

const Family& familyOf(int32_t type) {
    // A negative type becomes a huge index, so one check sends it and types from 24 on to row 0.
    const auto index = static_cast<std::size_t>(type);
    return kFamilies[index < std::size(kFamilies) ? index : 0];
}

}  // namespace

int32_t platformType(const std::string& machine, int32_t screenWidth) {
    const auto fits = [&machine](const Rule& rule) {
        return rule.match == Match::Whole ? machine == rule.machine
                                          : machine.starts_with(rule.machine);
    };
    const auto* found = std::ranges::find_if(kRules, fits);
    if (found != std::end(kRules)) return found->type;
    // i686 ends with 86, but x86_64 doesn't and needs its own test. A width of 767 gives 2, and
    // 768 gives 3.
    if (machine.ends_with("86") || machine == "x86_64") return screenWidth < 768 ? 2 : 3;
    return 0;
}

int32_t platformType() {
    utsname system{};
    uname(&system);
    return platformType(system.machine, 768);
}

const char* platformString(int32_t type) { return familyOf(type).text; }

int32_t bufferFrames(int32_t platformType, bool ultraLowLatency) {
    const Family& family = familyOf(platformType);
    return ultraLowLatency ? family.ultraLowFrames : family.frames;
}
