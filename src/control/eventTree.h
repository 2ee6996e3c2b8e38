#pragma once

#include <set>
#include <string>

#include "core/formats/json.h"

// What a player can assign, from the resource "EventDescriptorTree". A node has "id", "title",
// "detail" and "icon"; a folder has "children", and a leaf's id is a descriptor.

/// The folders and leaves of the root, with only the descriptors of these types, and without
/// folders that would be empty. Descriptors that begin with `except` are left out.
Json::Value eventsOfTypes(const std::set<std::string>& types, const std::string& except = {});
/// Never the descriptor's own name; "" for none.
std::string titleOfEvent(const std::string& descriptor);
