#include "media/AudioFileReader.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <random>

#include "TempFolder.h"
#include "core/files/files.h"
#include "ffmpegTool.h"

namespace {

/// Reads on in blocks until `frames` are there or the stream ends.
std::vector<std::vector<float>> read(IAudioReadableStream& stream, int frames, int block = 700) {
    std::vector<std::vector<float>> sound(stream.getChannelCount(), std::vector<float>(frames));
    std::vector<float*> channels(sound.size());
    int done = 0;
    for (int count = 1; done < frames && count > 0; done += count) {
        for (std::size_t c = 0; c < sound.size(); ++c) channels[c] = sound[c].data() + done;
        count = stream.getSamples(channels.data(), std::min(block, frames - done));
    }
    for (auto& channel : sound) channel.resize(done);
    return sound;
}

/// The largest difference in dB from position `from` on.
double residueDb(const std::vector<std::vector<float>>& sound, const Sound& expected,
                 int from = 0) {
    double worst = 1e-10;
    for (std::size_t c = 0; c < sound.size(); ++c) {
        for (std::size_t i = 0; i < sound[c].size(); ++i) {
            const double difference = sound[c][i] - expected.channels[c].at(from + i);
            worst = std::max(worst, std::abs(difference));
        }
    }
    return 20.0 * std::log10(worst);
}

}  // namespace

TEST(AudioFileReader, decodesWhatFfmpegDecodesAlsoAfterJumps) {
    const TempFolder folder;
    const std::pair<const char*, const char*> kFiles[] = {
        {"16.wav", "-c:a pcm_s16le"},
        {"24.wav", "-c:a pcm_s24le -ac 1"},
        {"a.aiff", ""},
        {"cbr.mp3", "-b:a 128k"},
        {"vbr.mp3", "-q:a 4 -ar 48000"},
        {"a.m4a", "-b:a 160k"},
        {"a.aac", ""},
        {"a.flac", ""},
        {"a.ogg", "-b:a 160k"},
        {"mono.ogg", "-c:a flac -ac 1"},
        {"a.wma", ""},
        {"mp3.wma", "-c:a libmp3lame"},
    };
    for (const auto& [name, options] : kFiles) {
        SCOPED_TRACE(name);
        makeSound(folder / name, options);
        Sound expected = decodedByFfmpeg(folder / name);
        if (name == std::string_view("a.m4a")) {
            // ffmpeg also gives the padding of the last packet.
            for (auto& channel : expected.channels) channel.resize(132741);
        }
        auto opened = AudioFileReaderWithoutChangingSampleRate::open(folder / name);
        ASSERT_TRUE(opened) << opened.error();
        auto& reader = **opened;
        EXPECT_EQ(reader.getSampleRate(), expected.rateHz);
        ASSERT_EQ(reader.getChannelCount(), static_cast<int>(expected.channels.size()));
        ASSERT_EQ(reader.getLength(), static_cast<int>(expected.frames()));
        const auto sound = read(reader, reader.getLength() + 1);
        EXPECT_EQ(sound[0].size(), expected.frames());
        EXPECT_LT(residueDb(sound, expected), -90.0);
        for (const int position : {100000, 3, 54321, 54322, 0}) {
            reader.setPosition(position);
            EXPECT_EQ(reader.getPosition(), position);
            EXPECT_LT(residueDb(read(reader, 5000), expected, position), -90.0) << position;
        }
    }
}

TEST(AudioFileReader, goesOnOnceAFileIsBack) {
    const TempFolder folder;
    makeSound(folder / "a.mp3");
    const Sound expected = decodedByFfmpeg(folder / "a.mp3");
    const auto reader = AudioFileReaderWithoutChangingSampleRate::open(folder / "a.mp3");
    ASSERT_TRUE(reader);
    read(**reader, 44100);
    std::filesystem::rename(folder / "a.mp3", folder / "away.mp3");
    (*reader)->setPosition(0);
    EXPECT_EQ(read(**reader, 1000)[0], std::vector<float>(1000));
    std::filesystem::rename(folder / "away.mp3", folder / "a.mp3");
    (*reader)->setPosition(100000);  // further on than it had come
    EXPECT_LT(residueDb(read(**reader, 5000), expected, 100000), -90.0);
}

