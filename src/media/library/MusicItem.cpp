#include "media/library/MusicItem.h"

#include <algorithm>

#include "core/text/formatWide.h"
#include "core/text/numbers.h"
#include "media/ffmpeg.h"

namespace {

constexpr std::size_t kLongestTag = 400;

AVStream* findStream(const AVFormatContext& input, bool (*fits)(const AVStream*)) {
    AVStream** const end = input.streams + input.nb_streams;
    AVStream** const found = std::find_if(input.streams, end, fits);
    return found == end ? nullptr : *found;
}

bool isSound(const AVStream* stream) { return stream->codecpar->codec_type == AVMEDIA_TYPE_AUDIO; }
bool isCover(const AVStream* stream) { return stream->attached_pic.size > 0; }

/// Ogg keeps its tags with the track, the others with the file.
std::string tagOf(const AVFormatContext& input, const char* name) {
    // The tag of the file wins; that of the track is looked up when the file has none. Without
    // flags, FFmpeg compares names regardless of case, so "TITLE" is found too.
    const AVDictionaryEntry* tag = av_dict_get(input.metadata, name, nullptr, 0);
    if (const AVStream* const track = findStream(input, isSound); track && !tag) {
        tag = av_dict_get(track->metadata, name, nullptr, 0);
    }
    return tag ? oneLine(tag->value, kLongestTag) : "";
}

double secondsOf(AVFormatContext& input) {
    const AVStream* const track = findStream(input, isSound);
    if (!track) return 0.0;
    if (track->duration <= 0) {  // no header tells: it is estimated from the first packets
        // The limit has to be set before the search begins. It is 0.2 seconds of sound, which
        // keeps reading a large folder quick.
        input.max_analyze_duration = AV_TIME_BASE / 5;
        avformat_find_stream_info(&input, nullptr);
    }
    // The duration counts units of the time base: 441000 units of 1/44100 are 10 seconds. One that
    // is still unknown is negative and becomes 0.
    return std::max(static_cast<double>(track->duration) * av_q2d(track->time_base), 0.0);
}

}  // namespace

std::string oneLine(std::string_view text, std::size_t mostBytes) {
    // Cutting first spares converting a huge text of which little is kept.
    std::string line = toUtf8(fromUtf8(text.substr(0, 2 * mostBytes)));
    const auto isControl = [](unsigned char c) { return c < ' ' || c == 0x7F; };
    std::ranges::replace_if(line, isControl, ' ');
    line.erase(0, line.find_first_not_of(' '));
    // If the line is short enough, line[end] is the closing zero and nothing is cut. With a limit
    // of 4, "abcé" has its fifth byte inside the é, so end goes back to 3 and "abc" is left.
    std::size_t end = std::min(mostBytes, line.size());
    while (end > 0 && (line[end] & 0xC0) == 0x80) --end;  // a continuation byte
    line.resize(end);
    // The cut may have bared a blank. If nothing but blanks is left, npos + 1 is 0 and the line
    // becomes empty.
    line.resize(line.find_last_not_of(' ') + 1);
    return line;
}

MusicItem MusicItem::read(const std::filesystem::path& file) {
    MusicItem item;
    item.file = file;
    if (const auto opened = openAudioFile(file)) {
        AVFormatContext& input = **opened;
        item.title = tagOf(input, "title");
        item.artist = tagOf(input, "artist");
        item.albumTitle = tagOf(input, "album");
        item.albumArtist = tagOf(input, "album_artist");
        item.disc = parseInteger(tagOf(input, "disc")).value_or(0);
        item.track = parseInteger(tagOf(input, "track")).value_or(0);
        item.hasArtwork = findStream(input, isCover);
        item.playbackDuration = secondsOf(input);
    }
    if (item.title.empty()) item.title = oneLine(file.stem().string(), kLongestTag);
    if (item.artist.empty()) item.artist = "Unknown";
    if (item.albumTitle.empty()) item.albumTitle = "Unknown";
    return item;
}

std::string MusicItem::artworkOf(const std::filesystem::path& file) {
    const auto opened = openAudioFile(file);
    const AVStream* const cover = opened ? findStream(**opened, isCover) : nullptr;
    if (!cover) return {};
    // Built from a range of bytes, so zeros within the picture don't end it.
    return {cover->attached_pic.data, cover->attached_pic.data + cover->attached_pic.size};
}
