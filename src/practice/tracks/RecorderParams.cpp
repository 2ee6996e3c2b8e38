#include "practice/tracks/RecorderParams.h"

#include <algorithm>
#include <climits>
#include <cmath>

#include "core/files/files.h"
#include "core/formats/plist.h"
#include "media/library/MusicItem.h"

namespace {

constexpr std::size_t kLargestFile = 1 << 16;
constexpr std::size_t kLongestTitle = 200;  // bytes

int wholeNumberIn(const Json::Value& value, int lowest, int highest, int otherwise) {
    const double number = std::trunc(numberIn(value));
    return number >= lowest && number <= highest ? static_cast<int>(number) : otherwise;
}

float boundedIn(const Json::Value& value, double lowest, double highest, float notFinite) {
    const double number = numberIn(value);
    if (!std::isfinite(number)) return notFinite;
    return static_cast<float>(std::clamp(number, lowest, highest));
}

void readChannel(const Json::Value& entry, RecorderChannelInfo& channel) {
    channel.playerState = boolIn(member(entry, "playerState"));
    channel.flagchannel = wholeNumberIn(member(entry, "flagchannel"), 0, 3, channel.flagchannel);
    channel.flagState = wholeNumberIn(member(entry, "flagState"), 0, 2, channel.flagState);
    channel.volumechannel = boundedIn(member(entry, "volumechannel"), 0.0, 3.163, 1.0f);
    channel.panchannel = boundedIn(member(entry, "panchannel"), -1.0, 1.0, 0.0f);
    channel.Mdown = boolIn(member(entry, "Mdown"));
    channel.Sdown = boolIn(member(entry, "Sdown"));
    channel.Idown = boolIn(member(entry, "Idown"));
}

TrackLengths lengthsIn(const Json::Value& list) {
    TrackLengths lengths;
    lengths.fill(kUnknownLength);
    for (int track = 0; const Json::Value& length : list) {
        if (track == kTracks) break;
        lengths[track++] = wholeNumberIn(length, 0, INT_MAX, kUnknownLength);
    }
    return lengths;
}

Json::Value entryOf(int track, const RecorderChannelInfo& channel, const std::string& title) {
    return jsonObject({
        {"track", track},
        {"recorderState", channel.recorderState},
        {"playerState", channel.playerState},
        {"flagchannel", channel.flagchannel},
        {"flagState", channel.flagState},
        {"volumechannel", channel.volumechannel},
        {"panchannel", channel.panchannel},
        {"Mdown", channel.Mdown},
        {"Sdown", channel.Sdown},
        {"Idown", channel.Idown},
        {"Title", title},
    });
}

}  // namespace

std::string defaultTrackTitle(int track) { return "Track" + std::to_string(track + 1); }

std::string trackTitleOf(std::string_view text) { return oneLine(text, kLongestTitle); }

RecorderParams::RecorderParams() {
    for (int track = 0; track < kTracks; ++track) titles[track] = defaultTrackTitle(track);
}

Result<RecorderParams> RecorderParams::read(const std::filesystem::path& folder,
                                            RecorderParams params) {
    const auto bytes = readWhole(folder / kParamsFile, kLargestFile);
    const auto list = bytes ? parsePlist(*bytes, kLargestFile) : Failure{bytes.error()};
    if (!list) return Failure{list.error()};
    if (!list->isObject()) return Failure{"The project's settings are damaged."};
    params.name = stringIn(member(*list, "projectName"));
    params.rateHz = wholeNumberIn(member(*list, "sampleRate"), 8000, 192000, 0);
    params.tempo = boundedIn(member(*list, "tempo"), 0.0, 400.0, 0.0f);
    params.beatsPerMeasure = wholeNumberIn(member(*list, "beatsPerMeasure"), 1, 64, 0);
    params.lengths = lengthsIn(member(*list, "lengths"));
    params.knownLosses = lengthsIn(member(*list, "knownLosses"));
    params.lostTakes = lengthsIn(member(*list, "lostTakes"));
    for (const Json::Value& entry : member(*list, "tracks")) {
        const int track = wholeNumberIn(member(entry, "track"), 0, kTracks - 1, -1);
        if (track < 0 || !entry.isObject()) continue;
        readChannel(entry, params.channels[track]);
        params.titles[track] = trackTitleOf(stringIn(member(entry, "Title")));
    }
    for (RecorderChannelInfo& channel : params.channels) channel.recorderState = false;
    return params;
}

std::string RecorderParams::format() const {
    Json::Value list;
    if (!name.empty()) list["projectName"] = name;
    if (rateHz != 0) list["sampleRate"] = rateHz;
    if (tempo != 0.0f) list["tempo"] = tempo;
    if (beatsPerMeasure != 0) list["beatsPerMeasure"] = beatsPerMeasure;
    for (int track = 0; track < kTracks; ++track) {
        list["tracks"].append(entryOf(track, channels[track], titles[track]));
        list["lengths"].append(Json::Int64{lengths[track]});
        list["knownLosses"].append(Json::Int64{knownLosses[track]});
        list["lostTakes"].append(Json::Int64{lostTakes[track]});
    }
    return formatPlist(list);
}

bool RecorderParams::hasSameMixer(const RecorderParams& other) const {
    const auto isSame = [](const RecorderChannelInfo& one, const RecorderChannelInfo& two) {
        return one.volumechannel == two.volumechannel && one.panchannel == two.panchannel &&
               one.Mdown == two.Mdown && one.Sdown == two.Sdown && one.Idown == two.Idown;
    };
    return titles == other.titles && std::ranges::equal(channels, other.channels, isSame);
}