TEST(AudioFileReader, convertsRateAndChannels) {
    const TempFolder folder;
    makeSound(folder / "a.wav", "-ar 48000");
    const Sound expected = decodedByFfmpeg(folder / "a.wav", "-ar 44100");
    auto opened = AudioFileReader::open(folder / "a.wav", 0, 44100);
    ASSERT_TRUE(opened) << opened.error();
    auto& reader = **opened;
    EXPECT_EQ(reader.getLength(), static_cast<int>(144480 * 0.91875));
    const auto sound = read(reader, reader.getLength() + 1);
    EXPECT_EQ(static_cast<int>(sound[0].size()), reader.getLength());
    EXPECT_LT(residueDb(sound, expected), -90.0);

    reader.setPosition(66150);  // a loop keeps its first note
    const auto faded = read(reader, 13230);
    EXPECT_EQ(reader.getPosition(), 66150 + 13230);
    for (const int i : {0, 100, 255, 256, 13229}) {
        EXPECT_NEAR(faded[0][i], sound[0][66150 + i] * std::min(i / 256.0f, 1.0f), 1e-3) << i;
    }
    EXPECT_LT(residueDb(read(reader, 5000), expected, 66150 + 13230), -60.0);

    auto mono = AudioFileReader::open(folder / "a.wav", 1);
    ASSERT_TRUE(mono);
    const Sound both = decodedByFfmpeg(folder / "a.wav");
    const auto mean = read(**mono, 1000);
    ASSERT_EQ(mean.size(), 1u);
    EXPECT_NEAR(mean[0][500], (both.channels[0][500] + both.channels[1][500]) / 2, 1e-6);
}

TEST(AudioFileReader, refusesWhatIsNotWhatItClaims) {
    const TempFolder folder;
    for (const char* name : {"a.wav", "a.aiff", "a.mp3", "a.m4a"}) {
        const auto file = folder / name;
        makeSound(file, file.extension() == ".m4a" ? "-movflags faststart" : "");
        std::filesystem::resize_file(file, std::filesystem::file_size(file) / 2);
        const auto opened = AudioFileReader::open(file);
        EXPECT_FALSE(opened) << name;
    }
    makeSound(folder / "rate.wav");
    std::fstream(folder / "rate.wav").seekp(24).write("\0\0\0\0", 4);
    EXPECT_FALSE(AudioFileReader::open(folder / "rate.wav"));
    std::ofstream(folder / "list.mp3") << "#EXTM3U\n#EXTINF:1,\n" << (folder / "a.wav").string();
    EXPECT_EQ(AudioFileReader::open(folder / "list.mp3").error(),
              "\"list.mp3\" is damaged, or holds no sound.");
    ASSERT_EQ(mkfifo((folder / "pipe.wav").c_str(), 0600), 0);
    EXPECT_FALSE(AudioFileReader::open(folder / "pipe.wav"));
    const auto missing = AudioFileReader::open(folder / "missing.wav");
    ASSERT_FALSE(missing);
    EXPECT_EQ(missing.error(), "\"missing.wav\" can't be read: No such file or directory.");
}

TEST(AudioFileReader, silencesWhatIsNoNumber) {
    const TempFolder folder;
    ASSERT_TRUE(writeWav(folder / "a.wav", {44100, {{0.5f, NAN, INFINITY, 0.25f}}}));
    const auto reader = AudioFileReader::open(folder / "a.wav");
    ASSERT_TRUE(reader);
    EXPECT_EQ(read(**reader, 4)[0], (std::vector<float>{0.5f, 0.0f, 0.0f, 0.25f}));
}

TEST(AudioFileReader, playsAnMp3PastADamagedPlaceButNotOneWithoutItsEnd) {
    const TempFolder folder;
    std::mt19937 random(1);
    for (const char* options : {"-b:a 128k", "-q:a 0", "-ar 22050 -b:a 96k"}) {
        makeSound(folder / "a.mp3", options);
        const Sound whole = decodedByFfmpeg(folder / "a.mp3");
        const std::string bytes = *readWhole(folder / "a.mp3", 1 << 20);
        std::string noise(4000, 0);
        std::ranges::generate(noise, [&] { return static_cast<char>(random()); });
        for (const std::string& instead : {noise, std::string(4000, 0), std::string()}) {
            SCOPED_TRACE(testing::Message() << options << ", " << instead.size() << " bytes");
            const std::string damaged = std::string(bytes).replace(9000, 4000, instead);
            ASSERT_TRUE(writeWhole(folder / "b.mp3", damaged));
            const auto reader = AudioFileReader::open(folder / "b.mp3");
            ASSERT_TRUE(reader) << reader.error();
            const auto sound = read(**reader, 200000);
            EXPECT_GT(sound[0].size(), whole.frames() * 3 / 4);
            const auto lastLoudness = [](const auto& left) {
                return *std::max_element(left.end() - 5000, left.end());
            };
            EXPECT_NEAR(lastLoudness(sound[0]), lastLoudness(whole.channels[0]), 0.05);

            ASSERT_TRUE(writeWhole(folder / "b.mp3", damaged.substr(0, damaged.size() - 5001)));
            EXPECT_FALSE(AudioFileReader::open(folder / "b.mp3"));
        }
    }
}

