/*
 * Splits seconds into clock fields by whole division, with hours from 3600 on: 3725 gives
 * "01:02:05".
 */
#include "media/timeText.h"

#include <cstdio>

std::string qk_stringWithSeconds(int seconds) {
    char text[32];
    if (seconds > -3600 && seconds < 3600) {
        std::snprintf(text, sizeof text, "%d:%02d", seconds / 60, seconds % 60);
    } else {
        std::snprintf(text, sizeof text, "%02d:%02d:%02d", seconds / 3600, seconds / 60 % 60,
                      seconds % 60);
    }
    return text;
}
