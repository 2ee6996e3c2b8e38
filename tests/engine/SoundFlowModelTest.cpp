/*
 * Plays short blocks through the sound flow model and compares the samples: channels, fades,
 * effects that break, changes of rate and the choice of the selected effect. The fixture's start
 * sends the format, fades out and comes back, so that a test begins in a settled state. Chains are
 * changed either before that or between silence and comeBack. Observers note what they are told as
 * letters and digits in a log. Fades advance only while blocks are played, so the helpers play a
 * fitting number of samples for them.
 */
#include "engine/chain/SoundFlowModel.h"

#include <gtest/gtest.h>

#include <array>
#include <thread>

#include "EngineFx.h"
#include "core/text/formatWide.h"
#include "dsp/math/peakOf.h"
#include "measure/tone.h"

namespace {

/// Nothing but an echo.
class EchoFx : public TableFx {
public:
    static constexpr int kFrames = 4000;
    EchoFx() : TableFx(kGainParams) { setDefaults(); }

protected:
    void run(std::span<float> block) noexcept override {
        // The swap stores the new sample and takes out the one stored 4000 samples ago, so the
        // input itself isn't heard. The line starts with zeros and is silent for its first 4000
        // samples.
        for (float& sample : block) std::swap(sample, m_line[m_at++ % kFrames]);
    }

private:
    std::array<float, kFrames> m_line{};
    std::size_t m_at = 0;
};

class SoundFlowModelTest : public testing::Test {
protected:
    // The built-in microphone would be muted, so the tests start with another route.
    SoundFlowModelTest() { format.routeType = RouteClass::Usb; }
    // The rate is a global that outlives the model, and one test sets it to 32000.
    ~SoundFlowModelTest() override { g_sampleRate = 44100.0f; }

    CFx* add(IFxDescriptor& descriptor, bool on = true) {
        CFx* fx = descriptor.CreateFx();
        if (on) fx->ActivateFx();
        // The chain takes over the effect; the returned pointer is good only as long as the effect
        // stays in it.
        model.Fxs().Insert(model.Fxs().Count(), fx);
        return fx;
    }
    Sound play(Sound in) { return player.play(model, in); }
    void silence() {
        model.FadeOut();
        // 220 samples are just under 5 ms at 44100, enough for the whole fade-out.
        play(Sound(2, std::vector(220, 0.0f)));
        ASSERT_TRUE(model.IsFadedOut());
    }
    void start() {
        model.PushFormat(format, kAllChanged);
        silence();
        comeBack();
    }
    void comeBack() {
        model.FadeIn();
        // Coming back takes longer than fading out, as the effects settle first, and 2000 samples
        // cover both.
        play(Sound(2, std::vector(2000, 0.0f)));
    }

    // Before the model, whose effects point to them.
    TestDescriptor<GainFx> gain{L"Gain"};
    TestDescriptor<CrossFx> cross{L"Cross"};
    TestDescriptor<PoisonFx> poison{L"Poison"};
    TestDescriptor<EchoFx> echo{L"Echo"};
    SystemParam format{.sampleRate = 44100, .channels = 2};
    SoundFlowModel model;
    Player player;
};

// Writes down events in the order they come: A for a switch, F for a failure, and the number of a
// parameter or the reason of a selection.
struct Watcher : IFxObserver, ISigPathObserver {
    void OnFxActiveStateChanged(CFx*) override { log += 'A'; }
    void OnFxParameterValueChanged(CFx*, int index) override { log += std::to_string(index); }
    void OnFxFailed(CFx*) override { log += 'F'; }
    void OnSelectedFxChanged(int reason) override { log += std::to_string(reason); }
    std::string log;
};

}  // namespace

TEST_F(SoundFlowModelTest, playsTheFirstChannelOnAll) {
    start();
    EXPECT_EQ(play({{1, 2}, {8, 9}}), (Sound{{1, 2}, {1, 2}})) << "an empty chain";
    add(gain, false);
    EXPECT_EQ(play({{1, 2}, {8, 9}}), (Sound{{1, 2}, {1, 2}}));
    // One bad sample silences the whole block, the good one before it included.
    EXPECT_EQ(play({{1, NAN}, {8, 9}}), (Sound{{0, 0}, {0, 0}})) << "the device went mad";
}

