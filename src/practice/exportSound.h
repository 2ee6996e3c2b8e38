#pragma once

#include "media/AudioFileWritter.h"

/// Writes the sound as it is heard: at this volume, and below the ceiling of the output. The file's
/// extension decides its format.
Result<void> exportSound(IAudioReadableStream& sound, const std::filesystem::path& file, float gain,
                         const AudioFileWritter::Progress& progress);
