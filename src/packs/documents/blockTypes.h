#pragma once

#include <string>

#include "packs/documents/BlockModel.h"

/// The effect that plays a block: blocks of one kind have numbers, effects don't.
std::string effectKeyOf(const std::string& blockId, OlvexType type);
