// A tone plays through the tree while the player does things; nothing above 2 kHz may come of it.

#include <gtest/gtest.h>

#include <functional>
#include <future>

#include "audio/render/AudioGraph.h"
#include "audio/render/MainRenderBlock.h"
#include "audio/render/audioElements.h"
#include "audio/render/volumeToDb.h"
#include "buildPaths.h"
#include "effects/registry.h"
#include "engine/chain/SoundFlowModel.h"
#include "support/sanitized.h"
#include "tone.h"

namespace {

using namespace std::chrono_literals;
using qk::audioprocessor::AudioProcessor;

constexpr int kRateHz = 44100;

// Takes the place of the tree's tuner. While active it puts out zeros; otherwise it leaves the
// output alone and returns 0.
class SilentTuner : public AudioProcessor {
public:
    int Process(const ProcessBuffers& buffers) noexcept override {
        if (!active) return 0;
        std::fill_n(buffers.outputs[0].resize(buffers.frames()), buffers.frames(), 0.0f);
        return 1;
    }
    std::string GetName() override { return "Tuner"; }
};

/// The highest peak behind a Butterworth high-pass of fourth order at 2 kHz, against the tone.
double clickDb(std::vector<float> sound) {
    const double w = 2.0 * std::numbers::pi * 2000.0 / kRateHz;
    // Two second-order sections in a row, with the Q values that make a fourth-order Butterworth
    // filter of them. The second one filters what the first wrote back into sound, which is a
    // copy.
    for (const double q : {0.5412, 1.3066}) {
        const double alpha = std::sin(w) / (2.0 * q), b = (1.0 + std::cos(w)) / 2.0;
        double x1 = 0.0, x2 = 0.0, y1 = 0.0, y2 = 0.0;
        for (float& x : sound) {
            const double y =
                (b * (x - 2.0 * x1 + x2) + 2.0 * std::cos(w) * y1 - (1.0 - alpha) * y2) /
                (1.0 + alpha);
            // The history must take x before the line below overwrites it with the output.
            x2 = std::exchange(x1, x);
            y2 = std::exchange(y1, y);
            x = static_cast<float>(y);
        }
    }
    // Leaves out the first 500 samples, about 11 ms, in which the filter answers to the start of
    // the tone. The sound must be longer than that.
    const auto [low, high] = std::ranges::minmax(std::span(sound).subspan(500));
    // 0.5 is the height of the tone, so a peak of 0.0025 gives about -46 dB.
    return 20.0 * std::log10(std::max(-low, high) / 0.5);
}

class Rig {
public:
    Rig(const std::string& key, int frames) : m_frames(frames) {
        // The table of makers is shared by the whole program. The silent tuner has to be in it
        // while the processors are created, and the former maker goes back right after, or later
        // trees would get the silent one too.
        const auto before =
            std::exchange(audioElements()["AGTuner"], [] { return new SilentTuner; });
        m_graph = std::move(
            *AudioGraph::graphFromXmlDocPath(VOXARI_SOURCE_DIR "/resources/AudioGraph.xml"));
        AudioProcessor* root = m_graph->root().createAndSetupAudioProcessor();
        audioElements()["AGTuner"] = before;
        root->PushFormat({.sampleRate = kRateHz, .channels = 2, .routeType = RouteClass::Usb},
                         kAllChanged);
        chain().Fxs().Insert(0, chain().Manager().FindDescriptor(key)->CreateFx());
        chain().Fxs().At(0)->ActivateFx();
        block.setRoot(root);
        block.inputMuted = false;
        block.outputLevelTargetDb = 0.0f;
    }
    SoundFlowModel& chain() {
        return dynamic_cast<SoundFlowModel&>(*m_graph->audioProcessorOfId("soundFlow"));
    }
    AudioProcessor& tuner() { return *m_graph->audioProcessorOfId("tuner"); }

