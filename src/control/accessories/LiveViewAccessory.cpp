/*
 * Builds ten buttons and registers each as an event under its own name, so that firing the event
 * taps the button. The handlers are registered before the scene is loaded, and the destructor
 * removes them because they point into this object.
 */
#include "control/accessories/LiveViewAccessory.h"

#include "core/events/EventManager.h"

namespace {

std::vector<AccessoryControl> buttons() {
    std::vector<AccessoryControl> all;
    for (int n = 0; n < 10; ++n) {
        // Names count from 0 and labels from 1: "LiveViewBtn.0" is "Button 1".
        all.push_back({LiveViewAccessory::kButtonPrefix + std::to_string(n),
                       "Button " + std::to_string(n + 1)});
    }
    return all;
}

}  // namespace

LiveViewAccessory::LiveViewAccessory() : Accessory("LiveView", buttons(), 1) {
    for (const AccessoryControl& button : controls) {
        EventManager::sharedInstance().addEventHandler(
            [this, &button](const auto&, const auto&) { tap(button.name); }, {}, button.name);
    }
    initScene();
}

LiveViewAccessory::~LiveViewAccessory() {
    for (const auto& button : controls)
        EventManager::sharedInstance().removeEventHandler(button.name);
}

Json::Value LiveViewAccessory::paramOfPress(const std::string& descriptor) const {
    return descriptor == "Metronome.TapTempo" ? jsonObject({{"value", 127}}) : Json::Value();
}
