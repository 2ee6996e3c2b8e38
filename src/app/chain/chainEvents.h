#pragma once

/// Lets buttons, pedals and MIDI switch and turn the effects of the chain, by the events
/// "SigPath.ToggleSelectedFx", "SigPath.ToggleFx", "SigPath.FxParam" and "SigPath.SetFxParameter".
void registerChainEvents();
void removeChainEvents();