    // Plays whole periods, so it may play more than asked: 1000 frames become 1024 with periods of
    // 256. The tone goes in on the left, the right stays silent, and the block works in place.
    void play(int frames) {
        for (int done = 0; done < frames; done += m_frames) {
            std::vector<float> left, right(static_cast<std::size_t>(m_frames));
            while (left.size() < right.size()) {
                // The phase follows from the number of samples heard so far, so the tone runs on
                // without a seam from one call to the next.
                const auto at = static_cast<double>(heard.size() + left.size());
                left.push_back(static_cast<float>(
                    level * std::sin(2.0 * std::numbers::pi * 220.0 * at / kRateHz)));
            }
            float* const channels[] = {left.data(), right.data()};
            block.process({channels, m_frames, {}});
            heard.insert(heard.end(), left.begin(), left.end());
        }
    }
    /// The sound goes on meanwhile, and for a moment after.
    void during(const std::function<void()>& action) {
        play(m_frames);
        // The action gets its own thread because it may wait for a fade, which needs this thread
        // to keep playing. The sound and heard are touched here alone.
        auto done = std::async(std::launch::async, action);
        while (done.wait_for(200us) != std::future_status::ready) play(m_frames);
        play(1500);
    }

    MainRenderBlock block;
    double level = 0.5;
    std::vector<float> heard;

private:
    const int m_frames;
    std::unique_ptr<AudioGraph> m_graph;
};

void changePreset(Rig& rig) {
    rig.during([&] { rig.chain().FadeOutAndWait(); });
    EXPECT_EQ(rig.heard.back(), 0.0f);
    rig.during([&] { rig.chain().FadeIn(); });
}

void visitTuner(Rig& rig) {
    rig.during([&] { rig.tuner().Activate(); });
    changePreset(rig);  // by a foot switch
    // The preset has faded in again, but the tuner is still active and must keep the output at
    // zero.
    EXPECT_EQ(rig.heard.back(), 0.0f);
    rig.during([&] { rig.tuner().Deactivate(); });
}

void dragVolume(Rig& rig) {
    // Goes from full volume down to 0 at step 0 and up to full again, in jumps of a tenth that the
    // block has to smooth.
    for (int step = -10; step <= 10; ++step) {
        rig.block.outputLevelTargetDb = volumeToDb(0.1f * static_cast<float>(std::abs(step)));
        rig.play(700);
    }
}

void muteAndUnmute(Rig& rig) {
    // Ends unmuted, since the test wants the full tone back afterwards.
    for (const bool isMuted : {true, false}) {
        rig.block.outputMuted = isMuted;
        rig.play(700);
    }
}

}  // namespace

TEST(Clicks, stayFortySixDecibelsBelowTheTone) {
    const std::pair<const char*, void (*)(Rig&)> kActions[] = {{"preset", changePreset},
                                                               {"tuner", visitTuner},
                                                               {"volume", dragVolume},
                                                               {"mute", muteAndUnmute}};
    for (const auto& [what, action] : kActions) {
        for (const int frames : {32, 64, 256}) {
            SCOPED_TRACE(testing::Message() << what << " at " << frames);
            Rig rig("Dummy", frames);
            rig.play(1000);
            for (int i = 0; i < 4; ++i) action(rig);  // at other places of the wave
            rig.play(20000);
            EXPECT_LT(clickDb(rig.heard), -46.0);
            // Guards against passing by mere silence. A turn of the 220 Hz tone takes about 200
            // samples, so the last 300 hold a crest.
            EXPECT_NEAR(std::ranges::max(std::span(rig.heard).last(300)), 0.5f, 0.01f);
        }
    }
}

TEST(Clicks, noEchoWaitsBehindTheTuner) {
    int tried = 0;
    for (const std::string& key : listEffectKeys()) {
        const Category category = findEffect(key)->category;
        // With sanitizers it stops after three effects, just as many as the check at the end
        // demands.
        if ((category != Category::DLY && category != Category::RVB) || (kSanitized && tried > 2))
            continue;
        ++tried;
        Rig rig(key, 256);
        rig.play(10000);
        rig.during([&] { rig.tuner().Activate(); });
        // From here the input is silent and heard starts empty, so whatever sounds once the tuner
        // is off was left in the effect.
        rig.level = 0.0;
        rig.heard.clear();
        rig.tuner().Deactivate();
        rig.play(30000);
        // A hundredth of the tone, or 40 dB below it.
        EXPECT_LT(std::ranges::max(rig.heard), 0.005f) << key;
    }
    EXPECT_GT(tried, 2);
}
