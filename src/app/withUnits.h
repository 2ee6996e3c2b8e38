#pragma once

#include <QString>

/// The text of a value as players read it everywhere: "-8.9dB" is "−8.9 dB", "412ms" is "412 ms".
QString withUnits(QString text);
