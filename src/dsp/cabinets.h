#pragma once

#include <span>

enum class CabinetBank { Classic = 0 };

/// The impulse response of a miked loudspeaker cabinet at the current rate, as loud as the classic
/// amplifiers expect it. Main thread: designed when first asked for, then kept for good. Empty for
/// an entry that doesn't exist.
std::span<const float> cabinetResponse(CabinetBank bank, int entry);
