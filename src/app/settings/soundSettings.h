#pragma once

#include "app/settings/SettingsCode.h"
#include "audio/io/QKAudioIO.h"

/// The rows of the section Sound that follow the sound card.
SettingsCode soundSettings(QKAudioIO& audioIO);
