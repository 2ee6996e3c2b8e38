/*
 * Checks an effect that learns the spectrum of a guitar's pickup and then makes it sound like
 * other guitars. Plucked strings lead it through its states, first the level check, then one fret
 * position after another, until it returns to standby with a spectrum for that pickup. The fixture
 * hands such a spectrum, or one made from a guitar model, to a fresh player and measures what
 * comes out. Progress is seen through numbered readings, and reading a warning uses it up, so the
 * order of reads matters.
 */
#include <limits>
#include <numeric>

#include "dsp/math/gain.h"
#include "effects/MultiChannelFx.h"
#include "effects/pitch/PitchFixture.h"
#include "effects/pitch/guitar/fxGuitarModeling.h"
#include "measure/HeapWatch.h"
#include "measure/guitar.h"

namespace {

using Fx = fxGuitarModeling;

class GuitarModeling : public PitchFixture {
protected:
    static int read(IFxCommon& fx, Fx::Reading id) {
        float reading = -1.0f;
        EXPECT_TRUE(fx.getRealtimeData(id, &reading, sizeof reading));
        return static_cast<int>(reading);
    }
    static void pluckAt(FxPlayer& player, int fret) {
        const FxPlayer::Channels in{sixStringsAt(fret, g_sampleRate)};
        // The strings are made before the watch begins; from here on nothing may use the heap, as
        // befits a real-time audio thread.
        const HeapWatch watch;
        for (std::size_t at = 0; at < in[0].size(); at += 100) {
            player.load(in, at, 100);
            player.process();
        }
        EXPECT_EQ(watch.uses(), 0);
    }
    static GuitarSpectrum analyse(FxPlayer& player, int pickup, int positions) {
        IFxCommon& fx = player.fx();
        fx.setParameter(Fx::Pickup, static_cast<float>(pickup));
        fx.setParameter(Fx::Status, Fx::kCheckValue);
        // The check may take more than one plucking of the open strings; after three the loop
        // gives up and the next line fails.
        for (int i = 0; i < 3 && !read(fx, Fx::IsCheckPassed); ++i) pluckAt(player, 0);
        EXPECT_TRUE(read(fx, Fx::IsCheckPassed));
        fx.setParameter(Fx::Status, Fx::kAnalyseValue);
        for (int position = 0; position < positions; ++position) {
            EXPECT_EQ(read(fx, Fx::Position), position);
            EXPECT_FALSE(read(fx, Fx::IsAnalysed));
            // Positions lie two frets apart, so seven of them reach from the open strings to fret
            // 12.
            pluckAt(player, 2 * position);
        }
        EXPECT_EQ(fx.getParameterText(Fx::Status), L"Standby");
        GuitarSpectrum analysis = {};
        EXPECT_TRUE(fx.getBinaryData(pickup, analysis.data(), sizeof analysis));
        return analysis;
    }
    static Sound modelled(const GuitarSpectrum& own, int model, int pickup, const Sound& in,
                          float toneSet = 0.0f) {
        FxPlayer player("Ulvo2.GuitarModeling");
        player.setChannels(1);
        // Models are numbered in thousandths: model 5 is 0.005.
        player.fx().setParameter(Fx::Model, 0.001f * static_cast<float>(model));
        player.fx().setParameter(Fx::Pickup, static_cast<float>(pickup));
        player.fx().setParameter(Fx::FirstToneSet + pickup, toneSet);
        EXPECT_TRUE(player.fx().setBinaryData(pickup, own.data(), sizeof own));
        player.fx().setParameter(Fx::Status, Fx::kPlayValue);
        player.settle();
        return player.play({in}, 256)[0];
    }
    static float levelDb(const Sound& sound) {
        // The sum is an energy, the square of an amplitude, so the decibels are halved: 100 gives
        // 20 dB. It grows with the length, so only sounds equally long can be compared.
        return 0.5f * gainToDb(std::inner_product(sound.begin(), sound.end(), sound.begin(), 0.0));
    }
};

TEST_F(GuitarModeling, analysesTwoPickupsOneAfterTheOther) {
    std::vector<GuitarSpectrum> analyses;
    for (const float rate : {32000.0f, 48000.0f}) {
        g_sampleRate = rate;
        FxPlayer player("Ulvo2.GuitarModeling");
        player.settle();
        analyse(player, 0, 7);
        analyses.push_back(analyse(player, 2, 7));
        GuitarSpectrum first;
        // Analysing pickup 2 must not discard the result for pickup 0.
        EXPECT_TRUE(player.fx().getBinaryData(0, first.data(), sizeof first));
    }
    for (const int bin : {20, 50, 100}) {
        // Both entries are of pickup 2, at 32000 and 48000 Hz, so a bin has to mean the same
        // frequency at either rate.
        EXPECT_NEAR(gainToDb(analyses[0][bin] / analyses[1][bin]), 0.0f, 3.0f) << bin;
    }
}

TEST_F(GuitarModeling, tellsWhatIsWrongWithThePlaying) {
    FxPlayer player("Ulvo2.GuitarModeling");
    IFxCommon& fx = player.fx();
    player.settle();
    for (const auto& [gain, level] : {std::pair{0.15f, GuitarSignalAnalyzer::TooQuiet},
                                      {8.0f, GuitarSignalAnalyzer::TooLoud}}) {
        fx.setParameter(Fx::Status, Fx::kCheckValue);
        Sound in = sixStringsAt(0, 44100.0f);
        in.resize(framesOf(2.8f));
        for (float& sample : in) sample *= gain;
        for (int i = 0; i < 4; ++i) player.play({in}, 64);
        EXPECT_EQ(read(fx, Fx::LevelClass), level);
        EXPECT_FALSE(read(fx, Fx::IsCheckPassed));
    }
    fx.setParameter(Fx::Status, Fx::kAnalyseValue);
    pluckAt(player, 0);
    // Uses up any warning left by the plucking, so that the next read tells of the short note
    // alone.
    read(fx, Fx::Warning);
    player.play({melody({5}, 0.5f)}, 64);
    EXPECT_EQ(read(fx, Fx::Warning), GuitarSignalAnalyzer::Muted);
    EXPECT_EQ(read(fx, Fx::Warning), GuitarSignalAnalyzer::NoReason);
    EXPECT_FALSE(read(fx, Fx::LongWait));
    player.play({Sound(framesOf(30.5f))}, 256);
    EXPECT_TRUE(read(fx, Fx::LongWait));
    fx.setParameter(Fx::ResetToFret, 0.9f);  // there is no such position
    // The refused value leaves the position at 1, where the plucking above had brought it.
    EXPECT_EQ(read(fx, Fx::Position), 1);
    fx.setParameter(Fx::ResetToFret, 0.0f);
    EXPECT_EQ(read(fx, Fx::Position), 0);
}

TEST_F(GuitarModeling, everyModelIsAboutAsLoudAsTheGuitar) {
    FxPlayer player("Ulvo2.GuitarModelingSimple");
    player.settle();
    const GuitarSpectrum own = analyse(player, 0, 4);
    const Sound whole = testGuitar(44100.0f);
    const Sound in(whole.begin() + framesOf(6.0f), whole.begin() + framesOf(10.0f));
    for (int i = 0; i < kGuitarModels * kPickups; ++i) {
        // Tone set B falls on every fourth sound and so moves through the pickups: i = 1, 5 and 9
        // are pickups 1, 2 and 0.
        const Sound out = modelled(own, i / 3, i % 3, in, i % 4 == 1 ? Fx::kToneSetB : 0.0f);
        EXPECT_NEAR(levelDb(out) - levelDb(in), 0.0f, 6.0f) << i / 3 << ", pickup " << i % 3;
    }
}

TEST_F(GuitarModeling, turnsAHumpIntoADipWithoutDelay) {
    const GuitarSpectrum even = guitarModel(9, 2).spectrum();
    GuitarSpectrum humped = even;
    for (int k = 1; k < std::ssize(humped); ++k) {
        // A bell of 6 dB around bin 93, falling to 2.2 dB at 0.4 octaves away. At 300 Hz, about
        // 1.7 octaves below the 1000 Hz measured as its top, nothing is left of it.
        humped[k] *= dbToGain(6.0f * std::exp(-std::pow(std::log2(k / 93.0f) / 0.4f, 2.0f)));
    }
    std::vector<float> levels;
    for (const float rate : kRates) {
        g_sampleRate = rate;
        const auto levelAt = [&](const GuitarSpectrum& own, float hz) {
            const Sound out = modelled(own, 5, 1, sine(hz, 0.3f));
            return gainToDb(toneLevel(part(out, 0.1f, 0.3f), hz, rate));
        };
        levels.push_back(levelAt(even, 1000.0f));
        // Both sounds use the same model, which cancels out. What remains is the correction, and
        // it takes away the 6 dB that the own guitar has too much.
        EXPECT_NEAR(levelAt(humped, 1000.0f) - levels.back(), -6.0f, 0.5f);
        EXPECT_NEAR(levelAt(humped, 300.0f) - levelAt(even, 300.0f), 0.0f, 0.5f);
        EXPECT_NEAR(levels.back(), levels.front(), 0.3f);
        Sound click(2048);
        click[0] = 1.0f;
        // A filter symmetrical about its middle would bring the click out late by half its length.
        EXPECT_LT(onsetMs(modelled(humped, 5, 1, click)), 0.3f);
    }
}

TEST_F(GuitarModeling, playsWithoutAnAnalysisAndRefusesADamagedOne) {
    const Sound in = sine(440.0f, 0.3f);
    EXPECT_GT(peakOf(play("Ulvo2.GuitarModeling", {{Fx::Status, 1.0f}}, in)), 0.05f);
    EXPECT_EQ(play("Ulvo2.GuitarModeling", {}, in), in);

    DSPLib::MultiChannelFx fx("Ulvo2.GuitarModeling");
    GuitarSpectrum analysis = guitarModel(0, 0).spectrum();
    for (const int pickup : {2, 0}) EXPECT_TRUE(fx.setBinaryData(pickup, &analysis, 8192));
    // One float too short.
    EXPECT_FALSE(fx.setBinaryData(1, &analysis, 8188));
    for (const float bad : {-1.0f, std::numeric_limits<float>::infinity(), std::nanf("")}) {
        analysis[100] = bad;
        EXPECT_FALSE(fx.setBinaryData(1, &analysis, 8192));
    }
    fx.clear();
    EXPECT_FALSE(fx.getBinaryData(2, &analysis, 8192));
    // The array still holds the damaged spectrum from above, so the test stops here rather than
    // take its bin 27 for the answer.
    ASSERT_TRUE(fx.getBinaryData(0, &analysis, 8192));
    EXPECT_NEAR(analysis[27], 133.0f, 0.2f);
}

}  // namespace
