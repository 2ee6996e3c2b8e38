/*
 * Pumps a stream into an encoder, block by block, and puts the result in place once it is
 * complete. `WriteStream` picks the format by the file's extension and has the encoder write to a
 * draft. The local `encode` then repeats reading, scaling, reporting and writing until the stream
 * gives no more frames. It starts wherever the stream stands, without rewinding it.
 */
#include "media/AudioFileWritter.h"

#include <vector>

#include "core/files/files.h"
#include "media/AudioFileEncoder.h"

namespace {

constexpr int kBlock = 4096;

// Negative values count as not set, just like 0.
int firstOf(int wanted, int otherwise) { return wanted > 0 ? wanted : otherwise; }

void scale(std::vector<std::vector<float>>& block, float gain) {
    if (gain == 0.0f || gain == 1.0f) return;
    for (auto& channel : block) {
        for (float& sample : channel) sample *= gain;
    }
}

Result<void> encode(AudioFileEncoder& encoder, IAudioReadableStream& stream, float gain,
                    const AudioFileWritter::Progress& progress) {
    std::vector<std::vector<float>> block(static_cast<std::size_t>(stream.getChannelCount()));
    for (;;) {
        std::vector<float*> channels;
        for (auto& channel : block) {
            // Changes nothing after the first round, so the buffers are reused.
            channel.resize(kBlock);
            channels.push_back(channel.data());
        }
        const int frames = stream.getSamples(channels.data(), kBlock);
        // Finishing belongs to success: if a write fails, the function returns without it and the
        // file stays incomplete.
        if (frames <= 0) return encoder.finish();
        scale(block, gain);
        // A part of the whole stream, not of what is written: one that began at its middle reports
        // from just over 0.5 on.
        if (progress) progress(static_cast<float>(stream.getPosition()) / stream.getLength());
        if (auto written = encoder.write(block, frames); !written) return written;
    }
}

}  // namespace

Result<void> AudioFileWritter::WriteStream(IAudioReadableStream& stream,
                                           const std::filesystem::path& file,
                                           const Progress& progress) {
    using Kind = AudioFileEncoder::Kind;
    const SoundFormat from = {stream.getSampleRate(), stream.getChannelCount()};
    const bool isWav = file.extension() == ".wav";
    // `outputFormat` has no effect on WAV files: their rate is fixed and the stream's channels are
    // kept.
    const int rateHz = isWav ? 44100 : firstOf(outputFormat.sampleRate, from.rateHz);
    const int channels = isWav ? from.channels : firstOf(outputFormat.channels, from.channels);

    // Declared before the encoder and so destroyed after it, when the encoder has let go of the
    // file.
    const Draft draft(file);
    auto encoder = AudioFileEncoder::create(draft.path(), isWav ? Kind::Wav16 : Kind::Aac160, from,
                                            rateHz, channels);
    if (!encoder) return Failure{encoder.error()};
    const auto written = encode(**encoder, stream, outputVolumeMultiplier, progress);
    // The encoder still exists here, but its own `finish` has already closed the file.
    return written ? draft.finish() : written;
}
