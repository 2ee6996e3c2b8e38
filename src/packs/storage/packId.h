#pragma once

#include <string>
#include <string_view>

// Packs are named by UUIDs, such as "6F9619FF-8B86-4D11-B42D-00C04FC964FF": as folders, in presets
// and among the effects.

/// They sort as they were made, and behind those of other programs, as good as always: in that
/// order, packs that share a name are numbered.
std::string newPackId();
/// Whatever else stands in a file or a folder is no pack, and never part of a path.
bool isPackId(std::string_view text);
