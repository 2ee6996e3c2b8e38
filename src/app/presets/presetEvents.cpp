/*
 * Ties named events to a PresetController by one table of names, handlers and optional state
 * getters. A fired event is reduced to one number, which the handlers for next, previous and the
 * page places ignore. The handlers hold the controller by reference, so it has to live until
 * removePresetEvents() has walked the same table.
 */
#include "app/presets/presetEvents.h"

#include "app/presets/PresetController.h"
#include "core/events/EventManager.h"
#include "core/events/PlayerNews.h"
#include "core/text/numbers.h"

namespace {

constexpr int kPages = PresetManager::itemCountOfPresetGroup;
constexpr int kPageSlots = PresetManager::kSlots / kPages;

/// Goes on to the nearest preset that plays, past the end of the bank, too.
void step(PresetController& presets, int slot, int by) {
    // Stays true only if no slot holds a preset. When some exist but none can be changed to, this
    // message would be wrong.
    bool isEmpty = true;
    // One full round at most: starting from a slot of the bank, the last try is that slot itself.
    for (int tried = 0; tried < PresetManager::kSlots; ++tried) {
        // Adding the slot count keeps the remainder from going negative: from slot 0, a step of -1
        // leads to the last slot.
        slot = (slot + by + PresetManager::kSlots) % PresetManager::kSlots;
        if (!presets.places()->exists(slot)) continue;
        if (presets.changeTo(slot)) return;
        isEmpty = false;
    }
    if (isEmpty) answerPlayer("This bank is empty");
}
void next(PresetController& presets, int) { step(presets, presets.focused(), 1); }
// Without a focus the slot is -1, which suits a step forward, as that leads to 0. A step back from
// -1 would skip the last slot, so it starts from 0.
void previous(PresetController& presets, int) { step(presets, std::max(presets.focused(), 0), -1); }
void changeTo(PresetController& presets, int slot) {
    // Lets -1 through to the controller, but stops the -2 that valueIn() gives for a missing
    // number.
    if (slot >= -1 && slot < PresetManager::kSlots) presets.changeTo(slot);
}
template <int place>
void changeToPagePreset(PresetController& presets, int) {
    // With four slots to a page, place 1 of page 2 is slot 2 * 4 + 1 = 9.
    changeTo(presets, presets.page() * kPageSlots + place);
}
void nextPage(PresetController& presets, int) { presets.showPage((presets.page() + 1) % kPages); }
void previousPage(PresetController& presets, int) {
    // Adding the page count first makes page 0 go back to the last page instead of to -1.
    presets.showPage((presets.page() + kPages - 1) % kPages);
}
void changeToPage(PresetController& presets, int page) { presets.showPage(page); }

struct PresetEvent {
    const char* name;
    void (*handle)(PresetController& presets, int value);
    int (PresetController::*state)() const = nullptr;
};
// clang-format off
constexpr PresetEvent kPresetEvents[] = {
    {"Preset.NextPreset",         next},
    {"Preset.PrevPreset",         previous},
    {"Preset.ChangeTo",           changeTo, &PresetController::focused},
    {"Preset.ChangeToPagePreset1", changeToPagePreset<0>},
    {"Preset.ChangeToPagePreset2", changeToPagePreset<1>},
    {"Preset.ChangeToPagePreset3", changeToPagePreset<2>},
    {"Preset.ChangeToPagePreset4", changeToPagePreset<3>},
    {"Preset.NextPresetPage",     nextPage},
    {"Preset.PrevPresetPage",     previousPage},
    {"Preset.ChangeToPresetPage", changeToPage, &PresetController::page},
};
// clang-format on

/// Without a number, one that no slot or page has.
int valueIn(const Json::Value& fired) {
    const Json::Value& value = member(fired, "value");
    // It can't be -1, because changeTo() accepts that.
    return value.isNumeric() ? toInt(numberIn(value)) : -2;
}

}  // namespace

void registerPresetEvents(PresetController& presets) {
    for (const PresetEvent& event : kPresetEvents) {
        // Left empty for events that have no state to tell.
        EventManager::Getter getter;
        if (event.state) {
            getter = [&presets, state = event.state](const Json::Value&) {
                return Json::Value((presets.*state)());
            };
        }
        EventManager::sharedInstance().addEventHandler(
            [&presets, handle = event.handle](const Json::Value&, const Json::Value& fired) {
                handle(presets, valueIn(fired));
            },
            getter, event.name);
    }
}

void removePresetEvents() {
    for (const PresetEvent& event : kPresetEvents) {
        EventManager::sharedInstance().removeEventHandler(event.name);
    }
}
