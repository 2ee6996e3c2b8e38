#include "app/clips/AudioClipExchange.h"

#include <algorithm>
#include <cmath>

#include "app/desktop/Pasteboard.h"
#include "core/files/files.h"
#include "core/files/folders.h"
#include "core/formats/plist.h"
#include "dsp/envelopes/OutputCeiling.h"
#include "dsp/math/gain.h"
#include "dsp/math/peakOf.h"
#include "media/AudioFileReader.h"
#include "practice/exportSound.h"

namespace {

const std::string kBoard = "com.sonomawireworks.audioCopyPasteboard";
constexpr char kIndexType[] = "com.sonomawireworks.currentPasteboardIndex";
constexpr char kClearType[] = "com.sonomawireworks.pasteboardClear";
constexpr char kInfoType[] = "com.sonomawireworks.audioinfo";
constexpr char kRawType[] = "com.sonomawireworks.16bitrawaudiotype";
constexpr char kNothingToPaste[] = "There is nothing to paste. Copy a sound first.";
constexpr int kBoards = 12;
constexpr int kRateHz = 44100;
constexpr std::size_t kRawBytes = 2'097'152;
constexpr std::uintmax_t kLargestClip = 1 << 30;

Pasteboard numbered(int index) { return Pasteboard::named(kBoard + std::to_string(index)); }

Json::Value dictionaryIn(const Pasteboard& board, const std::string& type) {
    const auto value = parsePlist(board.data(type).value_or(""));
    return value && value->isObject() ? *value : Json::Value();
}

/// A property list can hold NaN.
double finiteIn(const Json::Value& value) {
    return std::isfinite(numberIn(value)) ? numberIn(value) : 0.0;
}

std::string_view samplesIn(std::string_view wav) {
    for (std::size_t at = 12; at + 8 <= wav.size();) {
        std::size_t size = 0;
        for (int i = 3; i >= 0; --i) size = size << 8 | static_cast<uint8_t>(wav[at + 4 + i]);
        if (wav.substr(at, 4) == "data") return wav.substr(at + 8, size);
        at += 8 + size + size % 2;
    }
    return {};
}

std::string littleEndian(std::size_t number, int bytes) {
    std::string text;
    for (; bytes-- > 0; number >>= 8) text += static_cast<char>(number & 0xFF);
    return text;
}

std::string wavHeader(int channels, std::size_t bytes) {
    return "RIFF" + littleEndian(bytes + 36, 4) + "WAVEfmt " + littleEndian(16, 4) +
           littleEndian(1, 2) + littleEndian(channels, 2) + littleEndian(kRateHz, 4) +
           littleEndian(2 * channels * kRateHz, 4) + littleEndian(2 * channels, 2) +
           littleEndian(16, 2) + "data" + littleEndian(bytes, 4);
}

Result<std::string> wavOf(IAudioReadableStream& stream, float gain) {
    const auto file = tmpPath() / "audioCopyTmpFile.wav";
    if (auto written = exportSound(stream, file, gain, {}); !written) {
        return Failure{written.error()};
    }
    auto wav = readWhole(file, kLargestClip);
    std::error_code error;
    std::filesystem::remove(file, error);
    return wav;
}

Result<void> putOnNextBoard(const Json::Value& info, std::string_view samples) {
    std::vector<PasteboardItem> items = {{kInfoType, formatPlist(info)}};
    for (std::size_t at = 0; at <= samples.size(); at += kRawBytes) {
        items.push_back({kRawType, std::string(samples.substr(at, kRawBytes))});
    }
    const int index = (AudioClipExchange::currentPasteIndex() + 1) % kBoards;
    auto done = Pasteboard::named(kBoard).setItems(
        {{kClearType, formatPlist(jsonObject({{"cleared", 1}}))}});
    if (done) done = numbered(index).setItems(items);
    if (!done) return done;
    return Pasteboard::named(kBoard + "Index")
        .setItems({{kIndexType, formatPlist(jsonObject({{"currentindex", index}}))}});
}

}  // namespace

