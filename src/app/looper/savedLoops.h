#pragma once

class FileManagerController;

/// The id of the browser's row for the current clip.
inline constexpr char kClipboardRow[] = "/clipboard";

/// Makes a file manager the browser of saved loops: their lengths, deleting, and the clip above.
void listSavedLoops(FileManagerController& browser);
