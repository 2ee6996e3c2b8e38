// The main thread does everything a player can do, as fast as it can, while another thread plays.
// Most of what this finds shows under the sanitizers.

#include <gtest/gtest.h>

#include <atomic>
#include <random>
#include <thread>

#include "EngineFx.h"
#include "dsp/math/allFinite.h"
#include "engine/chain/SoundFlowModel.h"
#include "engine/presets/SigPathPresetHelper.h"
#include "measure/HeapWatch.h"

namespace {

using namespace std::chrono_literals;

// Two threads share the model: the test's own thread edits it through edit(), and the one started
// in play() calls Process all the while. The random choices are made on the editing thread alone.
class LiveEditTest : public testing::Test {
protected:
    LiveEditTest() {
        model.PushFormat({.sampleRate = 44100, .channels = 2, .routeType = RouteClass::Usb},
                         kAllChanged);
    }

    // The flag is static and would otherwise reach into the next test.
    ~LiveEditTest() override { PoisonFx::s_poisonOne = false; }

    // Gives 0 to count - 1, so count must be at least 1.
    int any(int count) { return std::uniform_int_distribution(0, count - 1)(m_random); }
    CFx* newFx() {
        CFx* fx = kinds[static_cast<std::size_t>(any(static_cast<int>(kinds.size())))]->CreateFx();
        // Three in four new effects start switched on.
        if (any(4) > 0) fx->ActivateFx();
        return fx;
    }

    void edit() {
        CFxs& fxs = model.Fxs();
        const int count = fxs.Count();
        // A chain of fewer than three grows first, so the cases below find an effect to work on.
        // With an empty chain any(1) gives position 0.
        if (count < 3) return fxs.Insert(any(count + 1), newFx());
        CFx& fx = *fxs.At(any(count));
        // From seven effects on, 11 is never drawn, so the default case can't insert. At six it
        // still can, which makes seven the most that these edits build up.
        switch (any(count > 6 ? 11 : 12)) {
            case 0: return fxs.Remove(any(count));
            case 1: return fxs.Replace(any(count), newFx(), false);
            case 2: return fxs.Exchange(any(count), any(count));
            case 3: return fx.active ? fx.Deactivate() : fx.ActivateFx();
            case 4: return fx.ResetFx();
            case 5: return model.SetSelectedFx(&fx, kTapped);
            case 6: PoisonFx::s_poisonOne = true; return model.Mend();
            case 7: return read(fx);
            case 8: return model.PushFormat(tempo(), kTempoChanged);
            case 9: return any(2) ? reload() : loadPreset();
            case 10: return turn(fx);
            default: return fxs.Insert(any(count + 1), newFx());
        }
    }
    void turn(CFx& fx) {
        for (int i = 0; i < fx.GetParameterCount(); ++i) {
            // Draws 0 to 1000, so the values run from 0 to 1 in steps of 0.001, both ends
            // included.
            fx.SetParameter(i, static_cast<float>(any(1001)) / 1000.0f);
        }
    }
    void read(CFx& fx) {
        for (int i = 0; i < fx.GetParameterCount(); ++i) {
            fx.GetParameter(i);
            fx.GetParameterText(i);
        }
        // The effect names the size of its meter data itself; with a size of zero there is nothing
        // to fetch.
        std::vector<char> meter(static_cast<std::size_t>(fx.GetEffect()->realtimeDataSize(0)));
        const auto size = static_cast<int32_t>(meter.size());
        if (size > 0) fx.GetEffect()->getRealtimeData(0, meter.data(), size);
    }
    SystemParam tempo() {
        SystemParam format = model.format;
        // Tempos from 40 to 239.
        format.tempo = static_cast<float>(40 + any(200));
        return format;
    }
    void reload() {
        // The chain is emptied and refilled only after the fade-out, so the half-built chain isn't
        // heard. The loop starts at 0 to 5 and counts down to 0, which makes one to six effects.
        model.FadeOutAndWait();
        model.Clear();
        for (int i = any(6); i >= 0; --i) model.Fxs().Insert(0, newFx());
        model.SelectDefaultFx();
        model.FadeIn();
    }

    /// Swaps the chain for the one that stood here the last time.
    void loadPreset() {
        SigPathPresetHelper helper(&model.Manager(), &model);
        XmlDocument now("VoxariPreset");
        helper.WritePreset(now.root());
        // The present chain is written before the exchange, so the two trade places at each call.
        // The first call loads the empty document from m_saved. Preparing comes before the fade,
        // so the old chain plays on meanwhile.
        auto preset = helper.PreparePreset(std::exchange(m_saved, std::move(now)));
        ASSERT_TRUE(preset);
        model.FadeOutAndWait();
        helper.ApplyPreset(std::move(*preset));
        model.FadeIn();
    }

    /// Edits for a while, longer on a busy machine, and says how often the playing thread used the
    /// heap meanwhile.
    int play(std::chrono::milliseconds length) {
        int heapUses = 0;
        // Counted by the playing thread and read by the editing one, so that editing goes on until
        // at least 100 blocks were played, even if the time is up.
        std::atomic blocks = 0;
        testing::internal::CaptureStdout();
        {
            // Leaving the enclosing block stops and joins this thread. Only then is heapUses read,
            // which is why a plain int will do.
            std::jthread device([&](std::stop_token stop) {
                BufferBank in, out;
                for (AutoBuffer& channel : in)
                    std::ranges::fill(std::span(channel.resize(64), 64), 0.5f);
                for (; !stop.stop_requested(); ++blocks) {
                    const HeapWatch heap;
                    model.Process({.channels = 2, .inputs = in.data(), .outputs = out.data()});
                    // Read right after Process, so that the checks below don't add to the count.
                    heapUses += heap.uses();
                    EXPECT_TRUE(allFinite(out[0].span()) && allFinite(out[1].span()));
                    std::this_thread::yield();
                }
            });
            const auto end = std::chrono::steady_clock::now() + length;
            while (std::chrono::steady_clock::now() < end || blocks < 100) edit();
        }
        testing::internal::GetCapturedStdout();
        return heapUses;
    }

    // The descriptors stand before the model and so are destroyed after it, as its effects point
    // to them.
    TestDescriptor<GainFx> gain{L"Gain"};
    TestDescriptor<CrossFx> cross{L"Cross"};
    TestDescriptor<PoisonFx> poison{L"Poison"};
    std::vector<IFxDescriptor*> kinds{&gain, &cross, &poison};
    SoundFlowModel model;

private:
    // A fixed seed repeats the draws from run to run; how they fall between the played blocks
    // still varies.
    std::mt19937 m_random{5};
    XmlDocument m_saved{"VoxariPreset"};
};

}  // namespace

TEST_F(LiveEditTest, playsOnWithoutTheHeap) { EXPECT_EQ(play(500ms), 0); }

TEST_F(LiveEditTest, playsOnWithEveryEffect) {
    // The effects of the model's own manager join the three test effects in kinds, so newFx draws
    // from both.
    for (auto& [name, category] : model.Manager().GetCategories()) {
        for (IFxDescriptor* one : category.GetDescriptors()) {
            // SoundTouch allocates at each change of pitch; the pedal's own test bounds that.
            if (one->GetId() != L"Whammy") kinds.push_back(one);
        }
    }
    EXPECT_EQ(play(1000ms), 0);
}
