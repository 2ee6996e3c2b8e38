#pragma once

/// Lets buttons, pedals and MIDI switch and turn the effects of the chain, by the events that begin
/// with "SigPath.".
void registerChainEvents();
void removeChainEvents();
