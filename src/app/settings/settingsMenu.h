#pragma once

#include "app/PeriodicTick.h"
#include "app/settings/SettingsCode.h"
#include "audio/AudioEngine.h"

/// What the rows of the settings menu do. Its description files begin with "Root-Distribution",
/// whose pages are the sections; the tools add the code of their own rows.
SettingsCode settingsMenu(AudioEngine& engine, const PeriodicTick& tick);
