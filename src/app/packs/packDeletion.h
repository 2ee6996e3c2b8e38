#pragma once

#include "core/Result.h"

class IFxDescriptor;
class SoundFlowController;

/// Whether it is an amp or a pedal of the player's own, and none that the program ships.
bool isDeletablePack(IFxDescriptor& descriptor);

/// What that changes in saved presets, as a sentence for the question before it; "" if nothing.
std::string deletionNews(SoundFlowController& chain, IFxDescriptor& pack);

/// Posted when presets hold another effect in the place of a deleted pack.
inline constexpr char kPresetsRewritten[] = "PresetsRewritten";

/// Deletes such a pack. In presets and in the chain an amp gives way to the first built-in amp,
/// and a pedal to the first built-in pedal, switched off. The pack goes last, so that no preset
/// ever names one that is gone, and it stays if a preset can't be written.
Result<void> removeDescriptor(SoundFlowController& chain, IFxDescriptor& pack);
