#pragma once

/// Where the session has no D-Bus, the first library that asks for it forks, to look for one. From
/// then on, each page that is written for the first time interrupts the audio thread. So they are
/// told that there is none. To be called before any of them runs.
void admitMissingBus();
