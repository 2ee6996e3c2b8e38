#include "effects/builder/cabinets/cabinetList.h"

#include <iterator>

#include "core/text/formatWide.h"
#include "dsp/math/toInt.h"

namespace {

// clang-format off
constexpr ListedCabinet kCabinets[] = {
    // name                  bank  entry  closed back  speakers
    {"Bypass",                  0,   0, true,        1},
    {"1x12 Black Lux",          0,  33, false,       1},
    {"1x12 Tweed Lux",          0,  27, false,       1},
    {"2x12 Green25",            0,  38, false,       2},
    {"2x12 Jazz Clean",         0,  23, false,       2},
    {"2x12 Black Duo",          0,  30, false,       2},
    {"2x12 British 30",         0,  18, false,       2},
    {"2x12 Alnico Blue",        0,  15, false,       2},
    {"4x10 Tweed Bass",         0,  34, true,        4},
    {"4x12 OR V-30s",           0,  25, true,        4},
    {"4x12 Celest V-30s",       0,   9, true,        4},
    {"4x12 Celest T-75s",       0,   6, true,        4},
    {"4x12 Hiway 4123",         0,  39, true,        4},
    {"4x12 Treadplate",         0,  12, true,        4},
    {"4x12 Green 25s",          0,  32, true,        4},
    {"Acoustic",                1,   0, false,       1},
    {"Acoustic Sim",            1,   1, false,       1},
    {"2x10 Bass Pro",           1,   2, true,        2},
    {"4x10 Bass GK",            1,   3, true,        4},
    {"6x10 Bass Blue",          1,   4, true,        6},
    {"8x10 Bass Super",         1,   5, true,        8},
    {"1x12 C-12K",              0,  46, false,       1},
    {"4x10 P10Q",               0,  40, true,        4},
    {"2x12 Vibro",              0,  47, false,       2},
    {"4x12 1965A",              0,  42, true,        4},
    {"2x12 Chrome",             0,  48, false,       2},
    {"2x12 Orange",             0,  43, true,        2},
    {"4x12 Thrasher",           0,  44, true,        4},
    {"4x12 Legend",             0,  45, true,        4},
    {"4x12 ENG",                0,  41, true,        4},
    {"1x12 Blues Lux",          2,   8, false,       1},
    {"1x12 Hot Rod",            3,   2, true,        1},
    {"1x12 Vibro Lux",          2,  12, false,       1},
    {"1x12 Solo Star",          3,   3, false,       1},
    {"1x18 Big Bass",           2,   1, true,        1},
    {"2x10 Bass GK CX",         4,   1, true,        2},
    {"2x10 Bass Superb Duo",    3,   0, true,        2},
    {"2x12 Bass GK Neo",        4,   2, true,        2},
    {"2x12 British 900",        2,  14, false,       2},
    {"2x12 Hiway Fane",         2,  28, false,       2},
    {"4x12 Rectifier",          3,   8, true,        4},
    {"4x12 British Fiber",      4,   0, true,        4},
    {"4x12 Metal V",            3,   7, true,        4},
    {"4x12 British G12V",       2,  36, true,        4},
    {"6x10 Bass Superb Six",    2,   6, true,        6},
    {"8x10 Bass Superb Eight",  2,   5, true,        8},
};
// clang-format on

}  // namespace

const ListedCabinet* listedCabinet(int32_t index) {
    return index >= 0 && index < std::ssize(kCabinets) ? &kCabinets[index] : nullptr;
}

const ListedCabinet* classicCabinet(float value) {
    constexpr int32_t kCount = 30;
    const int32_t index = codeIndex(value);
    return index < kCount && isCode(value, index) ? listedCabinet(index) : nullptr;
}

std::wstring classicCabinetText(float value) {
    const ListedCabinet* const cabinet = classicCabinet(value);
    return cabinet ? fromUtf8(cabinet->name) : L"";
}

bool isNoCabinet(const ListedCabinet& cabinet) { return &cabinet == &kCabinets[0]; }
