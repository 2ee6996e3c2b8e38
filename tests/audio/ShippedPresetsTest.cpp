/*
 * Plays made-up guitar sounds through the shipped presets and measures loudness, peaks, hiss, and
 * how the noise gates treat notes and hum. A preset file is loaded into a SoundFlowModel,
 * ChainSound renders the chain, and the tests compare levels in dB. Sounds are made at 44.1 kHz,
 * so 441 samples are a hundredth of a second. Tests that render whole chains are skipped under a
 * sanitizer, as they take too long.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>
#include <random>
#include <set>

#include "audio/AudioEngine.h"
#include "audio/render/MainRenderBlock.h"
#include "audio/render/volumeToDb.h"
#include "chainsound/ChainSound.h"
#include "core/files/folders.h"
#include "core/text/formatWide.h"
#include "dsp/math/gain.h"
#include "dsp/math/peakOf.h"
#include "engine/presets/PresetManager.h"
#include "engine/presets/SigPathPresetHelper.h"
#include "measure/FxPlayer.h"
#include "measure/PluckedString.h"
#include "measure/guitar.h"
#include "measure/tone.h"
#include "support/TempHome.h"
#include "support/sanitized.h"

namespace {

// A file from outside the bank comes first, so the bank's slot n is at index n + 1. play() relies
// on this order.
std::vector<std::filesystem::path> shippedPresets() {
    std::vector<std::filesystem::path> files{resourcePath() / "appDefault.Preset"};
    const auto bank = PresetManager::defaultManager().factoryDefaultPresetDir();
    for (int slot = 0; slot < PresetManager::kSlots; ++slot) {
        files.push_back(bank / ("Preset." + std::to_string(slot) + ".VoxariPreset"));
    }
    return files;
}

/// A tree that gives what comes in.
class Wire : public qk::audioprocessor::AudioProcessor {
public:
    int Process(const ProcessBuffers& buffers) noexcept override {
        for (int32_t c = 0; c < buffers.channels; ++c) {
            copyBuffer(buffers.inputs[c], buffers.outputs[c]);
        }
        return 1;
    }
    std::string GetName() override { return "Wire"; }
};

/// What leaves the program at the volume of the first start.
void playOut(std::vector<std::vector<float>>& channels) {
    // It must outlive the render block, which is given its address; declared first, it is
    // destroyed last.
    Wire wire;
    MainRenderBlock out;
    out.setRoot(&wire);
    out.inputMuted = false;
    out.outputLevelTargetDb = volumeToDb(AudioEngine().volume());
    out.startAtTargetLevel();
    // Changes the first two channels in place, 64 frames at a time. Up to 63 frames at the end
    // keep their values.
    for (std::size_t at = 0; at + 64 <= channels[0].size(); at += 64) {
        out.process({std::array{&channels[0][at], &channels[1][at]}, 64, {}});
    }
}

ChainSound play(int slot, std::span<const float> guitar, bool isGated = true) {
    SoundFlowModel chain;
    // Slot 0 is the second file of the list; at() throws for a slot beyond the bank.
    const auto file = shippedPresets().at(static_cast<std::size_t>(slot) + 1);
    EXPECT_TRUE(SigPathPresetHelper(&chain.Manager(), &chain).LoadPresetFile(file));
    // Places 0 and 1 hold the gates, as the first test checks by their category.
    for (const int place : {0, 1}) {
        if (!isGated) chain.Fxs().At(place)->Deactivate();
    }
    return ChainSound::of(chain, guitar);
}

/// Makes the sound's peak that high, and adds the hum of a single coil at -65 dBFS.
void addHum(std::span<float> sound, float peakDb) {
    // The sound must not be silent, or this divides by zero. To bring a peak of 0.5 to -10 dB, the
    // gain is 0.316 / 0.5 = 0.632.
    const float gain = dbToGain(peakDb) / peakOf(sound);
    constexpr int kHarmonics[] = {1, 2, 3, 5, 7, 9, 11, 13};
    // A sine of amplitude a has the power a² / 2, and the powers of different harmonics add up. If
    // g is the gain for -65 dB, each of the eight gets a = g / 2, and 8 · g² / 8 = g², so the
    // whole hum has the RMS level g.
    const float hum = dbToGain(-65.0f) * std::sqrt(2.0f / std::size(kHarmonics));
    for (std::size_t i = 0; i < sound.size(); ++i) {
        sound[i] *= gain;
        for (const int harmonic : kHarmonics) {
            const double turns = 50.0 * harmonic * static_cast<double>(i) / 44100.0;
            sound[i] += hum * static_cast<float>(
                                  std::sin(2.0 * std::numbers::pi * turns + harmonic * harmonic));
        }
    }
}

/// An open chord, left to ring for 12 seconds.
std::vector<float> fadingChordOverHum() {
    constexpr float kRate = 44100.0f;
    std::vector<float> sound(12 * 44100);
    // The six open strings of a guitar in standard tuning; with these frets they sound E major.
    for (const auto& [openHz, fret] : {std::pair{82.41f, 0},
                                       {110.0f, 2},
                                       {146.83f, 2},
                                       {196.0f, 1},
                                       {246.94f, 0},
                                       {329.63f, 0}}) {
        PluckedString(openHz, fret, 1.0f, false, kRate).addTo(sound, 10.0f);
    }
    // Comes last, since it scales the mix of all strings by its peak.
    addHum(sound, -10.0f);
    return sound;
}

/// A second, in whose middle a string is plucked.
std::vector<float> noteOverHum(float openHz, bool isMuted, float peakDb) {
    std::vector<float> sound(44100);
    // Half a second of hum alone comes first, so a gate can close before the note.
    PluckedString(openHz, 0, 1.0f, isMuted, 44100.0f)
        .addTo(std::span(sound).subspan(22050), isMuted ? 0.15f : 0.5f);
    addHum(sound, peakDb);
    return sound;
}

/// In dB, of each hundredth of a second.
std::vector<double> levelsOf(std::span<const float> sound) {
    std::vector<double> levels;
    for (; sound.size() >= 441; sound = sound.subspan(441)) {
        // Keeps the logarithm finite: pure silence gives -140 dB.
        double power = 1e-14;
        for (const float sample : sound.first(441)) power += sample * sample / 441.0;
        levels.push_back(10.0 * std::log10(power));
    }
    return levels;
}

/// How often a sound returns by 12 dB after it fell as far within 0.3 seconds.
int comebacks(std::span<const double> levels) {
    // Begins a second in, so more than 100 levels are needed. A return that stays 40 dB or more
    // below this level isn't counted.
    const double audible = levels[100] - 40.0;
    int count = 0;
    double lowest = 0.0;
    bool isOn = true;
    for (std::size_t i = 100; i < levels.size(); ++i) {
        if (isOn) {
            // The 30 levels before this one are the last 0.3 seconds; starting at index 100 keeps
            // i - 30 in range.
            isOn = levels[i] > *std::ranges::max_element(levels.subspan(i - 30, 30)) - 12.0;
            // Starts anew at the fall, then follows the level down. With -20 dB at one second and
            // a low of -90, the sound must rise above the greater of -78 and -60: a rise to -70
            // doesn't count, one to -55 does.
            lowest = levels[i];
        } else if (levels[i] > std::max(lowest + 12.0, audible)) {
            isOn = true;
            ++count;
        }
        lowest = std::min(lowest, levels[i]);
    }
    return count;
}

}  // namespace

TEST(ShippedPresets, areEquallyLoudAndNeverClip) {
    if (kSanitized) GTEST_SKIP() << "too long; other tests run the same code";
    const std::vector<float> guitar = playedGuitar(44100.0f);
    const double volumeDb = volumeToDb(AudioEngine().volume());
    const char* const kPlaces[] = {"NG", "NG", "FILT", "STOMP", "Amp", "FILT", "MOD", "DLY", "RVB"};
    std::set<std::string> names;
    std::vector<double> levels;
    for (const auto& file : shippedPresets()) {
        const std::string name = PresetManager::defaultManager().nameOfPresetFileAtPath(file);
        SCOPED_TRACE(name);
        names.insert(name);

        SoundFlowModel chain;
        ASSERT_TRUE(SigPathPresetHelper(&chain.Manager(), &chain).LoadPresetFile(file));
        ASSERT_EQ(chain.Fxs().Count(), 9);
        for (int place = 0; place < 9; ++place) {
            IFxCategory* const category = chain.Fxs().At(place)->GetDescriptor()->GetCategory();
            EXPECT_EQ(toUtf8(category->GetName()), kPlaces[place]);
        }
        const ChainSound sound = ChainSound::of(chain, guitar);
        levels.push_back(sound.lufs());
        // The volume comes after the chain and is added in dB: at a volume of -6 dB, the chain
        // itself could peak just below 5.5 dB.
        EXPECT_LT(sound.peakDb() + volumeDb, -0.5);
    }
    EXPECT_EQ(names.size(), levels.size() - 1) << "the first sound is also in the bank";
    const auto [quietest, loudest] = std::ranges::minmax(levels);
    // They are matched over several ways to play, of which this is one.
    EXPECT_LT(loudest - quietest, 1.5);
}

TEST(ShippedPresets, aGuitarPlayedHardDoesntClipAtTheOutput) {
    if (kSanitized) GTEST_SKIP() << "too long; other tests run the same code";
    std::vector<float> guitar = testGuitar(44100.0f);
    for (float& sample : guitar) sample *= 3.162f;  // peaks at full scale
    ChainSound sound = play(5, guitar);             // "Surf Tremolo"
    ASSERT_GT(sound.peakDb() + volumeToDb(AudioEngine().volume()), 1.0) << "nothing to limit";
    playOut(sound.channels);
    // Near, not just below: the output has to reach the limiter's ceiling, so a mere drop in level
    // fails too.
    EXPECT_NEAR(sound.peakDb(), -0.3, 0.01);
}

TEST(ShippedPresets, gatesLeaveAHeldNoteAlone) {
    constexpr float kPeak = 0.01f;  // played softly
    const std::vector<float> note = sineTone(740.0f, 1.0f, 44100.0f, kPeak);
    const std::set<std::string> kGates{"olvex.noisegate", "Ulvo2.NoiseGate"};
    int gates = 0;
    for (const auto& file : shippedPresets()) {
        SCOPED_TRACE(file);
        SoundFlowModel chain;
        ASSERT_TRUE(SigPathPresetHelper(&chain.Manager(), &chain).LoadPresetFile(file));
        std::vector<float> out = note;
        for (const int place : {0, 1}) {
            CFx& gate = *chain.Fxs().At(place);
            if (!gate.active || !kGates.contains(gate.GetName())) continue;
            ++gates;
            // A fresh effect with the preset's parameters plays without the rest of the chain, so
            // no amp adds harmonics to those measured below.
            FxPlayer player(gate.GetName());
            for (int i = 0; i < gate.GetParameterCount(); ++i) {
                player.fx().setParameter(i, gate.GetParameter(i));
            }
            player.settle();
            out = player.play({out}, 64)[0];
        }
        const std::span held = std::span(out).subspan(out.size() / 2);
        const float level = toneLevel(held, 740.0, 44100.0);
        // A factor of 0.7 allows a loss of about 3 dB over both gates together.
        EXPECT_GT(level, 0.7f * kPeak);
        // A gain that ripples with the wave makes its third harmonic first.
        EXPECT_LT(toneLevel(held, 3 * 740.0, 44100.0), 0.0015f * level);
    }
    // Otherwise the test would pass if no preset had an active gate of these kinds.
    EXPECT_GT(gates, 0);
}

TEST(ShippedPresets, acousticsMadeOfAnElectricGuitarDontHiss) {
    if (kSanitized) GTEST_SKIP() << "too long; other tests run the same code";
    std::minstd_rand dice(1);
    // The standard deviation of noise around zero is its RMS level, so the hiss comes in at -80
    // dB.
    std::normal_distribution<float> white(0.0f, dbToGain(-80.0f));
    std::vector<float> hiss(2 * 44100);
    std::ranges::generate(hiss, [&] { return white(dice); });
    for (const int slot : {28, 29, 30}) EXPECT_LT(play(slot, hiss).lufs(), -50.0) << slot;
}

TEST(ShippedPresets, aFadingChordEndsOnceBeforeMuchGain) {
    if (kSanitized) GTEST_SKIP() << "too long; other tests run the same code";
    const std::vector<float> guitar = fadingChordOverHum();
    for (const int slot : {10, 11, 12, 13, 14, 15}) {
        SCOPED_TRACE(slot);
        const std::vector<double> levels = levelsOf(play(slot, guitar).channels[0]);
        EXPECT_LE(comebacks(levels), 2);
        // The hum goes into the chain at -65 dB, so by the end it has to be held back well below
        // its own level, even after the gain.
        EXPECT_LT(levels.back(), -100.0) << "the hum is heard";
    }
}

TEST(ShippedPresets, gatesBeforeGainLeaveSoftNotesTheirStart) {
    if (kSanitized) GTEST_SKIP() << "too long; other tests run the same code";
    const std::vector<float> guitar = noteOverHum(196.0f, false, -40.0f);
    for (const int slot : {10, 11, 12, 13, 14, 15}) {
        SCOPED_TRACE(slot);
        const auto startDb = [&](bool isGated) {
            const ChainSound sound = play(slot, guitar, isGated);
            // The first 30 ms from the pluck on. Their energy is summed, not averaged, which is
            // enough for a difference between two equally long starts. Silence gives minus
            // infinity, so a gate that stays fully shut fails the check.
            const std::span start = std::span(sound.channels[0]).subspan(22050, 1323);
            return 10.0 *
                   std::log10(std::inner_product(start.begin(), start.end(), start.begin(), 0.0));
        };
        EXPECT_GT(startDb(true), startDb(false) - 4.5);
    }
}

TEST(ShippedPresets, noHumIsHeardAfterAPalmMuteBeforeMuchGain) {
    if (kSanitized) GTEST_SKIP() << "too long; other tests run the same code";
    const std::vector<float> guitar = noteOverHum(82.41f, true, -10.0f);
    for (const int slot : {13, 14, 15}) {
        SCOPED_TRACE(slot);
        const std::vector<double> levels = levelsOf(play(slot, guitar).channels[0]);
        // The last hundredth of a second, nearly half a second after the pluck, is compared with
        // the loudest one, so the preset's own level doesn't matter.
        EXPECT_LT(levels.back(), std::ranges::max(levels) - 30.0);
    }
}
