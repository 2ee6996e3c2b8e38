// What holds for all delays and springs, and what sets each apart.

#include <algorithm>
#include <map>
#include <random>

#include "dsp/fft/RealFft.h"
#include "effects/registry.h"
#include "measure/tone.h"
#include "playing.h"
#include "support/sanitized.h"

namespace {

using namespace playing;
using EchoVoices = playing::Test;

// Taken from the registry, so a new delay that is offered takes part in these tests without being
// listed. Kinds are matched by how they begin, and harmonizers filed among the delays are left
// out.
std::vector<const char*> delayKeys() {
    std::vector<const char*> keys;
    for (const EffectEntry& entry : listEffects()) {
        if (entry.offered && std::string_view(entry.kind).starts_with("Delay,") &&
            !std::string_view(entry.key).ends_with("Harmonizer")) {
            keys.push_back(entry.key);
        }
    }
    return keys;
}
// The springs aren't picked out by kind but added by name, so a new one has to be written in here.
std::vector<const char*> delayAndSpringKeys() {
    std::vector<const char*> keys = delayKeys();
    keys.insert(keys.end(),
                {"OlvexDelay.ToneStage", "mastering.Reverb", "SpringReverb", "Ulvo2.DualSpring",
                 "VANTLE.63Spring", "Ulvo2.SpringReverbHD", "Ulvo2.63Spring"});
    return keys;
}

/// A steady tone at -12 dBFS through an effect, which swelled in.
class HeldTone {
public:
    // The first 1.1 seconds are played and their result thrown away: the tone swells in and the
    // first echoes arrive, none of which should count as a click later on.
    HeldTone(const char* key, const Values& values) : m_player(player(key, values)) {
        largestStep(1.1);
    }
    IFxCommon& fx() { return m_player.fx(); }

