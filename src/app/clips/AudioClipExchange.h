#pragma once

#include <filesystem>
#include <string>

#include "core/formats/json.h"
#include "media/IAudioReadableStream.h"

/// Copy and paste of sound, by a convention that many music programs share: twelve numbered
/// pasteboards take the clips in turn, each with its information, and the desktop's clipboard holds
/// the last as a WAV file. Any thread, but for what touches the clipboard.
struct AudioClipExchange {
    /// A pasted sound, to be read by AudioFileReader.
    struct Clip {
        std::filesystem::path file;  // until the next paste
        std::string name;            // empty if unknown
        float tempo = 0.0f;          // 0 if unknown
        float gain = 1.0f;           // undoes the output level of a copy of ours
    };

    /// The output level, or as much less as leaves the limiter nothing to do: for a copy that is to
    /// come back as it was.
    static float levelThatFits(IAudioReadableStream& stream, float volumeDb);
    /// Puts a mono or stereo stream on the next numbered pasteboard, at the output level. Gives the
    /// WAV file's bytes, for the clipboard.
    static Result<std::string> copyClipToPasteboard(IAudioReadableStream& stream,
                                                    const std::string& name, float tempo,
                                                    float volumeDb);
    /// Main thread.
    static Result<void> copyClipToGeneralPasteboard(const std::string& wav);
    /// The WAV file on the clipboard. Main thread.
    static Result<std::string> generalPasteboardAudio();

    static int currentPasteIndex();
    /// Null without a clip.
    static Json::Value pasteInfoForIndex(int index);
    /// The WAV file that the raw items of a numbered pasteboard make.
    static Result<std::string> audioAtIndex(int index);
    /// The current clip's information counts only if its length and channels fit this sound.
    static Result<Clip> paste(const std::string& wav);
};
