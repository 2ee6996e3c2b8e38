#pragma once

#include <QString>

#include "core/events/notifications.h"
#include "core/formats/json.h"

/// {"value": the text of what was just turned, "label": its name}, for the top bar.
inline constexpr char kUpdateValueLabel[] = "UpdateValueLabel";

inline void updateValueLabel(const QString& label, const QString& value) {
    postNotification(
        {kUpdateValueLabel, "",
         jsonObject({{"label", label.toStdString()}, {"value", value.toStdString()}})});
}