    /// The largest second difference of the samples in the time to come.
    float largestStep(double seconds) {
        Channels tone{std::vector<float>(framesIn(seconds))};
        for (float& sample : tone[0]) {
            // Half a cosine from 0 to 1 over 4000 frames, 91 ms. A tone that began at full level
            // would itself be the step that is looked for.
            const double swell = 0.5 - 0.5 * std::cos(M_PI * std::min(1.0, m_frame / 4000.0));
            // The frame count runs on from call to call, so the tone has no seam between them.
            sample = static_cast<float>(0.25 * swell *
                                        std::sin(2.0 * M_PI * 197.0 * m_frame++ / 44100.0));
        }
        float largest = 0.0f;
        const Channels out = m_player.play(tone, 64);
        for (std::size_t c = 0; c < out.size(); ++c) {
            // The last two samples of each channel are kept between calls. The first new sample
            // after a control is turned is therefore measured against the sound before it, which
            // is where a click would be. There is room for two channels.
            auto& [before, last] = m_last[c];
            for (const float sample : out[c]) {
                // What a straight line would have done is subtracted, so the tone itself hardly
                // counts: at 197 Hz and 0.25 it bends by about 0.0002, while a jump counts with
                // its full height.
                largest = std::max(largest, std::abs(sample - 2.0f * last + before));
                before = std::exchange(last, sample);
            }
        }
        return largest;
    }

private:
    FxPlayer m_player;
    double m_frame = 0.0;
    std::array<std::pair<float, float>, 2> m_last = {};
};

/// -50 dBFS, or a little more than the seams that a reverse delay has anyway.
float allowedStep(const char* key) {
    // 0.008 is about -42 dBFS. The dot is part of the match, so DelayReverse has to meet the
    // stricter limit.
    return std::string_view(key).ends_with(".ReverseDelay") ? 0.008f : 0.00316f;
}

TEST_F(EchoVoices, switchWithoutAClick) {
    if (kSanitized) GTEST_SKIP() << "too long; other tests run the same code";
    std::vector<const char*> keys = delayAndSpringKeys();
    // Reverbs and phasers with switches of their own are held to the same limit.
    keys.insert(keys.end(), {"FreeVerb", "Ulvo2.DigitalReverb", "Ulvo2.ReverbProRack",
                             "olvex.reverb", "Ulvo2.AmbientReverb", "Ulvo2.PhaserPro",
                             "OlvexMod1.Phaser", "Ulvo2.MoogMF103Phaser"});
    for (const char* key : keys) {
        // This one is never played; it only supplies the rows and their choices. The sound comes
        // from a new HeldTone for each control, so one switch doesn't affect the test of the next.
        const auto fx = createEffect(key);
        for (int i = 0; i < fx->getParameterCount(); ++i) {
            const ParamRow& row = fx->parameterRows()[i];
            if (row.control != Control::Switch && row.control != Control::List &&
                row.control != Control::SteppedKnob)
                continue;
            // Given time, a shimmer fills its tank with overtones that would count as steps.
            const bool shimmers = std::string_view(key) == "Ulvo2.AmbientReverb";
            HeldTone tone(key, shimmers ? Values{{i, 0.0f}} : Values());
            // From the last choice down to the first and then back to the initial one. With 0, 0.5
            // and 1 and an initial 0.5 the stops are 1, 0.5, 0, 0.5.
            std::vector<float> stops(row.choices().rbegin(), row.choices().rend());
            stops.push_back(row.initial);
            for (const float stop : stops) {
                tone.fx().setParameter(i, stop);
                EXPECT_LT(tone.largestStep(shimmers ? 0.3 : 0.9), allowedStep(key))
                    << key << ", " << row.label << " to " << stop;
            }
        }
    }
}

TEST_F(EchoVoices, takeANewTempoWithoutAClick) {
    if (kSanitized) GTEST_SKIP() << "too long; other tests run the same code";
    // Settings that make these delays count in notes. At their defaults the new tempo might not
    // reach their time at all, and the test would prove nothing; delays not listed are played as
    // they are.
    const std::map<std::string_view, Values> inNotes = {
        {"Ulvo2.Delay", {{4, 0}}},          {"DelayYsk", {{3, 1}}},
        {"VANTLE.DelayEchoTape", {{7, 0}}}, {"OlvexDelay.MultiHeadDelay", {{10, 0.001f}}},
        {"Ulvo2.EchorecDelay", {{16, 1}}},  {"DelayMultiHead", {{4, 0}}},
    };
    for (const char* key : delayKeys()) {
        HeldTone tone(key, inNotes.contains(key) ? inNotes.at(key) : Values());
        // The second change, from 97 to 151, shortens a time in notes to 0.64 of what it was, so
        // the head has to move the other way.
        for (const float bpm : {97.0f, 151.0f}) {
            tone.fx().setTempo(bpm);
            EXPECT_LT(tone.largestStep(1.3), allowedStep(key)) << key << " to " << bpm;
        }
    }
}

TEST_F(EchoVoices, loseTheirEchoesOnlyToAnotherTempo) {
    for (const char* key : {"Ulvo2.Delay", "Ulvo2.PingPongDelay", "Ulvo2.ReverseDelay",
                            "OlvexDelay.TapeDelay", "Ulvo2.EchorecDelay", "Ulvo2.PantherCubV2"}) {
        // A tenth of a second of guitar is still on its way through the line when the tempo is
        // told. After that only silence goes in, so what is heard is echoes.
        const auto echoesAfter = [&](float bpm) {
            FxPlayer fx = player(key);
            fx.play(twoGuitars(0.1), 64);
            fx.fx().setTempo(bpm);
            const auto heard = fx.play(click(1.0, 0.0f), 64)[0];
            // The first 50 ms are left out, time enough for the old echoes to be faded instead of
            // cut.
            return energy(std::span(heard).subspan(framesIn(0.05)));
        };
        // 120 stands for the tempo the effects already have: being told it again must leave the
        // echoes alone. 121 is a real change and must leave less than a hundred thousandth of
        // their energy, -50 dB.
        EXPECT_LT(echoesAfter(121.0f), 1e-5 * echoesAfter(120.0f)) << key;
    }
}

TEST_F(EchoVoices, theDrumTakesANewNoteValueAtOnce) {
    FxPlayer fx = player("Ulvo2.EchorecDelay", {{16, 1}, {18, 0.6f}, {9, 0}, {19, 0}});
    fx.play(click(0.3, 0.1f), 64);   // the line isn't silent
    fx.fx().setParameter(18, 0.4f);  // an eighth: 250 ms
    // 0.3 seconds in which the head must have arrived at its new place, before the click that
    // measures it.
    fx.play(click(0.3, 0.0f), 64);
    const auto heard = fx.play(click(0.6, 0.5f), 64)[0];
    // The search starts after 100 ms so that the dry click isn't taken for the echo. The echo may
    // be 5 ms off.
    const auto from = heard.begin() + framesIn(0.1);
    const auto peak = std::max_element(from, heard.end(),
                                       [](float a, float b) { return std::abs(a) < std::abs(b); });
    EXPECT_NEAR(static_cast<double>(peak - heard.begin()) / 44100.0, 0.25, 0.005);
}

TEST_F(EchoVoices, areSilentInSilence) {
    for (const char* key : delayAndSpringKeys()) {
        // Switched on without being played or settled first. The comparison with zero is exact, so
        // even the faintest hiss or a hum from a model would fail.
        FxPlayer fx(key);
        fx.fx().setEnabled(true);
        for (const auto& channel : fx.play(click(0.5, 0.0f), 64))
            EXPECT_EQ(energy(channel), 0.0) << key;
    }
}

TEST_F(EchoVoices, neitherPileUpDcNorGrow) {
    // Short times at full feedback, so that a few seconds are many passes.
    // clang-format off
    const std::pair<const char*, Values> cases[] = {
        {"OlvexDelay.StandardDelay",  {{0, 0.1f}, {5, 1}, {8, 1}, {9, 1}, {10, 1}, {11, 1}}},
        {"OlvexDelay.ReverseDelay",   {{0, 0}, {5, 1}, {8, 1}, {10, 1}, {11, 1}}},
        {"VANTLE.DelayEchoTape",      {{0, 1}, {11, 1}, {13, 0}}},
        {"OlvexDelay.MultiHeadDelay", {{0, 1}, {7, 0}, {8, 1}}},
        {"Ulvo2.DelayEchoTape",       {{0, 1}, {11, 1}, {13, 0}}},
        {"Ulvo2.EchorecDelay",        {{8, 1}, {9, 1}, {18, 0.02f}, {19, 0}, {20, 0.002f}}},
        {"Ulvo2.ReverseDelay",        {{1, 1}, {3, 0}}},
        {"Ulvo2.PantherCubV2",        {{2, 1}, {4, 1}}},  // from here on a clipper holds them
        {"Ulvo2.Echoplex",            {{0, 0}, {1, 1}, {4, 1}}},
        {"VintageDelay",              {{0, 0.1f}, {1, 1}}},
        {"DelayRe201",                {{1, 0}, {2, 1}}},
    };
    // clang-format on
    Channels driven = twoGuitars(3.0);
    // Twenty times the guitar through tanh, then halved, gives nearly square waves close to 0.5:
    // loud, and hard on loops with full feedback.
    for (auto& channel : driven)
        std::ranges::transform(channel, channel.begin(),
                               [](float x) { return 0.5f * std::tanh(20.0f * x); });
    bool isHeld = false;
    for (const auto& [key, values] : cases) {
        // Stays true once it has been set, so the order of the table matters: the cases from this
        // key on are judged as held by a clipper. A new case belongs before or after it
        // accordingly.
        isHeld |= std::string_view(key) == "Ulvo2.PantherCubV2";
        FxPlayer fx = player(key, values);
        fx.play(driven, 64);
        // Two seconds of silence after the guitar, and then two more. The first call has finished
        // before the second one starts, so the second result really is the later one.
        const auto soon = fx.play(click(2.0, 0.0f), 64)[0],
                   later = fx.play(click(2.0, 0.0f), 64)[0];
        EXPECT_LT(std::abs(std::accumulate(later.begin(), later.end(), 0.0)) / later.size(), 0.01)
            << key;
        // A loop without a clipper may not gain more than 1 % of energy from one stretch to the
        // next. One with a clipper may grow until it is held, so there only the level counts: a
        // mean square below 0.25, or 0.5 RMS.
        EXPECT_LT(energy(later), isHeld ? 0.25 * later.size() : 1.01 * energy(soon)) << key;
    }
}

/// On its way to a longer time, the head goes along with the tape for a moment.
TEST_F(EchoVoices, makeNoRumbleOfALongerTime) {
    FxPlayer endless =
        player("OlvexDelay.StandardDelay", {{0, 0.2f}, {3, 1}, {7, 1}, {11, 1}});  // Bass is up
    endless.play(twoGuitars(0.5), 64);
    // From a short time to a long one while the line is full and repeating. A head that moves as
    // fast as the tape reads the same spot over and over, and its value stands still in the output
    // as an offset.
    endless.fx().setParameter(0, 0.8f);
    const auto heard = endless.play(click(0.5, 0.0f), 64)[0];
    const std::size_t window = framesIn(0.05);
    // Windows of 50 ms, moved on by a quarter of their length, so that a brief offset can't hide
    // between two of them. In each the mean must stay below 0.01, which notes average out to and a
    // slow swing doesn't.
    for (std::size_t at = 0; at + window <= heard.size(); at += window / 4) {
        const auto part = std::span(heard).subspan(at, window);
        const double mean = std::accumulate(part.begin(), part.end(), 0.0) / window;
        EXPECT_LT(std::abs(mean), 0.01) << "from frame " << at;
    }
}

/// Cheap sound cards have an offset, and some players let their repeats run without end.
TEST_F(EchoVoices, keepAnOffsetSmallInEndlessRepeats) {
    constexpr float kOffset = 0.001f;
    // Twenty seconds of nothing but offset. In a loop of 50 ms that gives back everything, 0.001
    // added on each of 400 passes would reach 0.4.
    const Channels offset{std::vector<float>(framesIn(20.0), kOffset)};
    for (const char* key : delayKeys()) {
        FxPlayer fx = player(key);
        const auto rows = fx.fx().parameterRows();
        int repeating = 0;
        for (int i = 0; i < static_cast<int>(rows.size()); ++i) {
            const std::string_view label = rows[i].label;
            // Controls are found by their labels, as their indices differ from delay to delay.
            // Everything that repeats is turned fully up.
            const bool repeats = label == "Feedback" || label.starts_with("Repeat") ||
                                 label == "Sustain" || label == "Infinite";
            const bool isTime = label == "Time" || label == "Left" || label == "Right";
            if (repeats) fx.fx().setParameter(i, 1.0f);
            if (isTime) fx.fx().setParameter(i, 0.05f);  // many passes
            repeating += repeats;
        }
        // A delay whose feedback goes by some other label would be tested at its default and pass
        // without proof, so finding none counts as a failure.
        EXPECT_GT(repeating, 0) << key;
        // Settled once more, because the controls were turned after player() had handed the effect
        // over.
        fx.settle();
        const auto heard = fx.play(offset, 256)[0];
        const auto last = std::span(heard).last(framesIn(1.0));
        const double mean = std::accumulate(last.begin(), last.end(), 0.0) / last.size();
        // Over the last second the offset may have grown to 0.04, forty times what went in.
        EXPECT_LT(std::abs(mean), 40.0 * kOffset) << key;
    }
}

TEST_F(EchoVoices, singByThemselvesAtTheEndOfRepeats) {
    const auto heard = player("VintageDelay", {{0, 0.1f}, {1, 1}}).play(click(4.0, 0.1f), 64)[0];
    const auto last = std::span(heard).last(framesIn(0.5));
    // From a single click of 0.1, the last half second of four must still have a mean square above
    // 0.001, or 0.03 RMS. The same delay is in neitherPileUpDcNorGrow, so its singing is bounded
    // from above as well.
    EXPECT_GT(energy(last) / last.size(), 1e-3);
}

TEST_F(EchoVoices, repeatOnTheSample) {
    const auto heard =
        player("Ulvo2.Delay", {{0, 7.5f / 13.0f}, {3, 1.0f}, {4, 0.0f}}).play(click(1.6), 64)[0];
    // Fixed frames instead of a search for the peak: the three are 22050 frames apart, exactly
    // half a second, so the loop may not gain or lose a frame on any pass.
    for (const int frame : {22049, 44099, 66149}) EXPECT_GT(heard[frame], 0.2f) << frame;
}

TEST_F(EchoVoices, playEveryChunkBackwards) {
    // 200 knob positions, or 5 where the sanitizers make it slow.
    const int positions = kSanitized ? 5 : 200;
    std::minstd_rand random;
    // Long enough for the longest check, a time of 2 seconds, whose chunks of 44100 frames are
    // played four times: 4.0 seconds. The generator has its default seed, so the noise is the same
    // on each run.
    Channels noise{std::vector<float>(framesIn(4.1))};
    for (float& sample : noise[0]) sample = std::uniform_real_distribution(-0.3f, 0.3f)(random);
    FxPlayer fx = player("OlvexDelay.ReverseDelay", {{2, 0.0f}, {3, 1.0f}});
    fx.setChannels(1);
    const auto check = [&](float mode, float knob, double seconds) {
        fx.fx().setParameter(1, mode);
        fx.fx().setParameter(0, knob);
        // Reset after the controls are set, so the first chunk starts at frame 0 of the sound
        // played next.
        fx.fx().reset();
        // A chunk is half the time, rounded up to whole frames: 0.1 seconds are 4410 frames and
        // make chunks of 2205. The detour through float drops the tiny excess a double may have,
        // which ceil() would turn into another frame.
        const auto chunk =
            static_cast<std::size_t>(std::ceil(static_cast<float>(seconds * 44100.0) / 2.0));
        const auto heard = fx.play({{noise[0].begin(), noise[0].begin() + 4 * chunk}}, 64)[0];
        // Starts with the second chunk, since during the first there is nothing recorded yet to
        // play backwards.
        for (std::size_t start = chunk; start < 4 * chunk; start += chunk) {
            const auto played =
                std::span(heard).subspan(start + 132, chunk - 132);  // past the seam
            // The output n frames after the start of a chunk is the input n frames before it, so
            // the two frame numbers add up to twice the start. With a start of 2205, output frame
            // 2337 plays input frame 2073. Counting from rend() makes the iterator walk back in
            // time.
            const auto newest = noise[0].rend() - (start - 131);
            const std::vector<float> backwards(newest, newest + played.size());
            // The correlation divided by both levels, so only the shape counts and not how loud
            // the effect plays it.
            ASSERT_GT(dot(played, backwards) / std::sqrt(energy(played) * energy(backwards)), 0.99)
                << "mode " << mode << ", knob " << knob << ", frame " << start;
        }
    };
    for (int i = 0; i < positions; ++i) {
        // Evenly spread from 0 to 1 with both ends included; the time then runs from 0.1 to 1
        // second.
        const float knob = static_cast<float>(i) / static_cast<float>(positions - 1);
        check(0.0f, knob, 0.9 * knob + 0.1);
    }
    // Six note values from 62.5 ms to 2 seconds, each twice the one before. The knob steps by 0.16
    // from 0.1, which puts it inside each band, away from its edges.
    for (int band = 0; band < 6; ++band) check(0.001f, 0.16f * band + 0.1f, 0.0625 * (1 << band));
    // Five bands for dotted notes, from 93.75 ms, one and a half times 62.5, and five for
    // triplets, from 41.7 ms, two thirds of it.
    for (int band = 0; band < 5; ++band) {
        check(0.002f, 0.2f * band + 0.1f, 0.09375 * (1 << band));
        check(0.003f, 0.2f * band + 0.1f, (1 << band) / 24.0f);
    }
}

TEST_F(EchoVoices, swellBackwardsWithoutASeam) {
    // A click comes back once from each reader, under windows that add up to one.
    Channels in = click(0.8, 0.0f);
    in[0][0] = 1e-5f;
    // A positive click and, 10 frames later, a negative one. Played backwards, the negative one
    // comes first, so their order shows the direction.
    in[0][3000] = 1.0f;
    in[0][3010] = -1.0f;
    const auto heard = player("DelayReverse", {{0, 0.0f}, {1, 0.0f}, {2, 1.0f}}).play(in, 64)[0];
    EXPECT_EQ(heard[3000], 0.0f);
    double sum = 0.0;
    for (std::size_t i = 10; i < heard.size(); ++i) {
        // Only the positive click is picked up here; the negative one is then looked for 10 frames
        // earlier, where it must be equally high. Starting at 10 keeps that index within the
        // sound.
        if (heard[i] < 0.01f) continue;
        sum += heard[i];
        EXPECT_NEAR(heard[i - 10], -heard[i], 0.01f);
    }
    // What the two readers let through of the one click must add up to its full height, wherever
    // in their windows it fell.
    EXPECT_NEAR(sum, 1.0, 0.01);
    // About five times the 0.0002 that the held tone bends by itself, and stricter than
    // allowedStep(), since this delay is supposed to have no seams.
    EXPECT_LT(HeldTone("DelayReverse", {}).largestStep(1.0), 0.001f);
}

TEST_F(EchoVoices, placeTheirHeadsAndTaps) {
    struct Echo {
        double ms, left, right;  // the sums of its samples
    };
    struct Case {
        const char* key;
        Values values;
        std::vector<Echo> echoes;
    };
    // clang-format off
    const Case cases[] = {
        {"DelayMultiHead", {{0, 7.5f / 13.0f}, {4, 0}},
         {{250, 0.5, 0}, {375, 0, 0.5}, {500, 0.5, 0.5}, {625, 0, 0}, {750, 0.198, 0}}},
        {"OlvexDelay.CustomBeat", {}, {{1000, 1, 1}, {1500, 2, 0}, {1750, 0, 2}, {3000, 0.999, 0.999}, {4000, 0.393, 0.393}}},
        // Two even taps, the second gap eight times the first.
        {"Ulvo2.MegaTapDelay", {{0, 1}, {1, 0}, {2, 0}, {3, 1}, {4, 1}, {6, 0.5f}}, {{4000 / 9.0, 1, 0}, {4000, 0, 1}}},
    };
    // clang-format on
    for (const Case& c : cases) {
        const Channels heard = player(c.key, c.values).play(click(4.1), 64);
        for (const auto& [ms, left, right] : c.echoes) {
            // Nine samples, from three before the expected frame to five after it, are added up.
            // An echo that falls between two frames is spread over several of them, which lowers
            // its peak but not its sum.
            const auto sum = [&, at = framesIn(ms / 1000.0)](const std::vector<float>& side) {
                return std::accumulate(&side[at - 3], &side[at + 6], 0.0);
            };
            EXPECT_NEAR(sum(heard[0]), left, 0.002) << c.key << " at " << ms;
            EXPECT_NEAR(sum(heard[1]), right, 0.002) << c.key << " at " << ms;
        }
    }
    // The energy of 5 ms, from 2 ms before the given time. A window is used here because a tape
    // model smears its echoes, so their samples can't be expected at exact frames.
    const auto near = [](const std::vector<float>& side, double ms) {
        return energy(std::span(side).subspan(framesIn(0.001 * ms - 0.002), framesIn(0.005)));
    };
    const Channels spread = player("Ulvo2.DelayEchoTape", {{11, 0}}).play(click(0.5, 0.1f), 64);
    // The first head sounds on the left, the middle one equally on both sides and the last on the
    // right. 1e4 in energy is 40 dB.
    EXPECT_GT(near(spread[0], 150), 1e4 * near(spread[1], 150));
    EXPECT_NEAR(near(spread[0], 285.5) / near(spread[1], 285.5), 1.0, 0.01);
    EXPECT_GT(near(spread[1], 414), 1e4 * near(spread[0], 414));
    // Heads 2 and 3 at 200 and 300 ms: what the one plays, the other plays again.
    const auto tape = player("DelayRe201", {{1, 0.25f}, {6, 0}}).play(click(0.6, 0.1f), 64)[0];
    // 400 and 500 ms are the 200 ms head's sound played again by the two heads. At 100 ms, where
    // none of them is, there must be 30 dB less, and the added 1e-7 keeps complete silence
    // everywhere from passing.
    for (const double ms : {200, 300, 400, 500})
        EXPECT_GT(near(tape, ms), 1e3 * near(tape, 100) + 1e-7) << ms;
}

TEST_F(EchoVoices, colourTheirRepeatsEachInItsOwnWay) {
    struct Unit {
        const char* key;
        int time;
        Values values;
    };
    // Those with one head; the others differ in when and where they sound.
    const Unit units[] = {
        {"DelayMono", 0, {}},
        {"DelayEchoFilt", 0, {}},
        {"VintageDelay", 0, {}},
        {"Ulvo2.DelayDM3", 0, {{3, 1}}},
        {"VANTLE.Echoplex", 0, {}},
        {"Ulvo2.Echoplex", 0, {}},
        {"Ulvo2.Delay", 0, {}},
        {"DelayYsk", 0, {}},
        {"Ulvo2.MemoryMan", 5, {}},
        {"VANTLE.DelayDM3", 0, {{3, 1}}},
        {"OlvexDelay.StandardDelay", 0, {}},
        {"OlvexDelay.TapeDelay", 0, {}},
        {"Ulvo2.PantherCubV2", 2, {}},
        {"Ulvo2.EchorecDelay", 18, {}},
    };
    // The first six units must differ from each one after them in the list. The eight others are
    // compared with those six but not with one another, so the order of the table matters.
    constexpr std::size_t kOwn = 6;
    constexpr int kLog2Size = 13;
    std::vector<std::vector<double>> spectra;
    for (const auto& [key, time, values] : units) {
        FxPlayer fx = player(key, values);
        // Turns the time knob and reads the milliseconds back from the text; stod() stops at the
        // unit behind the number. The knob stays where the last call put it.
        const auto msAt = [&, time = time](float knob) {
            fx.fx().setParameter(time, knob);
            return std::stod(fx.fx().getParameterText(time));
        };
        float best = 0.0f;
        // Tries the whole range in steps of 0.002, because the curve from knob to time differs
        // from unit to unit.
        for (float knob = 0.0f; knob <= 1.0f; knob += 0.002f) {
            if (std::abs(msAt(knob) - 250.0) < std::abs(msAt(best) - 250.0)) best = knob;
        }
        // More than a check: it is also the last call of msAt() before the sound is played, and so
        // it sets the knob to the best position found.
        ASSERT_NEAR(msAt(best), 250.0, 5.0) << key;
        const auto heard = fx.play(click(1.0, 0.1f), 64)[0];
        // With 250 ms the third echo comes at 750 ms, and the window from 720 to about 906 ms
        // holds it alone. It has been through the loop several times, which makes the unit's
        // colour plainer than in the first echo.
        std::vector<double> bins(&heard[framesIn(0.72)], &heard[framesIn(0.72) + (1 << kLog2Size)]);
        RealFft::transform(*FftWorkPool::get(kLog2Size), 1, bins.data());
        std::vector<double>& thirds = spectra.emplace_back();
        // 21 bands of a third of an octave, from 71 Hz up.
        for (double hz = 71.0; hz < 8000.0; hz *= std::cbrt(2.0)) {
            const auto bin = [&](double at) {
                // The doubled index keeps to the start of a bin's pair of values, so a band begins
                // and ends with whole bins: 71 Hz is bin 13, at element 26.
                return bins.begin() + 2 * std::lround(at * bins.size() / 44100.0);
            };
            thirds.push_back(
                powerDb(std::inner_product(bin(hz), bin(hz * std::cbrt(2.0)), bin(hz), 0.0)));
        }
        const double mean = std::accumulate(thirds.begin(), thirds.end(), 0.0) / thirds.size();
        for (double& db : thirds) db -= mean;  // the level and the feedback don't count
    }
    for (std::size_t a = 0; a < kOwn; ++a) {
        for (std::size_t b = a + 1; b < spectra.size(); ++b) {
            double sum = 0.0;
            for (std::size_t i = 0; i < spectra[a].size(); ++i)
                sum += std::pow(spectra[a][i] - spectra[b][i], 2);
            // The root of the mean square over the bands: two units must be more than 2 dB apart
            // in colour.
            EXPECT_GT(std::sqrt(sum / spectra[a].size()), 2.0)
                << units[a].key << " and " << units[b].key;
        }
    }
}

TEST_F(EchoVoices, soundFromAPresetAsTheyDidBefore) {
    struct Case {
        const char* key;
        Values turns;
    };
    // The turns are made in the order listed, and some of them move an effect into or out of a
    // link between its sides. The preset has only the resulting values and sets them from index 0
    // up, so a state that depends on the order of turning would be lost and heard.
    for (const auto& [key, turns] : {
             Case{"Ulvo2.EchorecDelay", {{1, 0.1f}, {2, 0.9f}, {5, 0.9f}, {13, 1}, {16, 1}}},
             Case{"Ulvo2.EchorecDelay", {{14, 1}, {3, 1}, {5, 0.9f}}},  // out of the link
             Case{"Ulvo2.EchorecDelay", {{12, 1}, {3, 0}, {11, 1}}},    // into it
             Case{"Ulvo2.ReverbProRack", {{4, 1}, {0, 0.75f}}},
         }) {
        SCOPED_TRACE(testing::Message() << key << testing::PrintToString(turns));
        FxPlayer turned = player(key, turns);
        Values preset;
        for (int i = 0; i < turned.fx().getParameterCount(); ++i)
            preset.emplace_back(i, turned.fx().getParameter(i));
        FxPlayer loaded = player(key, preset);
        // Only the loaded one goes through this, so working everything out anew from the stored
        // values must not change the sound either.
        loaded.fx().applySampleRate();
        // Both start from the same cleared state; leftovers of the differing ways they were set up
        // would otherwise count as a difference.
        for (FxPlayer* fx : {&turned, &loaded}) fx->fx().reset();
        const Channels before = turned.play(twoGuitars(1.2), 64);
        const Channels after = loaded.play(twoGuitars(1.2), 64);
        for (const std::size_t side : {0, 1}) {
            const double apart = energyApart(before[side], after[side]);
            // The energy of the difference against that of the sound, side by side: less than one
            // part in a hundred million.
            EXPECT_LT(powerDb(apart / energy(before[side])), -80.0) << "side " << side;
        }
    }
}

TEST_F(EchoVoices, tellTheirValues) {
    struct Case {
        const char* key;
        Values values;
        int index;
        const wchar_t* text;
    };
    // clang-format off
    const Case cases[] = {
        {"Ulvo2.ReverseDelay",        {},                            3,  L"640ms"},
        {"Ulvo2.TimeModeler",         {{0, 0.3f}, {33, 2}},          0,  L"2 3.2/16"},
        {"Ulvo2.TimeModeler",         {{0, 0.3f}, {32, 0.001f}, {33, 1}}, 0, L"2 1.2/6"},
        {"Ulvo2.TimeModeler",         {{33, 1}, {32, 0.002f}},       4,  L"1000 ms"},
        {"Ulvo2.TimeModeler",         {},                            2,  L"31 L"},
        {"Ulvo2.PantherCubV2",        {{2, 1}, {3, 1}},              2,  L"90ms"},
        {"Ulvo2.PantherCubV2",        {{3, 0.3f}, {6, 1}},           2,  L"375ms"},
        {"VANTLE.DelayEchoTape",      {},                            3,  L"Mode: 7"},
        {"VANTLE.DelayEchoTape",      {},                            10, L"414"},
        {"VANTLE.DelayEchoTape",      {{7, 0}, {13, 0}},             10, L"1/8"},
        {"VANTLE.DelayEchoTape",      {{7, 0}, {13, 1}},             9,  L"1/2"},
        {"VANTLE.DelayEchoTape",      {{1, 0.48f}},                  1,  L"2L"},
        {"OlvexDelay.MultiHeadDelay", {{7, 0.6f}, {10, 0.001f}},     3,  L"1/2"},
        {"OlvexDelay.MultiHeadDelay", {{10, 0.003f}},                10, L"ON"},
        {"OlvexDelay.MultiHeadDelay", {},                            0,  L"+0.00dB"},
        {"Ulvo2.EchorecDelay",        {},                            18, L"300 ms"},
        {"Ulvo2.EchorecDelay",        {{17, 0}, {15, 0.001f}},       18, L"1/4d"},
        {"Ulvo2.EchorecDelay",        {{20, 0}},                     9,  L"0.0 (LINK)"},
        {"Ulvo2.EchorecDelay",        {{6, 0}},                      2,  L"L 0.0 R -10.0"},
        {"Ulvo2.EchorecDelay",        {{13, 1}},                     14, L"RIGHT (LINK OFF)"},
        {"Ulvo2.EchorecDelay",        {{14, 0}},                     14, L"LEFT (LINK OFF)"},
        {"Ulvo2.EchorecDelay",        {{13, 1}, {13, 0}},            14, L"LINK ON"},
        {"Ulvo2.EchorecDelay",        {{12, 0}, {13, 1}, {14, 0}},   14, L"RIGHT (LINK OFF)"},
        {"Ulvo2.EchorecDelay",        {{21, 0.009f}},                21, L"1 - 3 4"},
        {"Ulvo2.DualSpring",          {{3, 0.7f}},                   3,  L"3"},
        {"Ulvo2.SpringReverbHD",      {{0, 0.25f}},                  0,  L"Dry 75%  Wet 25%"},
        {"mastering.Reverb",          {},                            2,  L"-0.1dB"},
    };
    // clang-format on
    for (const Case& c : cases) {
        const auto fx = createEffect(c.key);
        // Several texts are times or note values, so the tempo is fixed before the values go in.
        fx->setTempo(120.0f);
        // The order counts: control 13 turned on and off again ends as "LINK ON", while turning it
        // on and then 14 to 0 leaves "RIGHT (LINK OFF)".
        for (const auto& [index, value] : c.values) fx->setParameter(index, value);
        EXPECT_EQ(fx->getParameterText(c.index), c.text) << c.key;
    }
}

TEST_F(EchoVoices, listTheGridThatTheirTapsCountIn) {
    constexpr int kSteps = 33;
    const auto fx = createEffect("Ulvo2.TimeModeler");
    // The value the effect starts with isn't one of the three regular grids, 0, 1 and 2. The panel
    // lists it as a fourth stop for as long as it is set, and getParameterRange() leaves it out.
    const float stored = fx->getParameter(kSteps);
    EXPECT_EQ(fx->getParameterText(0), L"2 0.0/1");
    EXPECT_EQ(fx->panelStops(kSteps), (std::vector<float>{0, 1, 2, stored}));
    EXPECT_EQ(fx->panelText(kSteps, stored), L"Beats");
    EXPECT_EQ(fx->getParameterRange(kSteps).values, (std::vector<float>{0, 1, 2}));
    fx->setParameter(kSteps, 2);
    // Once a regular grid is chosen, the extra stop has gone and can't be picked again from the
    // panel.
    EXPECT_EQ(fx->panelStops(kSteps), (std::vector<float>{0, 1, 2}));
}

TEST_F(EchoVoices, meterWhatTheyHear) {
    struct Case {
        const char* key;
        Values values;
        int dataId;
        // Each meter has its own scale. Half of full scale is 0.5 on a linear one, -6.02 in dB,
        // and -12.04 where the reading is a quarter.
        float reading;  // of a sine at half of full scale
    };
    const Case cases[] = {
        {"VANTLE.DelayEchoTape", {{0, 0.6f}}, 0, -3.02f},
        {"Ulvo2.EchorecDelay", {{11, 0}}, 0, 0.5f},
        {"Ulvo2.SpringReverbHD", {{0, 0}}, 0, -6.02f},
        {"Ulvo2.ReverbProRack", {{14, 0}}, 0, -6.02f},
        {"mastering.Reverb", {}, 12, -12.04f},
    };
    for (const Case& c : cases) {
        FxPlayer fx = player(c.key, c.values);
        fx.play({sineTone(440.0f, 1.0f, 44100.0f)}, 64);
        float reading = 0.0f;
        // An id that these effects don't serve must be refused. It is asked before the real one,
        // so the reading checked below comes from the second call.
        EXPECT_FALSE(fx.fx().getRealtimeData(5, &reading, sizeof reading));
        ASSERT_TRUE(fx.fx().getRealtimeData(c.dataId, &reading, sizeof reading));
        EXPECT_NEAR(reading, c.reading, 0.02f) << c.key;
        const auto shown = fx.fx().meterRows();
        // The id must also be listed among the meters to be shown, and just once.
        EXPECT_EQ(std::ranges::count(shown, c.dataId, &MeterRow::dataId), 1) << c.key;
    }
}

}  // namespace
