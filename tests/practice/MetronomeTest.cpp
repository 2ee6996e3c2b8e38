/*
 * Tests the metronome by the exact samples at which its clicks come out. Most tests use a Player,
 * which gives it clicks of one sample with a height for each kind, feeds it blocks of uneven
 * length and writes down where each click fell, how high it was and which beat the observer was
 * told of. The tests then compare these lists with positions worked out from tempo and sample
 * rate. The last two use a bare metronome, for the fade of a long click and for the limits of the
 * settings.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "media/TempFolder.h"
#include "media/wav.h"
#include "practice/CMetronomeImpl.h"

namespace {

// Powers of two, which float holds exactly, so heights can be compared with ==.
constexpr float kAccent = 1.0f, kBeat = 0.5f, kLast = 0.25f;

/// Plays a metronome whose clicks are one sample long, and tell by their height which they are.
struct Player : IMetronomeObserver {
    explicit Player(int rateHz) {
        const std::pair<CBeatSoundPreset::Sound, float> kClicks[] = {
            {CBeatSoundPreset::Accent, kAccent},
            {CBeatSoundPreset::Beat, kBeat},
            {CBeatSoundPreset::LastBeat, kLast},
        };
        // The files have the rate of the format pushed below, so a click of one sample needs no
        // resampling and stays one sample.
        for (const auto& [sound, height] : kClicks) {
            const auto file = folder / std::to_string(sound).append(".wav").c_str();
            if (!writeWav(file, {rateHz, {{height}}})) throw std::runtime_error("no click");
            metronome.soundPresets[0].setSound(sound, file);
        }
        SystemParam format;
        format.sampleRate = rateHz;
        metronome.PushFormat(format, kAllChanged);
        metronome.Activate();
        metronome.addObserver(this);
    }
    // The members outlive this body, so the metronome is still there to be told.
    ~Player() override { metronome.removeObserver(this); }

    /// In blocks of changing length.
    void playUntil(int64_t end) {
        // Uneven lengths, down to a single frame, put the beats at ever different places within a
        // block. `block` lives on between calls, so the pattern goes on where it stopped.
        constexpr int kBlocks[] = {64, 256, 32, 128, 100, 1};
        while (frame < end) {
            const int wanted = kBlocks[block++ % std::size(kBlocks)];
            // The last block is cut short, so that `frame` ends exactly at `end`.
            const int count = static_cast<int>(std::min<int64_t>(wanted, end - frame));
            in.resize(count);
            // note() counts from `frame`, the start of this block, so it has to run before `frame`
            // moves on.
            if (metronome.Process({.channels = 1, .inputs = &in, .outputs = &out})) note();
            frame += count;
            metronome.tellBeats();
        }
    }

    void note() {
        for (int i = 0; i < out.size; ++i) {
            // With clicks of one sample, each sample that is not zero is a click.
            if (out.buffer()[i] == 0.0f) continue;
            at.push_back(frame + i);
            heights.push_back(out.buffer()[i]);
        }
    }

    void metronomeBeatChanged() override {
        told.push_back(static_cast<int>(metronome.getBeatPosition()));
    }

    TempFolder folder;
    CMetronomeImpl metronome;
    AutoBuffer in, out;
    std::size_t block = 0;
    int64_t frame = 0;
    std::vector<int64_t> at;
    std::vector<float> heights;
    std::vector<int> told;
};

}  // namespace

TEST(Metronome, everyBeatOfAnHourIsAtItsSample) {
    constexpr std::pair<int, int> kCases[] = {{90, 44100}, {213, 44100}, {90, 32000}, {213, 32000}};
    for (const auto& [bpm, rateHz] : kCases) {
        SCOPED_TRACE(testing::Message() << bpm << " bpm at " << rateHz << " Hz");
        Player player(rateHz);
        player.metronome.setTempo(static_cast<float>(bpm));
        // The end is not played: at 90 bpm beat 5400 would fall on it, which leaves the beats 0 to
        // 5399.
        player.playUntil(int64_t{3600} * rateHz);
        ASSERT_EQ(player.at.size(), 60u * static_cast<unsigned>(bpm));
        ASSERT_EQ(player.told.size(), player.at.size());
        constexpr float kMeasure[] = {kAccent, kBeat, kBeat, kLast};
        for (std::size_t beat = 0; beat < player.at.size(); ++beat) {
            // Multiplied before it is divided, so only the last step rounds and no error builds
            // up. At 213 bpm and 44100 Hz a beat lasts 12422.54 frames: beat 1 is at 12422, beat 2
            // at 24845.
            ASSERT_EQ(player.at[beat], static_cast<int64_t>(beat) * 60 * rateHz / bpm);
            ASSERT_EQ(player.heights[beat], kMeasure[beat % 4]);
            ASSERT_EQ(player.told[beat], static_cast<int>(beat % 4));
        }
    }
}

TEST(Metronome, keepsItsPlaceInTheBeatWhenTheTempoChanges) {
    constexpr double kRate = 44100.0;
    Player player(44100);
    double beats = 0.0;  // since the start
    std::vector<int64_t> expected;
    for (int change = 0; change < 200; ++change) {
        // Runs from 40.25 to 399.25, within the bounds of setTempo(), so no tempo is clipped and
        // the sums below hold.
        const float bpm = 40.0f + static_cast<float>(change * 97 % 360) + 0.25f;
        player.metronome.setTempo(bpm);
        const int64_t start = player.frame;
        const int64_t end = start + 1000 + change * 7919 % 90000;
        const double framesPerBeat = 60.0 * kRate / bpm;
        // The first beat that is still to come. The small allowance keeps a beat that rounding has
        // put a hair behind the present position.
        for (double beat = std::ceil(beats - 1e-9);; ++beat) {
            // Change 0 plays 1000 frames at 40.25 bpm, 65739.1 frames to a beat, and gets to beat
            // 0.0152. Change 1 plays at 137.25 bpm, where beat 1 would come at frame 19985, but it
            // ends at 9919 and so adds none.
            const auto at = start + static_cast<int64_t>((beat - beats) * framesPerBeat + 1e-6);
            if (at >= end) break;
            // A beat right at a change can turn up in the stretch before and again in the one
            // after, but it is one click.
            if (expected.empty() || at > expected.back() + 1) expected.push_back(at);
        }
        player.playUntil(end);
        beats += static_cast<double>(end - start) / framesPerBeat;
    }
    ASSERT_EQ(player.at.size(), expected.size());
    for (std::size_t i = 0; i < expected.size(); ++i) ASSERT_NEAR(player.at[i], expected[i], 1);
}

TEST(Metronome, countsMeasuresOfAnyLengthFromAnyBeat) {
    const std::pair<int, std::vector<float>> kMeasures[] = {
        {1, {kAccent, kAccent, kAccent}},
        {2, {kAccent, kLast, kAccent}},
        {3, {kAccent, kBeat, kLast, kAccent}},
    };
    for (const auto& [beats, heights] : kMeasures) {
        Player player(44100);
        player.metronome.setBeatsPerMeasure(beats);
        player.playUntil(44100 * static_cast<int>(heights.size()) - 1);
        EXPECT_EQ(player.heights, heights);
    }
    // At the tempo it starts with, a beat is 44100 frames. From beat 2 of four, two seconds give
    // beats 2 and 3. Then, from 0.5 in a measure of two, beat 1 comes after 22050 frames and the
    // accent 44100 later.
    Player player(44100);
    player.metronome.setBeatPosition(2.0f);
    player.playUntil(2 * 44100);
    EXPECT_EQ(player.heights, (std::vector{kBeat, kLast}));
    player.metronome.setBeatsPerMeasure(2);
    player.metronome.setBeatPosition(0.5f);
    player.playUntil(4 * 44100);
    EXPECT_EQ(player.at.back(), 2 * 44100 + 22050 + 44100);
    EXPECT_EQ(player.heights, (std::vector{kBeat, kLast, kLast, kAccent}));
}

TEST(Metronome, keepsItsPositionWhileItIsOff) {
    Player player(44100);
    player.playUntil(44100 / 2);
    player.metronome.Deactivate();
    // The player's frames go on while the metronome stands at 0.5, so the next click comes half a
    // beat after it is switched on again.
    player.playUntil(44100 * 3);
    EXPECT_EQ(player.at.size(), 1u);
    EXPECT_NEAR(player.metronome.getBeatPosition(), 0.5f, 1e-3f);
    player.metronome.Activate();
    player.playUntil(44100 * 4);
    EXPECT_EQ(player.at.back(), 44100 * 3 + 22050);
}

TEST(Metronome, fadesAClickThatIsSwitchedOff) {
    const TempFolder folder;
    ASSERT_TRUE(writeWav(folder / "long.wav", {44100, {std::vector(4410, 0.5f)}}));
    CMetronomeImpl metronome;
    metronome.soundPresets[0].setSound(CBeatSoundPreset::Beat, folder / "long.wav");
    metronome.PushFormat({.sampleRate = 44100}, kAllChanged);
    metronome.Activate();
    AutoBuffer in, out;
    in.resize(64);
    // Starts at the level of the click, so its onset is not taken for a jump.
    float last = 0.5f;
    int heard = 0;
    for (int block = 0; block < 200; ++block) {
        if (block == 10) metronome.Deactivate();
        if (block == 12) metronome.Activate();  // what was cut off stays so
        if (!metronome.Process({.channels = 1, .inputs = &in, .outputs = &out})) continue;
        ++heard;
        for (const float sample : out.span()) {
            // At most 0.0025 a sample, so falling from 0.5 takes at least 200 samples, which is
            // more than three blocks of 64.
            ASSERT_LE(std::abs(sample - last), 0.5f / 200);
            last = sample;
        }
    }
    // Ten whole blocks and four of fading. The 200 blocks are 12800 frames, less than a beat, so
    // no second click joins in.
    EXPECT_EQ(heard, 10 + 4);
    EXPECT_EQ(last, 0.0f);
}

TEST(Metronome, boundsWhatItIsTold) {
    CMetronomeImpl metronome;
    struct Count : IMetronomeObserver {
        void metronomeSettingsChanged() override { ++changes; }
        int changes = 0;
    } count;
    metronome.addObserver(&count);
    metronome.setTempo(20.0f);
    EXPECT_EQ(metronome.getTempo(), 40.0f);
    metronome.setTempo(1000.0f);
    metronome.setTempo(400.0f);
    metronome.setTempo(NAN);
    EXPECT_EQ(metronome.getTempo(), 400.0f);
    metronome.setBeatsPerMeasure(4);
    metronome.setSoundPreset(0);
    // The two changes are to 40 and to 400. The same tempo again, NAN, four beats and preset 0
    // change nothing and must not be told.
    EXPECT_EQ(count.changes, 2);
    metronome.setBeatsPerMeasure(3);
    metronome.setSoundPreset(1);
    EXPECT_EQ(count.changes, 4);
    metronome.setVolumeDB(6.0f);
    EXPECT_NEAR(metronome.getVolumeDB(), 6.0f, 1e-4f);
    // `count` is destroyed before the metronome, which must not keep a pointer to it.
    metronome.removeObserver(&count);
}
