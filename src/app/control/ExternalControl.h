#pragma once

#include <QSocketNotifier>

#include "app/control/ChainLights.h"
#include "app/control/PageTurnerKeys.h"
#include "app/control/watchCommands.h"
#include "control/accessories/AccessoryManager.h"

/// Joins MIDI, pedals, stage buttons and the watch to the application. Made last, when every tool
/// has registered its events. Main thread.
class ExternalControl {
public:
    explicit ExternalControl(MainController& controller);

    /// From now on, MIDI devices and watches are heard.
    void open();

    MidiManager midi;
    AccessoryManager accessories{midi};
    /// A row of the settings asks for the screen of that kind of accessory, or of "Midi".
    Observers<std::string> screenWanted;

private:
    void addSettings();
    void tellOfUnit();
    void followSources();

    MainController& m_controller;
    ChainLights m_lights;
    PageTurnerKeys m_keys{accessories.airTurn};
    QKWatchService m_service;
    WatchServer m_watch;
    QSocketNotifier m_midiWake{midi.wakeFd(), QSocketNotifier::Read};
    QSocketNotifier m_watchWake{m_watch.wakeFd(), QSocketNotifier::Read};
    std::vector<std::string> m_sources;  // of MIDI, as they were last
    std::vector<Registration> m_observers;
};
