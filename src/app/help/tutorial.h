#pragma once

#include <string>

/// The name of the list of pages that this start plays, or "". It must be asked before the version
/// is recorded: a missing version is what marks the very first start.
std::string dueTutorial();
/// The player has seen the last page. Until then, every start plays the list again.
void noteTutorialFinished();
