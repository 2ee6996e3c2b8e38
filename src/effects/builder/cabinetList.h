#pragma once

#include <cstdint>
#include <span>

/// A cabinet that players choose from a list, stored as a code.
struct ListedCabinet {
    const char* name;
    int bank;  // of cabinetResponse; kFilterBank: a FilterCabinet
    int entry;
    bool closedBack;
};
inline constexpr int kFilterBank = 1;

/// Entry 0 is no cabinet.
std::span<const ListedCabinet> listedCabinets();
/// Null for an index outside the list.
const ListedCabinet* listedCabinet(int32_t index);
