#pragma once

#include <cstdint>
#include <string>

/// A cabinet that players choose from a list, stored as a code.
struct ListedCabinet {
    const char* name;
    int bank;  // of cabinetResponse; kFilterBank: a FilterCabinet
    int entry;
    bool closedBack;
    int speakers;
};
inline constexpr int kFilterBank = 1;

/// Entry 0 is no cabinet. Null for an index outside the list.
const ListedCabinet* listedCabinet(int32_t index);
/// The older stages know the first thirty, by their exact codes. Null for any other value.
const ListedCabinet* classicCabinet(float value);
/// As their menus name it.
std::wstring classicCabinetText(float value);
bool isNoCabinet(const ListedCabinet& cabinet);