TEST_F(SoundFlowModelTest, mutesOnlyTheBuiltInMicrophone) {
    format.routeType = RouteClass::BuiltIn;
    start();
    EXPECT_EQ(play({{1}, {1}})[0], std::vector{0.0f});
    format.audiobusConnected = true;
    // Muting follows the format: with the connection the same route is let through, and the very
    // next block is heard.
    model.PushFormat(format, kRouteChanged);
    EXPECT_EQ(play({{1}, {1}})[0], std::vector{1.0f});
}

TEST_F(SoundFlowModelTest, fadesOutWithinFiveMillisecondsAndBackWithoutAStep) {
    start();
    model.FadeOut();
    std::vector<float> falling;
    // Seven blocks of 32 make 224 samples, a little more than the fade needs. After six, or 192,
    // it must still be under way.
    for (int block = 0; block < 7; ++block) {
        EXPECT_FALSE(model.IsFadedOut());
        const Sound out = play(Sound(2, std::vector(32, 1.0f)));
        falling.insert(falling.end(), out[1].begin(), out[1].end());
    }
    EXPECT_EQ(falling.front(), 1.0f);
    // Sample 110 is the middle of the 220, where input and output both stand at a half.
    EXPECT_EQ(falling[110], 0.25f) << "half of what the chain made of half of the guitar";
    EXPECT_EQ(falling.back(), 0.0f);
    EXPECT_TRUE(model.IsFadedOut());
    EXPECT_EQ(play({{1, 1}, {1, 1}}), Sound(2, {0, 0})) << "the dry guitar must not come through";
    EXPECT_TRUE(player.wrote);
    model.FadeIn();
    // Starts with a zero, so that the step from silence to the first sample is checked as well.
    std::vector<float> heard{0.0f};
    while (heard.size() < 1000) {
        const Sound block = play(Sound(2, std::vector(64, 1.0f)));
        EXPECT_EQ(block[0], block[1]);
        heard.insert(heard.end(), block[0].begin(), block[0].end());
    }
    EXPECT_EQ(heard[600], 0.0f) << "its effects are still finding their levels";
    EXPECT_EQ(heard.back(), 1.0f);
    // The input is a constant 1, so a step in the output comes from the fade. With 0.007 at most
    // per sample, the way from 0 to 1 takes at least 143 samples.
    for (std::size_t i = 1; i < heard.size(); ++i) EXPECT_NEAR(heard[i] - heard[i - 1], 0, 0.007);
}

TEST_F(SoundFlowModelTest, anEchoRepeatsNoTickOfAnEdit) {
    start();
    silence();
    add(echo);
    comeBack();
    std::vector<float> tone = sineTone(441.0f, 0.05f, 44100.0f, 0.5f);
    // At 441 Hz a period is 100 samples long, so 2200 hold 22 of them and the tone can be played
    // again without a jump where the pieces join.
    tone.resize(2200);  // whole periods
    play(Sound(2, tone));
    model.FadeOut();
    // 256 samples outlast the fade, so the cut at their end falls into silence.
    play(Sound(2, std::vector(tone.begin(), tone.begin() + 256)));
    model.FadeIn();
    play(Sound(2, tone));
    // Silence as long as the line pushes out what the echo still holds, the edit among it. The
    // peak shows that the tone is really there, and the bend that it has no click.
    const Sound repeated = play(Sound(2, std::vector(EchoFx::kFrames, 0.0f)));
    EXPECT_GT(peakOf(repeated[0]), 0.4f);
    EXPECT_LT(sharpestBend(repeated[0]), 0.01f);
}

TEST_F(SoundFlowModelTest, newEffectsStandAtTheirLevelBeforeTheyAreHeard) {
    start();
    silence();
    // Two gains of 0.5 make 0.25. The first sample compared must have exactly that, with no slide
    // down from the default of 1.
    add(gain)->SetParameter(0, 0.5f);
    add(gain)->SetParameter(0, 0.5f);
    comeBack();
    EXPECT_EQ(play({{1, 1}, {1, 1}}), Sound(2, {0.25f, 0.25f}));
}

