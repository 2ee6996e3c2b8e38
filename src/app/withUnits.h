#pragma once

#include <QString>

/// The text of a value as players read it everywhere: "-8.9dB" is "−8.9 dB", "412ms" is "412 ms",
/// and "25L", which lies to the left, "25 L".
QString withUnits(QString text);
