#include "practice/looper/SamplerFileWritter.h"

#include <algorithm>
#include <vector>

#include "practice/disk/SampleFile.h"

Result<void> SamplerFileWritter::WriteStream(IAudioReadableStream& stream,
                                             const std::filesystem::path& path) {
    constexpr int kBlockFrames = 4096;
    const auto offsetOf = [](int frame) { return SamplerFileHead::kSize + int64_t{4} * frame; };
    const int length = stream.getLength();
    head.sampleRate = stream.getSampleRate();
    head.loopSamples = length;
    SampleFile file(path, SampleFile::Mode::Create);
    file.write(0, std::as_bytes(std::span(&head, 1)));

    std::vector<std::vector<float>> blocks(stream.getChannelCount());
    std::vector<float*> channels;
    for (auto& block : blocks) {
        block.resize(kBlockFrames);
        channels.push_back(block.data());
    }
    const float gain = outputVolumeMultiplier == 0.0f ? 1.0f : outputVolumeMultiplier;
    int written = 0;
    while (written < length && file.result()) {
        const int count =
            stream.getSamples(channels.data(), std::min(kBlockFrames, length - written));
        if (count <= 0) break;
        const auto samples = std::span(blocks[0]).first(count);
        for (int i = 0; blocks.size() > 1 && i < count; ++i) {
            samples[i] = 0.5f * (samples[i] + blocks[1][i]);
        }
        for (float& sample : samples) sample *= gain;
        file.write(offsetOf(written), samples);
        written += count;
        if (progressBlock) progressBlock(static_cast<float>(written) / static_cast<float>(length));
    }
    file.resize(offsetOf(std::max(written, head.loopSamples)));
    file.flush();
    return file.result();
}
