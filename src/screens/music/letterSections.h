#pragma once

#include <vector>

#include "app/ListModel.h"

/// The items in the order of the alphabet, whatever their case and accents, with a section for
/// each first letter. Those that begin with anything else come last, under "#".
std::vector<ListSection> letterSections(std::vector<ListItem> items);
