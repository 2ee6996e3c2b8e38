/*
 * Reads sounds into memory through AudioFileReader and writes them as float WAV files. writeWav
 * checks the sizes first, because pack narrows them to the 16 and 32 bits of the header without
 * looking; then the packed bytes go out in one piece.
 */
#include "media/wav.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstdint>
#include <fstream>

#include "media/AudioFileReader.h"

static_assert(std::endian::native == std::endian::little, "WAV files are little-endian");

namespace {

// Copies the value as it lies in memory, so its type decides how many bytes the header field
// takes.
void append(std::string& to, const auto& value) {
    to.append(reinterpret_cast<const char*>(&value), sizeof value);
}

std::string pack(const Sound& sound) {
    constexpr uint16_t kFloat = 3;
    const auto channels = static_cast<uint16_t>(sound.channels.size());
    const auto rate = static_cast<uint32_t>(sound.rateHz);
    // The bytes of one sample in all channels: 8 for stereo.
    const auto frame = static_cast<uint16_t>(4 * channels);
    const auto size = static_cast<uint32_t>(frame * sound.frames());
    std::string bytes = "RIFF";
    // What follows this field: 4 bytes for "WAVE", 24 for the format chunk, 8 for the head of the
    // data chunk, then the samples.
    append(bytes, 36 + size);
    bytes += "WAVEfmt ";
    append(bytes, uint32_t{16});
    append(bytes, std::array{kFloat, channels});
    append(bytes, std::array{rate, frame * rate});
    append(bytes, std::array{frame, uint16_t{32}});
    bytes += "data";
    append(bytes, size);
    // WAV interleaves: the first sample of every channel, then the second of every channel.
    for (std::size_t i = 0; i < sound.frames(); ++i) {
        for (const auto& channel : sound.channels) append(bytes, channel[i]);
    }
    return bytes;
}

}  // namespace

Result<Sound> readWav(const std::filesystem::path& file) {
    const auto opened = AudioFileReader::open(file);
    if (!opened) return Failure{opened.error()};
    AudioFileReader& reader = **opened;
    // Each channel starts as a copy of this, so the buffers have their full length before reading,
    // and samples that aren't delivered stay 0.
    const std::vector<float> silence(static_cast<std::size_t>(reader.getLength()));
    Sound sound{reader.getSampleRate(), {}};
    std::vector<float*> channels;
    sound.channels.resize(static_cast<std::size_t>(reader.getChannelCount()), silence);
    for (auto& channel : sound.channels) channels.push_back(channel.data());
    reader.getSamples(channels.data(), reader.getLength());
    return sound;
}

Result<void> writeWav(const std::filesystem::path& file, const Sound& sound) {
    const std::size_t frames = sound.frames();
    const bool even = std::all_of(sound.channels.begin(), sound.channels.end(),
                                  [=](const auto& channel) { return channel.size() == frames; });
    // The test for no channels has to come before the division by their number. The limit on
    // frames keeps 36 + size within 32 bits: stereo may have 0xFFFFFF00 / 8 = 536870880 frames.
    if (!even || sound.channels.empty() || sound.channels.size() > 256 || sound.rateHz <= 0 ||
        frames > 0xFFFFFF00u / (4 * sound.channels.size())) {
        return Failure{"This sound doesn't fit into a WAV file"};
    }
    const std::string bytes = pack(sound);
    std::ofstream out(file, std::ios::binary);
    out.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    // Closing writes out what is still buffered, so a full disk may show only now. The stream is
    // tested after that.
    out.close();
    if (out) return {};
    std::error_code ignored;
    // A device or a folder of that name must not be removed.
    if (std::filesystem::is_regular_file(file, ignored)) std::filesystem::remove(file, ignored);
    return Failure{file.filename().string() + " can't be written"};
}
