#pragma once

#include "core/events/Observers.h"

class FileManagerController;

/// The id of the browser's row for the current clip.
inline constexpr char kClipboardRow[] = "/clipboard";

/// Makes a file manager the browser of saved loops: their lengths, deleting, and the clip above. It
/// follows the media library's list of them for as long as the result is kept.
[[nodiscard]] Registration listSavedLoops(FileManagerController& browser);
