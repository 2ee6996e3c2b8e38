#pragma once

#include <functional>
#include <span>

#include "core/Result.h"
#include "engine/presets/PresetManager.h"

// Several presets at once. Every slot that changes is announced; the first failure ends the work,
// and all presets stay where they are by then.

enum class Transfer { Copy, Move };

/// Puts presets into the empty slots of a bank, the first into the first. Nothing changes when the
/// bank has too few. Calls `moved` for each preset that has a new place.
Result<void> transferPresets(
    std::span<const PresetSlot> presets, const std::string& to, Transfer how,
    const std::function<void(const PresetSlot& from, const PresetSlot& to)>& moved);
Result<void> deletePresets(std::span<const PresetSlot> presets);
/// Where the preset of `slot` is after that of `from` was put to `to` in its bank.
PresetSlot slotAfterReorder(const PresetSlot& slot, const PresetSlot& from, int to);