TEST_F(SoundFlowModelTest, runsEffectsOnceUntilOneHasTwoChannels) {
    // G: an effect for one channel, C: one that swaps two and turns the left one over. Small
    // letters are off. `instances` of each, then what becomes of a 1.
    const struct {
        // While both channels are alike one instance serves both; after a C in the chain each
        // effect needs two. In CGCG, (1, 1) becomes (-1, 1) at the first C. The second swaps that
        // to (1, -1) and turns the left over, giving (-1, -1). A switched-off c changes no sound
        // but still makes the G behind it run twice.
        const char* chain;
        const char* instances;
        Sound out;
    } kCases[] = {
        {"GG", "11", {{1}, {1}}},   {"GCG", "112", {{-1}, {1}}},    {"GcG", "112", {{1}, {1}}},
        {"CC", "11", {{-1}, {-1}}}, {"CGCG", "1212", {{-1}, {-1}}},
    };
    for (const auto& [chain, instances, out] : kCases) {
        SCOPED_TRACE(chain);
        model.Clear();
        for (const char one : std::string(chain)) {
            // The letter picks the descriptor, its case the switch.
            std::toupper(one) == 'G' ? add(gain, one == 'G') : add(cross, one == 'C');
        }
        start();
        EXPECT_EQ(play({{1}, {1}}), out);
        std::string found;
        for (CFx& fx : model.Fxs()) found += std::to_string(fx.GetEffect()->instances());
        EXPECT_EQ(found, instances);
    }
    while (model.Fxs().Count() > 1) model.Fxs().Remove(0);  // the swappers are gone
    EXPECT_EQ(model.Fxs().At(0)->GetEffect()->instances(), 1);
}

TEST_F(SoundFlowModelTest, anEffectAdoptsTheRate) {
    CFx* fx = add(gain);
    EXPECT_EQ(g_sampleRate, 44100.0f) << "a chain without a format leaves the rate alone";
    format.sampleRate = 32000;
    format.tempo = 140.0f;
    // The format already holds the new rate, but the flag names only the tempo, so the effect
    // keeps 44100 until the next push.
    model.PushFormat(format, kTempoChanged);
    EXPECT_EQ(fx->GetEffect()->getTempo(), 140.0f);
    EXPECT_EQ(fx->GetEffect()->sampleRate(), 44100.0f);
    model.PushFormat(format, kRateChanged);
    EXPECT_EQ(fx->GetEffect()->sampleRate(), 32000.0f);
    EXPECT_EQ(g_sampleRate, 32000.0f);
}

TEST_F(SoundFlowModelTest, aBrokenEffectIsReplacedOnceAndThenSwitchedOff) {
    Watcher watcher;
    CFx* fx = add(poison);
    fx->addObserver(&watcher);
    fx->SetParameter(1, 0.25f);
    start();
    PoisonFx::s_poisonOne = true;
    // A broken effect gives silence instead of bad numbers, and goes on doing so until Mend is
    // called.
    EXPECT_EQ(play({{1, 1}, {1, 1}}), Sound(2, {0, 0}));
    EXPECT_EQ(play({{1, 1}, {1, 1}}), Sound(2, {0, 0}));
    model.Mend();
    play({{1}, {1}});
    EXPECT_EQ(play({{1, 1}, {1, 1}}), Sound(2, {1, 1})) << "a fresh one plays";
    // Only the inner effect was exchanged: fx is the same object, kept its value and told the
    // observer nothing, so the log still holds just the parameter set above.
    EXPECT_EQ(fx->GetParameter(1), 0.25f);
    EXPECT_EQ(watcher.log, "1");

    fx->SetParameter(0, 2.0f);  // breaks whatever plays with it
    play({{1}, {1}});
    model.Mend();
    // The 0 is the parameter set above. The second failure then switches the effect off, A, and
    // reports it, F.
    EXPECT_EQ(watcher.log, "10AF");
    EXPECT_FALSE(fx->active);
    play({{1}, {1}});
    EXPECT_EQ(play({{1, 1}, {1, 1}}), Sound(2, {1, 1})) << "off, it lets the sound pass";
    model.Mend();
    EXPECT_EQ(watcher.log, "10AF");
    // The watcher dies with this test, before the model does, so the effect that points to it has
    // to go first.
    model.Clear();
}

