#pragma once

#include "app/MainController.h"

/// Tells the usage reports what was done with a shared preset.
inline void logCloudEvent(const char* name, const QString& presetId) {
    mainController().usage.logEvent(name, jsonObject({{"presetId", presetId.toStdString()}}),
                                    "Loftwave");
}
