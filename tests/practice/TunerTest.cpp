/*
 * Tests the tuner from the bottom up: the table that turns frequencies into names and cents, the
 * Tuner that reads a pitch from sound, the TunerModel that switches it on and off, and the command
 * line tool. A Listener plays a sound to a Tuner piece by piece, so a test can look at the reading
 * at several moments of one sound. Notes are numbered in semitones from C0, which makes A4 number
 * 57, and both nameOf() functions give names that can be compared.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <cmath>
#include <cstdio>
#include <thread>

#include "buildPaths.h"
#include "core/text/NeutralLocale.h"
#include "measure/HeapWatch.h"
#include "measure/PluckedString.h"
#include "media/TempFolder.h"
#include "media/wav.h"
#include "practice/tuner/TunerModel.h"
#include "practice/tuner/tunerParameters.h"
#include "support/shell.h"

namespace {

// An octave is 12 numbers: 45 gives 220 Hz and 28 gives 82.41 Hz.
float hzOf(int note) { return 440.0f * std::exp2(static_cast<float>(note - 57) / 12.0f); }

std::string nameOf(const TunerReading& reading) {
    return kNoteNames[static_cast<std::size_t>(reading.note)] + std::to_string(reading.octave);
}

// Number 28 is 2 octaves and 4 semitones, so E2.
std::string nameOf(int note) {
    return kNoteNames[static_cast<std::size_t>(note % 12)] + std::to_string(note / 12);
}

/// Plays sound to a tuner, from where the last call ended.
struct Listener {
    explicit Listener(int rateHz) : rate(static_cast<float>(rateHz)) { tuner.SetSampleRate(rate); }

    const TunerReading& hear(const std::vector<float>& sound, float untilSeconds) {
        const auto until = std::min(sound.size(), static_cast<std::size_t>(untilSeconds * rate));
        // Goes on from `at`, so the times asked for must rise from call to call, and a new sound
        // needs `at` set back to 0. Blocks are whole, so it may run up to 63 frames past the time
        // asked for. Only the end of the sound cuts one short.
        for (constexpr std::size_t kBlock = 64; at < until; at += kBlock) {
            tuner.Process(std::span(sound).subspan(at, std::min(kBlock, sound.size() - at)));
        }
        return tuner.reading();
    }

    Tuner tuner;
    float rate;
    std::size_t at = 0;
};

std::vector<float> sine(float hz, float seconds, int rateHz, float level = 0.3f) {
    std::vector<float> sound(static_cast<std::size_t>(seconds * static_cast<float>(rateHz)));
    for (std::size_t i = 0; i < sound.size(); ++i) {
        // The phase comes from the index, in double, so no error adds up over the length of the
        // tone.
        sound[i] = level * static_cast<float>(std::sin(2.0 * M_PI * hz * i / rateHz));
    }
    return sound;
}

constexpr int kRates[] = {32000, 44100, 48000};
constexpr int kE1 = 16, kB5 = 71;

}  // namespace

TEST(Tuner, knowsEveryPluckedNoteAtOnceAndItsPitchSoonAfter) {
    for (const int rateHz : kRates) {
        for (int note = kE1; note <= kB5; ++note) {
            SCOPED_TRACE(nameOf(note) + " at " + std::to_string(rateHz) + " Hz");
            Listener listener(rateHz);
            std::vector<float> sound(static_cast<std::size_t>(rateHz) * 3 / 2);
            // The string starts after 0.1 s of silence, so the first look at 0.45 s comes 0.35 s
            // into the note.
            const auto pluck =
                std::span(sound).subspan(static_cast<std::size_t>(0.1f * listener.rate));
            // Rings for longer than the sound, so each look finds a note.
            PluckedString(hzOf(note), 0, 0.3f, false, listener.rate).addTo(pluck, 2.0f);
            for (float seconds = 0.45f; seconds < 1.5f; seconds += 0.05f) {
                const TunerReading& reading = listener.hear(sound, seconds);
                ASSERT_TRUE(reading.isPitch);
                ASSERT_EQ(nameOf(reading), nameOf(note)) << seconds;
                // At first the right name is enough, as 50 cents is half a semitone. From about
                // 0.85 s into the note it has to be within half a cent.
                ASSERT_NEAR(reading.cents, 0.0f, seconds > 0.95f ? 0.5f : 50.0f) << seconds;
            }
        }
    }
}

TEST(Tuner, readsSteadyTonesToATenthOfACent) {
    for (const int rateHz : kRates) {
        for (const float cents : {-37.0f, -1.0f, 0.0f, 12.5f}) {
            SCOPED_TRACE(testing::Message() << cents << " cents at " << rateHz << " Hz");
            Listener listener(rateHz);
            // 1200 cents double the frequency, so 12.5 cents above A2 is 110.797 Hz.
            const float hz = 110.0f * std::exp2(cents / 1200.0f);
            const TunerReading& reading = listener.hear(sine(hz, 1.0f, rateHz), 1.0f);
            EXPECT_EQ(nameOf(reading), "A2");
            EXPECT_NEAR(reading.cents, cents, 0.1f);
            EXPECT_NEAR(reading.hz, hz, 0.01f);
        }
    }
}

TEST(Tuner, followsFromStringToString) {
    constexpr int kStrings[] = {28, 33, 38, 43, 47, 52};  // E2 to E4, each stopped by the next
    Listener listener(44100);
    std::vector<float> sound(44100 * 7);
    for (std::size_t i = 0; i < std::size(kStrings); ++i) {
        PluckedString string(hzOf(kStrings[i]), 0, 0.3f, false, listener.rate);
        // String i starts at second i and rings for one second, until the next begins.
        string.addTo(std::span(sound).subspan(44100 * i), 1.0f);
    }
    for (std::size_t i = 0; i < std::size(kStrings); ++i) {
        const float start = static_cast<float>(i);
        // One listener takes them in order of time, so each string is heard with the one before
        // still in the tuner's memory.
        EXPECT_EQ(nameOf(listener.hear(sound, start + 0.35f)), nameOf(kStrings[i]));
        EXPECT_EQ(nameOf(listener.hear(sound, start + 0.95f)), nameOf(kStrings[i]));
    }
}

TEST(Tuner, keepsTheLastNoteInSilence) {
    Listener listener(44100);
    std::vector<float> sound = sine(196.0f, 1.0f, 44100);
    // The samples added are zeros: two seconds of silence after the tone.
    sound.resize(3 * sound.size());
    listener.hear(sound, 1.0f);
    const TunerReading& silence = listener.hear(sound, 3.0f);
    EXPECT_FALSE(silence.isPitch);
    EXPECT_EQ(nameOf(silence), "G3");
    // The next sound is a new one and is played from its start, to the same tuner.
    listener.at = 0;
    // A tone this high is not to be taken for a note.
    EXPECT_FALSE(listener.hear(sine(2500.0f, 1.0f, 44100), 1.0f).isPitch);
}

TEST(Tuner, temperamentsAreThosePublished) {
    struct Interval {
        Temperament temperament;
        int semitones;
        float cents;  // from C
    };
    constexpr Interval kIntervals[] = {
        {Temperament::Equal, 4, 400.0f},        {Temperament::Pythagorean, 4, 407.82f},
        {Temperament::Pythagorean, 7, 701.96f}, {Temperament::Pythagorean, 1, 90.22f},
        {Temperament::Meantone, 4, 386.31f},    {Temperament::Meantone, 7, 696.58f},
        {Temperament::Meantone, 1, 117.11f},    {Temperament::Meantone, 3, 310.26f},
        {Temperament::Just, 4, 386.31f},        {Temperament::Just, 7, 701.96f},
        {Temperament::Just, 3, 315.64f},        {Temperament::Just, 11, 1088.27f},
        {Temperament::Just, 1, 111.73f},
    };
    for (const auto& [temperament, semitones, cents] : kIntervals) {
        SCOPED_TRACE(testing::Message() << static_cast<int>(temperament) << ", " << semitones);
        const NoteTable table(442.0f, temperament);
        // The reference belongs to A4 in each temperament, so the other notes move around it.
        EXPECT_FLOAT_EQ(table.frequency(57), 442.0f);
        // 48 is C4, from which the intervals are measured. The ratio of the two frequencies does
        // not depend on the reference.
        const float hz = table.frequency(48 + semitones);
        EXPECT_NEAR(1200.0f * std::log2(hz / table.frequency(48)), cents, 0.02f);
        // A little flat is a little flat, also where the next note is more than 100 cents away.
        const NoteTable::Reading reading = table.noteAt(hz * std::exp2(-3.0f / 1200.0f));
        EXPECT_EQ(reading.name, semitones);
        EXPECT_EQ(reading.octave, 4);
        EXPECT_NEAR(reading.cents, -3.0f, 0.02f);
    }
}

TEST(Tuner, transposesNamesAndOctaves) {
    const auto name = [](int note, int transposition) {
        // The note is named as if it were lower by the transposition: 46, an A#3, becomes 48 with
        // -2 and so C4. The octave is counted after the shift, so it changes where the name passes
        // C.
        const auto reading =
            NoteTable(440.0f, Temperament::Equal, transposition).noteAt(hzOf(note));
        return kNoteNames[static_cast<std::size_t>(reading.name)] + std::to_string(reading.octave);
    };
    EXPECT_EQ(name(46, -2), "C4");
    EXPECT_EQ(name(48, -2), "D4");
    EXPECT_EQ(name(48, 2), "A#3");
    EXPECT_EQ(name(50, 2), "C4");
}

TEST(Tuner, givesItsReadingByBoundedNumbers) {
    // The second reading has no pitch and values out of bounds. They must not get through: its
    // frequency becomes 440 and its cents and octave 0, and the fourth number turns from 0 to 1.
    const TunerReading low = {41.2f, -12.0f, 4, 1, true}, none = {9000.0f, 58.0f, 9, 8, false};
    const std::pair<const TunerReading*, std::array<float, 5>> kCases[] = {
        {&low, {41.2f, -12.0f, 1.0f, 0.0f, -1.0f}}, {&none, {440.0f, 0.0f, 0.0f, 1.0f, -1.0f}}};
    for (const auto& [reading, wanted] : kCases) {
        for (int i = 0; i < 5; ++i) EXPECT_EQ(GetParameter(*reading, i), wanted[i]) << i;
    }
    EXPECT_STREQ(GetParameterText(low, 0), "E");
    EXPECT_STREQ(GetParameterName(2), "Scale");
    // An index outside the list gives an empty text, not a null pointer.
    EXPECT_STREQ(GetParameterName(-1), "");
}

TEST(TunerModel, listensOnlyWhileItIsOnAndThenIsSilent) {
    TunerModel model;
    SystemParam format;
    format.sampleRate = 44100;
    model.PushFormat(format, kAllChanged);
    AutoBuffer in, out;
    const std::vector<float> sound = sine(440.0f, 1.0f, 44100);
    const auto play = [&] {
        int written = 0;
        for (std::size_t at = 0; at + 256 <= sound.size(); at += 256) {
            std::ranges::copy(std::span(sound).subspan(at, 256), in.resize(256));
            out.resize(256);
            // A mark that tells an output left alone from one that was silenced.
            out.buffer()[0] = 1.0f;
            // Starts after both buffers have their size, so it counts only what Process() takes
            // from the heap, which has to be nothing.
            const HeapWatch heap;
            written += model.Process({.channels = 1, .inputs = &in, .outputs = &out});
            EXPECT_EQ(heap.uses(), 0);
        }
        return written;
    };
    // While it is off it writes nothing, so the mark is still there and no pitch is found.
    EXPECT_EQ(play(), 0);
    EXPECT_EQ(out.buffer()[0], 1.0f);
    EXPECT_FALSE(model.stringReading().isPitch);
    model.Activate();
    model.tuner.SetReferenceFrequency(442.0f);
    EXPECT_GT(play(), 0);
    EXPECT_EQ(out.buffer()[0], 0.0f);
    EXPECT_EQ(nameOf(model.stringReading()), "A4");
    // 1200 * log2(440 / 442) is -7.85: the tone is flat against the raised reference.
    EXPECT_NEAR(model.stringReading().cents, -7.85f, 0.05f);
}

TEST(TunerModel, followsSettingsWhileItListens) {
    TunerModel model;
    model.PushFormat({.sampleRate = 44100}, kAllChanged);
    model.Activate();
    const std::vector<float> sound = sine(440.0f, 2.0f, 44100);
    const auto listen = [&](std::size_t from, std::size_t to) {
        AutoBuffer in, out;
        for (std::size_t at = from; at + 64 <= to; at += 64) {
            std::ranges::copy(std::span(sound).subspan(at, 64), in.resize(64));
            model.Process({.channels = 1, .inputs = &in, .outputs = &out});
        }
    };
    // 22016 is 344 blocks of 64, half a second. The loop below asserts a pitch from its first
    // turn, so there must be one before the thread starts.
    listen(0, 22016);  // until it has a pitch
    std::atomic isPlaying = true;
    // Declared after what it uses, so it is joined before the sound and the flag are gone, also
    // when an assertion leaves the test early.
    const std::jthread audio([&] {
        listen(22016, sound.size());
        isPlaying = false;
    });
    // Whatever table it sees is one of the two, whole.
    for (int i = 0; i == 0 || isPlaying; ++i) {
        // The two references are a semitone apart, so the same tone reads as A4 with one and as
        // A#4 with the other, both near 0 cents. A mixture of two tables could show another name
        // or other cents.
        model.tuner.SetReferenceFrequency(i % 2 ? 440.0f : 415.3047f);
        const TunerReading reading = model.stringReading();
        ASSERT_TRUE(reading.isPitch);
        ASSERT_TRUE(nameOf(reading) == "A4" || nameOf(reading) == "A#4") << nameOf(reading);
        ASSERT_NEAR(reading.cents, 0.0f, 1.0f);
    }
}

TEST(Tuner, theToolPrintsALineForEachReading) {
    const TempFolder folder;
    // The space in the name shows whether the path gets through the shell in one piece.
    const auto file = folder / "a string.wav";
    ASSERT_TRUE(writeWav(file, {48000, {sine(82.41f, 1.0f, 48000)}}));
    const std::string command = quoted(VOXARI_BIN_DIR) + "/tune " + quoted(file);
    // fscanf reads numbers with the decimal sign of the locale in force, so this one has to last
    // until the loop is done.
    const NeutralLocale locale;
    std::FILE* const pipe = popen(command.c_str(), "r");
    int lines = 0;
    double seconds = 0.0, cents = 0.0, hz = 0.0;
    // Seven characters and the closing zero fill `note`. The loop ends at the first line that does
    // not give four values or at the end of the output, and the numbers of the last line stay for
    // the checks below.
    for (char note[8];
         std::fscanf(pipe, "%lf\t%7[^\t]\t%lf\t%lf\n", &seconds, note, &cents, &hz) == 4;) {
        EXPECT_STREQ(note, "E2");
        ++lines;
    }
    EXPECT_EQ(pclose(pipe), 0);
    EXPECT_GT(lines, 15);
    EXPECT_NEAR(seconds, 1.0, 0.05);
    EXPECT_NEAR(cents, 0.0, 0.1);
    EXPECT_NEAR(hz, 82.41, 0.01);
}
