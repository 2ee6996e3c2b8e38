#pragma once

#include "core/Result.h"
#include "core/debugOutput.h"

/// What a player is told of a preset that can't be read. The parser's words go to the log.
inline Failure damagedPreset(const std::string& why) {
    debugOutput(__FILE__, __LINE__, "A preset can't be read: %s", why.c_str());
    return {"The preset is damaged."};
}
