#include "media/wav.h"

#include <algorithm>
#include <bit>
#include <cstdint>
#include <cstring>
#include <fstream>
#include <iterator>
#include <optional>
#include <string_view>

static_assert(std::endian::native == std::endian::little, "WAV files are little-endian");

namespace {

constexpr uint16_t kInteger = 1;
constexpr uint16_t kFloat = 3;
constexpr uint16_t kExtensible = 0xFFFE;

struct Format {
    uint16_t kind;
    uint16_t channels;
    uint32_t rateHz;
    uint32_t bytesPerSecond;
    uint16_t bytesPerFrame;
    uint16_t bits;
};
static_assert(sizeof(Format) == 16);

template <class T>
T at(std::string_view bytes, std::size_t offset) {
    T value;
    std::memcpy(&value, bytes.data() + offset, sizeof value);
    return value;
}

/// The body of the first chunk of that name, cut where the file ends.
std::optional<std::string_view> chunk(std::string_view file, std::string_view name,
                                      uint32_t* claimedSize) {
    for (std::size_t pos = 12; pos + 8 <= file.size();) {
        *claimedSize = at<uint32_t>(file, pos + 4);
        if (file.substr(pos, 4) == name) return file.substr(pos + 8, *claimedSize);
        pos += 8 + std::size_t{*claimedSize} + (*claimedSize & 1);
    }
    return {};
}

std::optional<Format> readFormat(std::string_view file) {
    uint32_t size = 0;
    const auto body = chunk(file, "fmt ", &size);
    if (!body || body->size() < sizeof(Format)) return {};
    auto format = at<Format>(*body, 0);
    if (format.kind == kExtensible && body->size() >= 26) format.kind = at<uint16_t>(*body, 24);
    const bool known = format.kind == kFloat ? format.bits == 32
                                             : format.kind == kInteger && format.bits >= 16 &&
                                                   format.bits <= 32 && format.bits % 8 == 0;
    const bool sane = format.channels > 0 && format.rateHz > 0 && format.rateHz <= 1'000'000 &&
                      format.bytesPerFrame == format.channels * format.bits / 8;
    return known && sane ? std::optional(format) : std::nullopt;
}

float sampleAt(std::string_view data, std::size_t offset, const Format& format) {
    if (format.kind == kFloat) return at<float>(data, offset);
    uint32_t bits = 0;  // the sample in the topmost bytes
    const std::size_t bytes = format.bits / 8;
    std::memcpy(reinterpret_cast<char*>(&bits) + 4 - bytes, data.data() + offset, bytes);
    return static_cast<float>(static_cast<int32_t>(bits)) / 2147483648.0f;
}

Sound unpack(std::string_view data, const Format& format) {
    const std::size_t frames = data.size() / format.bytesPerFrame;
    Sound sound{static_cast<int>(format.rateHz), {}};
    for (std::size_t c = 0; c < format.channels; ++c) {
        auto& channel = sound.channels.emplace_back(frames);
        for (std::size_t i = 0; i < frames; ++i) {
            const std::size_t offset = i * format.bytesPerFrame + c * format.bits / 8;
            channel[i] = sampleAt(data, offset, format);
        }
    }
    return sound;
}

void append(std::string& to, const auto& value) {
    to.append(reinterpret_cast<const char*>(&value), sizeof value);
}

std::string pack(const Sound& sound) {
    const auto channels = static_cast<uint16_t>(sound.channels.size());
    const auto rate = static_cast<uint32_t>(sound.rateHz);
    const auto frame = static_cast<uint16_t>(4 * channels);
    const auto size = static_cast<uint32_t>(frame * sound.frames());
    std::string bytes = "RIFF";
    append(bytes, 36 + size);
    bytes += "WAVEfmt ";
    append(bytes, uint32_t{sizeof(Format)});
    append(bytes, Format{kFloat, channels, rate, frame * rate, frame, 32});
    bytes += "data";
    append(bytes, size);
    for (std::size_t i = 0; i < sound.frames(); ++i) {
        for (const auto& channel : sound.channels) append(bytes, channel[i]);
    }
    return bytes;
}

}  // namespace

Result<Sound> readWav(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary);
    if (!in) return Failure{file.filename().string() + " can't be opened"};
    const std::string bytes(std::istreambuf_iterator<char>(in), {});
    if (bytes.size() < 12 || bytes.compare(0, 4, "RIFF") || bytes.compare(8, 4, "WAVE")) {
        return Failure{file.filename().string() + " is not a WAV file"};
    }
    const auto format = readFormat(bytes);
    if (!format)
        return Failure{file.filename().string() + " holds no kind of samples that can be read"};
    uint32_t size = 0;
    const auto data = chunk(bytes, "data", &size);
    if (!data || data->size() < size) return Failure{file.filename().string() + " is cut short"};
    return unpack(*data, *format);
}

Result<void> writeWav(const std::filesystem::path& file, const Sound& sound) {
    const std::size_t frames = sound.frames();
    const bool even = std::all_of(sound.channels.begin(), sound.channels.end(),
                                  [=](const auto& channel) { return channel.size() == frames; });
    if (!even || sound.channels.empty() || sound.channels.size() > 256 || sound.rateHz <= 0 ||
        frames > 0xFFFFFF00u / (4 * sound.channels.size())) {
        return Failure{"This sound doesn't fit into a WAV file"};
    }
    const std::string bytes = pack(sound);
    std::ofstream out(file, std::ios::binary);
    out.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    out.close();
    if (out) return {};
    std::error_code ignored;
    if (std::filesystem::is_regular_file(file, ignored)) std::filesystem::remove(file, ignored);
    return Failure{file.filename().string() + " can't be written"};
}
