/*
 * Keeps which controls of an accessory are down and at what level, and passes presses and moves to
 * its scene as events. Presses from taps and switches alike go through setDown().
 */
#include "control/accessories/Accessory.h"

#include <algorithm>

#include "core/AppPreference.h"

Accessory::Accessory(std::string kind, std::vector<AccessoryControl> controls, int sceneCount)
    : kind(std::move(kind)), controls(std::move(controls)), sceneCount(sceneCount) {}

void Accessory::initScene() {
    // A stored index may exceed the scenes there are: 7 with four scenes becomes 3. sceneCount
    // must be at least 1, or the bounds would cross.
    scene.setSceneIndex(std::clamp(settingOf(sceneSetting(), 0), 0, sceneCount - 1));
}

void Accessory::chooseScene(int index) {
    if (index < 0 || index >= sceneCount) return;
    AppPreference::setIntValue(index, sceneSetting());
    scene.setSceneIndex(index);
}

void Accessory::setDown(const std::string& control, bool down) {
    // m_firing stops an event that leads back to the same control from pressing or releasing it
    // again while it is being fired.
    if (down == isDown(control) || m_firing.contains(control)) return;
    if (down) {
        m_down.insert(control);
        m_firing.insert(control);
        scene.fireEventFromControl(control, paramOfPress(scene.eventDescriptorForControl(control)));
        m_firing.erase(control);
        pressed.call(control);
    } else {
        // A release fires no event in the scene; listeners learn of it through `changed`.
        m_down.erase(control);
    }
    changed.call();
}

void Accessory::tap(const std::string& control) {
    setDown(control, true);
    setDown(control, false);
}

void Accessory::receiveSwitch(const std::string& control, bool isDown) {
    // Released first, so that a repeated "down" counts as a new press and fires again.
    setDown(control, false);
    setDown(control, isDown);
}

void Accessory::move(const std::string& control, float level) {
    m_levels[control] = level;
    scene.fireEventFromControl(control, jsonObject({{"value", level}}));
    changed.call();
}

float Accessory::level(const std::string& control) const {
    const auto found = m_levels.find(control);
    return found == m_levels.end() ? 0.0f : found->second;
}

bool Accessory::isLit(const std::string& control) const {
    // An "action" has no lasting value to show, so it is lit only while held.
    if (scene.eventTypeOfCorrespondingControl(control) == "action") return isDown(control);
    return boolIn(scene.valueForControl(control));
}

void Accessory::releaseAll() {
    m_down.clear();
    changed.call();
}