TEST_F(SoundFlowModelTest, selectsTheLastAmpAndForgetsWhatLeaves) {
    // These descriptors live only as long as the test, while the model belongs to the fixture. The
    // chain is therefore cleared before the end.
    TestDescriptor<GainFx> amp(L"Loud", L"Amp"), old(L"Old", L"AMP"), lower(L"Low", L"amp");
    Watcher watcher;
    model.addObserver(&watcher);
    model.SelectDefaultFx();
    EXPECT_EQ(watcher.log, "");
    for (IFxDescriptor* one : std::initializer_list<IFxDescriptor*>{&gain, &old, &amp, &lower}) {
        add(*one);
    }
    model.SelectDefaultFx();
    // "Amp" and "AMP" both count and the later one wins; "amp" at place 3 doesn't count.
    EXPECT_EQ(model.SelectedFx(), model.Fxs().At(2));
    model.SelectDefaultFx();
    model.SetSelectedFx(model.Fxs().At(2), kTapped);
    EXPECT_EQ(watcher.log, "13");
    model.Fxs().Remove(2);
    EXPECT_EQ(model.SelectedFx(), nullptr);
    model.SelectDefaultFx();
    EXPECT_EQ(model.SelectedFx(), model.Fxs().At(1));
    model.Fxs().Replace(1, gain.CreateFx(), false);
    EXPECT_EQ(model.SelectedFx(), nullptr);
    model.SelectDefaultFx();
    // The last real amp was replaced by a gain, so the choice falls to the first effect of the
    // chain.
    EXPECT_EQ(model.SelectedFx(), model.Fxs().At(0));
    model.Clear();
    EXPECT_EQ(watcher.log, "13113") << "nothing was selected any more";
    model.removeObserver(&watcher);
}

TEST_F(SoundFlowModelTest, anAmpPackOutlivesItsPlace) {
    struct Pack : TestDescriptor<GainFx> {
        Pack() : TestDescriptor(L"pack id") {}
        std::wstring GetTypeName() override { return L"OlvexAmp"; }
    } pack;
    struct Grave : IFxObserver {
        void OnObservableWillDie() override { ++dead; }
        int dead = 0;
    } grave;
    // The model doesn't delete an effect of this type, so the test owns it. It stands after pack
    // and so is destroyed before the descriptor it points to.
    const std::unique_ptr<CFx> kept(add(pack));
    CFx* mortal = add(gain);
    kept->addObserver(&grave);
    mortal->addObserver(&grave);
    model.Clear();
    // Only the plain gain died with the chain.
    EXPECT_EQ(grave.dead, 1);
    kept->removeObserver(&grave);
}

TEST_F(SoundFlowModelTest, insertsOneEffectOfEachCategory) {
    for (const char* name : {"DLY", "Amp", "STOMP"}) {
        auto descriptor = std::make_unique<TestDescriptor<GainFx>>(fromUtf8(name));
        model.Manager().AddDescriptor(std::move(descriptor));
    }
    model.Manager().LoadConfiguration(
        R"({"DLY":{"Category":"3"},"Amp":{"Category":"1"},"STOMP":{"Category":"2"}})");
    model.InsertAllFx();
    std::string names;
    for (CFx& fx : model.Fxs()) names += fx.GetName() + " ";
    // Looks for the three in a row, so that other effects before or after them don't matter.
    EXPECT_NE(names.find("Amp STOMP DLY "), std::string::npos) << names;
    EXPECT_TRUE(model.SelectedFx());
    model.Clear();
}

TEST_F(SoundFlowModelTest, waitsForTheFadeAndNotForADeadDevice) {
    // The median of many, as the machine may have other work now and then.
    const auto seconds = [&] {
        // Of 21 sorted waits, number 10 has ten on either side.
        std::vector<double> waits(21);
        for (double& wait : waits) {
            const auto start = std::chrono::steady_clock::now();
            model.FadeOutAndWait();
            wait = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
            EXPECT_TRUE(model.IsFadedOut());
            model.FadeIn();
        }
        std::ranges::sort(waits);
        return waits[10];
    };
    start();
    {
        std::jthread device([&](std::stop_token stop) {
            // Has its own player, as the fixture's belongs to the test's thread.
            Player own;
            const Sound block(2, std::vector<float>(64, 1.0f));
            while (!stop.stop_requested()) {
                own.play(model, block);
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
            }
        });
        EXPECT_LT(seconds(), 0.1);
    }
    // The device thread has ended by now. After a quarter of a second without a block, waiting
    // must give up almost at once and still report the model as faded out.
    std::this_thread::sleep_for(std::chrono::milliseconds(250));
    EXPECT_LT(seconds(), 0.01);
}
