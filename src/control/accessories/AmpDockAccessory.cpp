/*
 * Turns received MIDI messages into presses and moves, and watches the list of ports to tell
 * whether the dock is there. The constructor only subscribes; the scene is loaded by followPorts()
 * when a matching source appears.
 */
#include "control/accessories/AmpDockAccessory.h"

#include <algorithm>

#include "core/AppPreference.h"

AmpDockAccessory::AmpDockAccessory(MidiManager& midi)
    : Accessory("AmpDock",
                {{"4", "Pedal 1", true},
                 {"7", "Pedal 2", true},
                 {"46", "Button 1"},
                 {"47", "Button 2"},
                 {"52", "Button 3"},
                 {"44", "Knob 1", true},
                 {"45", "Knob 2", true}},
                4) {
    m_observers = {
        observeNotification(kMidiReceived, [this](const auto& news) { receiveMidi(news.info); }),
        midi.portsChanged.add([this, &midi] { followPorts(midi.ports()); }),
    };
}

void AmpDockAccessory::receiveMidi(const Json::Value& message) {
    if (message["type"] != "CC" || message["channel"] != kChannel) return;
    const auto control =
        std::ranges::find(controls, message["control"].asString(), &AccessoryControl::name);
    if (control == controls.end()) return;
    const int value = message["value"].asInt();
    if (control->isContinuous) return move(control->name, static_cast<float>(value) / 127.0f);
    // Only the full value is a press: 127 is down, while 126 already counts as a release.
    receiveSwitch(control->name, value == 127);
}

void AmpDockAccessory::followPorts(const MidiPorts& ports) {
    const std::string part = settingOf<std::string>("Accessory.AmpDock.Source");
    const auto isDock = [&](const std::string& name) { return name.find(part) != name.npos; };
    // The setting needs to be only a part of the port's name. An empty one would be found in every
    // name, so it is ruled out first.
    const bool isThere = !part.empty() && std::ranges::any_of(ports.sources, isDock);
    // exchange() returns the former state, so what follows runs only on a change.
    if (std::exchange(m_isConnected, isThere) == isThere) return;
    isThere ? initScene() : releaseAll();
    connectionChanged.call();
}
