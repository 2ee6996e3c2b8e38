/*
 * Translates controller numbers from the unit into presses and pedal moves, and sends the state of
 * its switches back as lights. Changes of the ports and of the accessory itself both end in
 * sendLights(), which remembers what it sent last and sends only the differences. Setting
 * m_litScene to -1 makes it send all of them.
 */
#include "control/accessories/StompboxAccessory.h"

#include <utility>

namespace {
constexpr int kFirstSwitch = 80, kSwitches = 4, kPedal = 11;
}

StompboxAccessory::StompboxAccessory(MidiManager& midi)
    : Accessory("Stompbox",
                {{"Btn.0", "Switch 1: CC 80"},
                 {"Btn.1", "Switch 2: CC 81"},
                 {"Btn.2", "Switch 3: CC 82"},
                 {"Btn.3", "Switch 4: CC 83"},
                 {"Btn.4", "Pedal: CC 11", true}},
                4),
      m_midi(midi) {
    initScene();
    m_observers = {
        midi.unitControlChanged.add([this](int control, int value) { receive(control, value); }),
        midi.portsChanged.add([this] { followPorts(); }),
        changed.add([this] { sendLights(); }),
    };
}

void StompboxAccessory::receive(int control, int value) {
    // CC 82 gives n = 2, which is "Btn.2"; numbers outside 80 to 83 fall out of the range check.
    const int n = control - kFirstSwitch;
    if (n >= 0 && n < kSwitches) receiveSwitch(controls[n].name, value >= 64);
    if (control == kPedal) move(controls.back().name, static_cast<float>(value) / 127.0f);
}

void StompboxAccessory::followPorts() {
    const MidiPorts& ports = m_midi.ports();
    // A new wire has carried none of the earlier lights, so they are all due again even if the
    // unit stayed connected.
    if (std::exchange(m_lightsWirings, ports.lightsWirings) != ports.lightsWirings) m_litScene = -1;
    if (std::exchange(m_isConnected, ports.hasUnit) != ports.hasUnit) {
        m_litScene = -1;
        if (!m_isConnected) releaseAll();
        connectionChanged.call();
    }
    sendLights();
}

void StompboxAccessory::sendLights() {
    if (!m_isConnected) return;
    const bool all = std::exchange(m_litScene, scene.sceneIndex()) != scene.sceneIndex();
    for (int n = 0; n < kSwitches; ++n) {
        const bool lit = isLit(controls[n].name);
        // The exchange stands first so that m_lit is updated also when `all` forces the sending.
        if (std::exchange(m_lit[n], lit) == lit && !all) continue;
        m_midi.send(MidiLine::Unit, {0xB0, static_cast<uint8_t>(kFirstSwitch + n),
                                     static_cast<uint8_t>(lit ? 127 : 0)});
    }
}
