/*
 * Copies, moves and deletes presets one by one through the PresetManager, and works out where a
 * reorder leaves a slot. There is no way back after a failure: what was done before it stays done
 * and announced.
 */
#include "app/presets/presetMoves.h"

Result<void> transferPresets(
    std::span<const PresetSlot> presets, const std::string& to, Transfer how,
    const std::function<void(const PresetSlot& from, const PresetSlot& to)>& moved) {
    PresetManager& manager = PresetManager::defaultManager();
    // Listed once, before anything is written. Slots that a move within the bank frees on the way
    // aren't used as targets.
    const std::vector<PresetSlot> empty = manager.allEmptyOfBank(to);
    if (empty.size() < presets.size())
        return Failure{"There is no room for these presets in this bank."};
    const auto transfer = how == Transfer::Move ? &PresetManager::transferPresetNumber
                                                : &PresetManager::copyPresetNumber;
    auto target = empty.begin();
    for (const PresetSlot& from : presets) {
        if (auto done = (manager.*transfer)(from.index, from.bank, target->index, to); !done) {
            return done;
        }
        manager.postPresetChangeNotification(*target);
        if (how == Transfer::Move) {
            manager.postPresetChangeNotification(from);
            // Only for moves, as a copied preset still is where it was.
            moved(from, *target);
        }
        ++target;
    }
    return {};
}

Result<void> deletePresets(std::span<const PresetSlot> presets) {
    PresetManager& manager = PresetManager::defaultManager();
    for (const PresetSlot& preset : presets) {
        if (auto gone = manager.deletePresetWithIndex(preset.index, preset.bank); !gone) {
            return gone;
        }
        manager.postPresetChangeNotification(preset);
    }
    return {};
}

PresetSlot slotAfterReorder(const PresetSlot& slot, const PresetSlot& from, int to) {
    const auto& [bank, index] = slot;
    if (bank != from.bank) return slot;
    if (index == from.index) return {bank, to};
    // The presets between the two places close the gap. From 2 to 5, slot 2 becomes 5 and 3, 4, 5
    // become 2, 3, 4; from 5 to 2, slots 2, 3, 4 become 3, 4, 5. Those outside stay.
    if (index > from.index && index <= to) return {bank, index - 1};
    if (index < from.index && index >= to) return {bank, index + 1};
    return slot;
}