TEST(AudioFileReader, aFileWithAHoleHasItsEnd) {
    const TempFolder folder;
    for (const char* name : {"a.flac", "a.ogg", "a.opus", "a.wma"}) {
        makeSound(folder / name);
        const std::string bytes = *readWhole(folder / name, 1 << 20);
        const std::size_t third = bytes.size() / 3;
        ASSERT_TRUE(writeWhole(folder / name, std::string(bytes).replace(third, third, third, 0)));
        const auto reader = AudioFileReader::open(folder / name);
        EXPECT_TRUE(reader) << reader.error();
    }
}

TEST(AudioFileReader, playsOpusAndCloseToItAfterJumps) {
    const TempFolder folder;
    makeSound(folder / "a.opus");
    const Sound expected = decodedByFfmpeg(folder / "a.opus");
    const auto reader = AudioFileReader::open(folder / "a.opus");
    ASSERT_TRUE(reader) << reader.error();
    EXPECT_EQ((*reader)->getLength(), static_cast<int>(expected.frames()));
    EXPECT_LT(residueDb(read(**reader, 200000), expected), -90.0);
    (*reader)->setPosition(100000);
    (*reader)->skipFade();
    EXPECT_LT(residueDb(read(**reader, 5000), expected, 100000), -60.0);
}

TEST(AudioFileReader, playsWhatThereIsOfACutFileIfThatIsWanted) {
    const TempFolder folder;
    // A page of Ogg holds up to a second, and what is left of one is lost.
    constexpr std::pair<const char*, int> kCases[] = {
        {"a.mp3", 5000}, {"a.flac", 5000}, {"a.wav", 5000}, {"a.ogg", 50000}, {"a.opus", 50000}};
    for (const auto& [name, mostLost] : kCases) {
        SCOPED_TRACE(name);
        const auto file = folder / name;
        makeSound(file);
        const Sound whole = decodedByFfmpeg(file);
        const auto open = [&file] { return AudioFileReader::open(file, 0, 0, CutFile::IsPlayed); };
        EXPECT_FALSE((*open())->isCut());
        std::filesystem::resize_file(file, std::filesystem::file_size(file) * 2 / 3);
        const auto reader = open();
        ASSERT_TRUE(reader) << reader.error();
        EXPECT_TRUE((*reader)->isCut());
        EXPECT_NEAR((*reader)->getLength(), whole.frames() * 2 / 3, mostLost);
        const auto sound = read(**reader, 200000);
        EXPECT_EQ(static_cast<int>(sound[0].size()), (*reader)->getLength());
        EXPECT_LT(residueDb({{sound[0].begin(), sound[0].end() - 5000}}, whole), -90.0);
    }
}

TEST(AudioFileReader, playsAWavWithoutALengthToItsEnd) {
    const TempFolder folder;
    makeSound(folder / "a.wav");
    makeSound(folder / "piped.wav", "-f wav - >");
    const Sound expected = decodedByFfmpeg(folder / "a.wav");
    const auto reader = AudioFileReader::open(folder / "piped.wav");
    ASSERT_TRUE(reader) << reader.error();
    const auto sound = read(**reader, 200000);
    EXPECT_EQ(sound[0].size(), expected.frames());
    EXPECT_LT(residueDb(sound, expected), -90.0);
}

TEST(AudioFileReader, mixesSixChannelsNoLouderThanTheyAre) {
    const TempFolder folder;
    ASSERT_TRUE(writeWav(folder / "a.wav", {44100, {6, std::vector(100, 0.9f)}}));
    const auto reader = AudioFileReader::open(folder / "a.wav", 2);
    ASSERT_TRUE(reader);
    EXPECT_NEAR(read(**reader, 100)[1][50], 0.9f, 1e-5f);
}
