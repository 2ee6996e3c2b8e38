#pragma once

#include <optional>
#include <string>

#include "app/packs/AppScheme.h"
#include "core/Result.h"

// A program hands a pack to another by putting its archive on the clipboard and opening
// "SCHEME://?ACTION#general". A clipboard item dies with its program, so a copy lies on the
// pasteboard that is named after the item's type.

/// The packer that an address is meant for, by its query or the extension of its file; or null.
const Packer* packerOfUrl(const QUrl& url);

/// The archive that came with a launch URL; nothing for any other address. Removes the copy.
std::optional<std::string> takeDataInPasteboardByUrl(const Packer& packer, const QUrl& url);

/// The caller has saved the pack, and knows that the program exists.
Result<void> exportPackWithId(const Packer& packer, const std::string& id, const AppScheme& to);