float AudioClipExchange::levelThatFits(IAudioReadableStream& stream, float volumeDb) {
    constexpr int kBlock = 4096;
    std::vector<std::vector<float>> block(stream.getChannelCount(), std::vector<float>(kBlock));
    std::vector<float*> channels;
    for (auto& channel : block) channels.push_back(channel.data());
    float peak = 0.0f;
    while (stream.getSamples(channels.data(), kBlock) > 0) {
        for (const auto& channel : block) peak = std::max(peak, peakOf(channel));
    }
    stream.setPosition(0);
    peak = std::min(peak, OutputCeiling::kHighestBeforeVolume);
    return std::min(volumeDb, gainToDb(OutputCeiling::kHighest / peak));
}

Result<std::string> AudioClipExchange::copyClipToPasteboard(IAudioReadableStream& stream,
                                                            const std::string& name, float tempo,
                                                            float volumeDb) {
    auto wav = wavOf(stream, dbToGain(volumeDb));
    if (!wav) return wav;
    const std::string_view samples = samplesIn(*wav);
    if (samples.empty()) return Failure{"There is nothing to copy."};
    const int channels = stream.getChannelCount();
    const Json::Value info = jsonObject({
        {"duration", static_cast<double>(samples.size()) / (2 * channels) / kRateHz},
        {"channels", channels},
        {"pastedcount", static_cast<int>((samples.size() + kRawBytes - 1) / kRawBytes)},
        {"tempo", static_cast<int>(tempo)},
        {"sender", "Harvo"},
        {"copyname", name},
        {"HarvoVolume", std::max(volumeDb, -1000.0f)},
    });
    if (const auto put = putOnNextBoard(info, samples); !put) return Failure{put.error()};
    return wav;
}

Result<void> AudioClipExchange::copyClipToGeneralPasteboard(const std::string& wav) {
    return Pasteboard::general().setItems({{"audio/wav", wav}});
}

Result<std::string> AudioClipExchange::generalPasteboardAudio() {
    for (const char* type : {"audio/wav", "audio/x-wav"}) {
        if (auto wav = Pasteboard::general().data(type)) return std::move(*wav);
    }
    return Failure{kNothingToPaste};
}

int AudioClipExchange::currentPasteIndex() {
    const double index =
        finiteIn(dictionaryIn(Pasteboard::named(kBoard + "Index"), kIndexType)["currentindex"]);
    return index >= 0 && index < kBoards ? static_cast<int>(index) : 0;
}

Json::Value AudioClipExchange::pasteInfoForIndex(int index) {
    return dictionaryIn(numbered(index), kInfoType);
}

Result<std::string> AudioClipExchange::audioAtIndex(int index) {
    const double channels = finiteIn(pasteInfoForIndex(index)["channels"]);
    std::string samples;
    for (const std::string& block : numbered(index).allData(kRawType)) samples += block;
    if (samples.empty() || (channels != 1 && channels != 2)) return Failure{kNothingToPaste};
    return wavHeader(static_cast<int>(channels), samples.size()) + samples;
}

Result<AudioClipExchange::Clip> AudioClipExchange::paste(const std::string& wav) {
    Clip clip;
    clip.file = tmpPath() / "audioPasteTmpFile.wav";
    if (const auto written = writeWhole(clip.file, wav); !written) return Failure{written.error()};
    const auto reader = AudioFileReader::open(clip.file);
    if (!reader) return Failure{"Unsupported format"};
    const double seconds = static_cast<double>((*reader)->getLength()) / (*reader)->getSampleRate();
    const Json::Value info = pasteInfoForIndex(currentPasteIndex());
    if (finiteIn(info["channels"]) != (*reader)->getChannelCount() ||
        std::abs(finiteIn(info["duration"]) - seconds) > 0.001) {
        return clip;
    }
    if (info["copyname"].isString()) clip.name = info["copyname"].asString();
    clip.tempo = static_cast<float>(std::clamp(finiteIn(info["tempo"]), 0.0, 1000.0));
    clip.gain =
        dbToGain(-static_cast<float>(std::clamp(finiteIn(info["HarvoVolume"]), -60.0, 0.0)));
    return clip;
}
