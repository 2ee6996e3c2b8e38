// What holds for all effects, tested over the whole registry.

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>
#include <random>
#include <set>
#include <sstream>

#include "EffectTest.h"
#include "dsp/math/peakOf.h"
#include "effects/registry.h"
#include "measure/HeapWatch.h"
#include "measure/crackle.h"
#include "measure/guitar.h"

namespace {

using Channels = FxPlayer::Channels;

// staysWithinBounds runs six rounds over these five rates and so plays 44100 twice;
// standsWhateverItIsTold takes one living effect through them in this order.
constexpr float kRates[] = {44100.0f, 32000.0f, 48000.0f, 96000.0f, 22050.0f};

/// Palm mutes and power chords, then a long one. The right channel is another guitar.
const Channels& guitar(float rate) {
    // Rendered once for each rate and kept for the whole run. References into a std::map survive
    // later insertions, so callers may hold theirs while another rate is added.
    static std::map<float, Channels> known;
    Channels& sound = known[rate];
    if (sound.empty()) {
        const std::vector<float> whole = testGuitar(rate);
        const auto second = [&](float at) { return whole.begin() + static_cast<int>(at * rate); };
        // Both excerpts last 3 s, so the channels are equally long: 132300 samples at 44.1 kHz.
        sound = {{second(14.5f), second(17.5f)}, {second(8.5f), second(11.5f)}};
    }
    return sound;
}

// Sums in double, so that small squares aren't lost in a long sound. The span must not be empty,
// or 0 / 0 gives NaN.
float rms(std::span<const float> sound) {
    double sum = 0.0;
    for (const double sample : sound) sum += sample * sample;
    return static_cast<float>(std::sqrt(sum / static_cast<double>(sound.size())));
}

/// How far two sounds are apart, from `start` on, in dB of the first one.
float differenceDb(const Channels& one, const Channels& other, std::size_t start) {
    float worst = -200.0f;
    for (std::size_t c = 0; c < one.size(); ++c) {
        std::vector<float> apart(one[c].begin() + start, one[c].end());
        // The level is taken before the loop turns the copy into the difference. Its floor of 1e-4
        // keeps a silent first sound from dividing by zero.
        const float level = std::max(rms(apart), 1e-4f);
        for (std::size_t i = 0; i < apart.size(); ++i) apart[i] -= other[c][start + i];
        // A difference of a hundredth of the level gives -40 dB. For equal sounds the 1e-10 stands
        // in for zero and gives -200 dB instead of minus infinity.
        const float db = 20.0f * std::log10(rms(apart) / level + 1e-10f);
        // std::max(worst, NaN) would return worst and hide a broken sound. Counting it as +200 dB
        // breaks every limit used here, and a later channel can't bring it down again.
        worst = std::isfinite(db) ? std::max(worst, db) : 200.0f;
    }
    return worst;
}

// The leading :: below reaches the function for a single channel; without it this one would hide
// the other. A sound without channels gives 0.
float peakOf(const Channels& sound) {
    float highest = 0.0f;
    for (const auto& channel : sound) highest = std::max(highest, ::peakOf(channel));
    return highest;
}

// Runs each test once for each key of the registry. Every test gets a new fixture, so m_random
// starts from the same seed and a failure comes back on the next run, whichever other tests are
// chosen.
class EveryEffect : public EffectTest, public testing::WithParamInterface<std::string> {
protected:
    const std::string& key() const { return GetParam(); }
    // The values must not be empty, since the index is taken modulo their count.
    float anyOf(std::span<const float> values) { return values[m_random() % values.size()]; }
    // Both ends are included, and low must not exceed high.
    int from(int low, int high) { return std::uniform_int_distribution(low, high)(m_random); }

    /// A value that the panel offers: a stop, one of the ends, or something between.
    float offered(IFxCommon& fx, int index) {
        // Asked anew on each call, because rows can change with the values of other parameters. An
        // effect may have none; then its range decides.
        const auto rows = fx.parameterRows();
        if (!rows.empty() && !rows[index].stops.empty()) return anyOf(rows[index].stops);
        if (!rows.empty() && rows[index].control == Control::Switch) {
            return anyOf(rows[index].choices());
        }
        const ParameterRange range = fx.getParameterRange(index);
        // With a type other than 0 the values are a list to choose from. With type 0 the first two
        // are the ends of a continuous range.
        if (range.type != 0) return anyOf(range.values);
        // Each end is drawn at least one time in three, since faults gather there. The third entry
        // is a whole percentage: 37 lands at 0.37 of the way.
        const float ends[] = {0.0f, 1.0f, 0.01f * static_cast<float>(from(0, 100))};
        return std::lerp(range.values[0], range.values[1], anyOf(ends));
    }

    /// Other ones by hand: --gtest_random_seed=2.
    std::minstd_rand m_random{7u + static_cast<unsigned>(GTEST_FLAG_GET(random_seed))};
};

TEST_P(EveryEffect, describesItself) {
    const auto fx = createEffect(key());
    const auto rows = fx->parameterRows();
    EXPECT_TRUE(rows.empty() || std::ssize(rows) == fx->getParameterCount());
    for (int i = 0; i < static_cast<int>(rows.size()); ++i) {
        SCOPED_TRACE(i);
        EXPECT_TRUE(*rows[i].label || rows[i].control == Control::Hidden);
        EXPECT_FALSE(rows[i].choices().empty());
        // A new effect must already hold what its row promises, without anybody setting it.
        EXPECT_FLOAT_EQ(fx->getParameter(i), rows[i].initial);
        EXPECT_FALSE(fx->getParameterRange(i).values.empty());
    }
}

TEST_P(EveryEffect, isTheIdentityWhenSwitchedOff) {
    // A new effect is off and must pass the sound on from its first block. One that was on has a
    // fade to finish first.
    for (const bool wasOn : {false, true}) {
        SCOPED_TRACE(wasOn ? "after it was on" : "new");
        FxPlayer player(key());
        if (wasOn) {
            player.settle();
            player.fx().setEnabled(false);
            // 2048 samples, about 46 ms, in which the fade to the dry sound must end.
            for (int i = 0; i < 32; ++i) {
                player.load(guitar(44100.0f), static_cast<std::size_t>(i) * 64, 64);
                player.process();
            }
        }
        player.load(guitar(44100.0f), 20000, 256);
        player.process();
        for (int c = 0; c < player.channels(); ++c) {
            // Equal bit by bit: even a multiplication that rounds would fail.
            EXPECT_TRUE(std::ranges::equal(player.input(c), player.output(c)));
        }
    }
}

TEST_P(EveryEffect, leavesTheInputAloneAndNeedsNoMemoryOfItsOwn) {
    // Two copies of one effect hear the same sound. The first writes to buffers of its own, the
    // second over its input.
    FxPlayer apart(key()), inPlace(key());
    inPlace.setInPlace(true);
    for (FxPlayer* player : {&apart, &inPlace}) player->settle();
    const Channels& in = guitar(44100.0f);
    for (std::size_t at = 0; at + 64 < in[0].size(); at += 64) {
        for (FxPlayer* player : {&apart, &inPlace}) {
            player->load(in, at, 64);
            player->process();
        }
        for (int c = 0; c < apart.channels(); ++c) {
            // Asked of the first player alone, since in place the input is overwritten by design.
            ASSERT_TRUE(std::equal(apart.input(c).begin(), apart.input(c).end(),
                                   in[static_cast<std::size_t>(c)].begin() + at))
                << "input damaged at frame " << at;
            ASSERT_TRUE(std::ranges::equal(apart.output(c), inPlace.output(c)))
                << "other sound in place, at frame " << at;
        }
    }
}

TEST_P(EveryEffect, soundsTheSameInAnyBlocks) {
    const Channels& in = guitar(44100.0f);
    for (const bool initial : {true, false}) {
        SCOPED_TRACE(initial ? "initial values" : "other values");
        FxPlayer even(key()), uneven(key());
        for (int i = 0; i < even.fx().getParameterCount() && !initial; ++i) {
            // Drawn once and given to both. A draw for each player would set them to different
            // values.
            const float value = offered(even.fx(), i);
            for (FxPlayer* player : {&even, &uneven}) player->fx().setParameter(i, value);
        }
        for (FxPlayer* player : {&even, &uneven}) player->settle();
        const Channels expected = even.play(in, 64);

        // Copied for its shape. The loop below overwrites it on every channel up to the last
        // frame.
        Channels heard = expected;
        // 88256 frames: the first multiple of 64 beyond two seconds, so the blocks of 64 end
        // exactly where the uneven ones begin.
        constexpr std::size_t kTwoSeconds = 64 * 1379;
        for (std::size_t at = 0; at < in[0].size();) {
            // Equal blocks first bring both players to the same state. After that the second gets
            // random lengths, and what differs comes from the lengths.
            const int wanted = at < kTwoSeconds ? 64 : from(1, 256);
            // The last block shrinks to what is left, so the loop ends exactly at the end of the
            // sound.
            const auto frames = std::min<std::size_t>(wanted, in[0].size() - at);
            uneven.load(in, at, static_cast<int>(frames));
            uneven.process();
            for (int c = 0; c < uneven.channels(); ++c) {
                std::ranges::copy(uneven.output(c), heard[c].begin() + at);
            }
            at += frames;
        }
        // Compares the last 44044 frames, about a second, where the blocks differed.
        EXPECT_LT(differenceDb(expected, heard, kTwoSeconds), -80.0f);
    }
}

/// Turned at once from one value to another.
TEST_P(EveryEffect, aKnobsWayTakesTheSameTimeInAnyBlocks) {
    const std::vector<float>& whole = guitar(44100.0f)[0];
    // 4096 samples here and 8192 after them divide evenly by all four block lengths, so no run has
    // a shorter last block and the knob turns at the same sample in each.
    const Channels before{{whole.begin(), whole.begin() + 4096}};
    const Channels after{{whole.begin() + 4096, whole.begin() + 12288}};
    const auto rows = createEffect(key())->parameterRows();
    for (int i = 0; i < std::ssize(rows); ++i) {
        if (!isContinuous(rows[i])) continue;
        std::vector<Channels> heard;
        for (const int frames : {32, 64, 128, 256}) {
            FxPlayer player(key());
            const std::vector<float> range = player.fx().getParameterRange(i).values;
            player.fx().setParameter(i, std::lerp(range[0], range[1], 0.9f));
            player.settle();
            player.play(before, frames);
            player.fx().setParameter(i, std::lerp(range[0], range[1], 0.1f));
            heard.push_back(player.play(after, frames));
            // Blocks of 32 are the measure for the others. The first pass compares them with
            // themselves, which fails just if the sound isn't finite.
            EXPECT_LT(differenceDb(heard[0], heard.back(), 0), -50.0f)
                << rows[i].label << " in blocks of " << frames;
        }
    }
}

/// A preset sets all values in their order, however the player came to them.
TEST_P(EveryEffect, soundsTheSameWhateverWasTurnedLast) {
    const std::vector<float>& whole = guitar(44100.0f)[0];
    const Channels chord{{whole.begin(), whole.begin() + 11025}};
    for (int trial = 0; trial < 8; ++trial) {
        FxPlayer turned(key()), loaded(key());
        std::ostringstream turns;
        // Three turns for each parameter on average, in random order. Some are turned again after
        // others that may depend on them, and that is where forgotten updates show.
        for (int left = 3 * turned.fx().getParameterCount(); left > 0; --left) {
            const auto rows = turned.fx().parameterRows();  // some depend on a parameter
            const int i = from(0, turned.fx().getParameterCount() - 1);
            if (!rows.empty() && rows[i].control == Control::Hidden) continue;
            const float value = offered(turned.fx(), i);
            turned.fx().setParameter(i, value);
            turns << ' ' << i << '=' << value;
        }
        for (int i = 0; i < loaded.fx().getParameterCount(); ++i) {
            // Read back from the effect instead of repeated from the turns, so both hold the same
            // values even where the effect altered what it was told.
            loaded.fx().setParameter(i, turned.fx().getParameter(i));
        }
        // Ends the glides on both sides, so that what still differs comes from the order of the
        // turns.
        for (FxPlayer* player : {&turned, &loaded}) player->settle();
        ASSERT_LT(differenceDb(turned.play(chord, 64), loaded.play(chord, 64), 0), -60.0f)
            << "turned" << turns.str();
    }
}

TEST_P(EveryEffect, leavesTheHeapAlone) {
    FxPlayer player(key());
    player.settle();  // in blocks of 32: those of the sound card can be longer
    const Channels& in = guitar(44100.0f);
    int uses = 0;
    // Half the sound, with room for the longest block, so load() isn't asked to read beyond the
    // end.
    for (std::size_t at = 0; at + 256 < in[0].size() / 2;) {
        const int frames = from(1, 256);
        // In the middle of its fade a switched effect starts anew.
        if (at % 7 == 0) player.fx().setEnabled(at % 2 == 0);
        player.load(in, at, frames);
        // Begins after load(), so that what the player itself allocates isn't counted against the
        // effect.
        const HeapWatch watch;
        player.process();
        uses += watch.uses();
        at += static_cast<std::size_t>(frames);
    }
    EXPECT_EQ(uses, 0);
}

TEST_P(EveryEffect, adoptsAnotherRate) {
    for (const float rate : {32000.0f, 96000.0f}) {
        // Once with the initial values, then three times with random ones.
        for (const bool isTurned : {false, true, true, true}) {
            // Back on every round: setSampleRate() below also changes the global rate, and this
            // effect has to start life at the old one.
            g_sampleRate = 44100.0f;
            FxPlayer moved(key());
            std::ostringstream values;
            for (int i = 0; i < moved.fx().getParameterCount() && isTurned; ++i) {
                moved.fx().setParameter(i, offered(moved.fx(), i));
                values << ' ' << moved.fx().getParameter(i);
            }
            // Two steps: the first sets the global rate, the second makes the effect recompute
            // what depends on it. The next player is built afterwards and so knows just the new
            // rate.
            moved.fx().setSampleRate(rate);
            moved.fx().applySampleRate();
            FxPlayer born(key());
            for (int i = 0; i < moved.fx().getParameterCount(); ++i) {
                born.fx().setParameter(i, moved.fx().getParameter(i));
            }
            for (FxPlayer* player : {&moved, &born}) player->settle();
            const Channels expected = born.play(guitar(rate), 64);
            // The moved effect must sound like one born at this rate. A filter or line still set
            // for 44.1 kHz would show up here.
            EXPECT_LT(differenceDb(expected, moved.play(guitar(rate), 64), 0), -80.0f)
                << rate << " Hz, values" << values.str();
        }
    }
}

TEST_P(EveryEffect, standsWhateverItIsTold) {
    constexpr float kNan = std::numeric_limits<float>::quiet_NaN();
    constexpr float kInfinity = std::numeric_limits<float>::infinity();
    // Values just outside 0 to 1, far outside, and not numbers at all. NaN fails every comparison
    // and so slips through a plain clamp.
    const float hostile[] = {-1000.0f, -1.0f, -0.01f, 1.01f, 2.0f, 7.0f, 1000.0f, kNan, kInfinity};
    // A beat lasts 60 / tempo seconds: zero makes it infinite, a negative tempo negative, and
    // 0.001 more than 16 hours.
    const float tempi[] = {kNan, -60.0f, 0.0f, 0.001f, 30.0f, 120.0f, 300.0f, 1e6f};

    // Makes room for blocks of up to 1024 frames, the longest drawn below. One effect lives
    // through all rates and steps, so damage from one step is still there in the next.
    FxPlayer player(key(), 1024);
    IFxCommon& fx = player.fx();
    // Read before setChannels() lowers it, to keep the full count as the upper limit of the draw.
    const int mostChannels = player.channels();
    for (const float rate : kRates) {
        fx.setSampleRate(rate);
        fx.applySampleRate();
        player.settle();
        // A copy, because the guitar that is kept for all tests must not become louder.
        Channels hot = guitar(rate);
        for (auto& channel : hot) {
            for (float& sample : channel) sample *= 3.0f;
        }
        const int count = fx.getParameterCount();
        for (int step = 0; step < 40; ++step) {
            // An effect without parameters must not reach from(0, -1), which
            // std::uniform_int_distribution doesn't allow.
            const int index = count ? from(0, count - 1) : 0;
            const float value = anyOf(hostile);
            const float tempo = anyOf(tempi);
            if (count) fx.setParameter(index, value);
            fx.setTempo(tempo);
            player.setChannels(from(1, mostChannels));
            for (int block = 0; block < 6; ++block) {
                const int frames = from(1, 1024);
                // Starts within the first of the three seconds, so even the longest block stays
                // inside the sound.
                player.load(hot, static_cast<std::size_t>(from(0, static_cast<int>(rate))), frames);
                player.process();
                for (int c = 0; c < player.channels(); ++c) {
                    // NaN fails this comparison, too, so it is caught along with infinity and
                    // runaway levels.
                    ASSERT_TRUE(std::ranges::all_of(player.output(c),
                                                    [](float x) { return std::abs(x) < 1e4f; }))
                        << "parameter " << index << " at " << value << ", tempo " << tempo
                        << ", rate " << rate << ", step " << step;
                }
            }
            // Back to a value from the panel, so that the next step meets a working effect and not
            // the remains of this one.
            if (count) fx.setParameter(index, offered(fx, index));
        }
    }
}

TEST_P(EveryEffect, staysWithinBounds) {
    for (int round = 0; round < 6; ++round) {
        // Set before the player is built, so the effect is born at this rate.
        g_sampleRate = kRates[round % std::size(kRates)];
        const Channels& in = guitar(g_sampleRate);
        FxPlayer player(key());
        std::ostringstream values;
        for (int i = 0; i < player.fx().getParameterCount(); ++i) {
            const float value = offered(player.fx(), i);
            player.fx().setParameter(i, value);
            values << ' ' << value;
        }
        player.settle();
        const Channels out = player.play(in, 64);
        for (const auto& channel : out) {
            const auto [low, high] = std::ranges::minmax(channel);
            // Far above any useful level: this finds feedback that runs away, not a setting that
            // is merely loud.
            EXPECT_TRUE(low > -1000.0f && high < 1000.0f) << "values" << values.str();
        }
    }
}

/// Turned at once while a chord rings, no control makes the sound more than 6 dB louder than it is
/// with the control at rest, anywhere on its way.
TEST_P(EveryEffect, neverPopsWhileItIsTurned) {
    const std::vector<float>& whole = guitar(44100.0f)[0];
    // Two adjoining stretches of 22016 samples, half a second each, so the chord rings on through
    // the turn.
    const Channels before{{whole.begin() + 4096, whole.begin() + 26112}};
    const Channels after{{whole.begin() + 26112, whole.begin() + 48128}};
    const auto rows = createEffect(key())->parameterRows();
    // Without rows there is nothing to turn, and from(0, -1) would be invalid.
    for (int trial = 0; trial < 4 && !rows.empty(); ++trial) {
        const int index = from(0, static_cast<int>(rows.size()) - 1);
        if (rows[index].control == Control::Hidden) continue;
        if (key() == "Ulvo2.SpringReverbHD" && index == 2) continue;  // it kicks the tank

        // Holds the values of this trial and is not played. Even trials keep the initial ones, odd
        // ones draw others.
        const auto fx = createEffect(key());
        std::ostringstream values;
        for (int i = 0; i < fx->getParameterCount() && trial % 2 == 1; ++i) {
            fx->setParameter(i, offered(*fx, i));
            values << ' ' << fx->getParameter(i);
        }
        // Plays on a new effect each time, so no tail from an earlier run adds to the peak. The
        // chosen parameter begins at start and jumps to end between the two stretches; the others
        // stay as in fx.
        const auto peak = [&](float start, float end) {
            FxPlayer player(key());
            for (int i = 0; i < fx->getParameterCount(); ++i) {
                player.fx().setParameter(i, i == index ? start : fx->getParameter(i));
            }
            player.settle();
            const float first = peakOf(player.play(before, 64));
            player.fx().setParameter(index, end);
            return std::max(first, peakOf(player.play(after, 64)));
        };
        const float start = offered(*fx, index), end = offered(*fx, index);
        const float turned = peak(start, end);
        // The louder of the two resting positions is the measure. Its floor of 0.1 means that
        // peaks below 0.2 pass, so a nearly silent setting doesn't fail over a trifle.
        float resting = std::max({peak(start, start), peak(end, end), 0.1f});
        // Between the two, a resonant filter can stand on a note.
        for (int i = 1; i < 40 && turned >= 2.0f * resting && isContinuous(rows[index]); ++i) {
            const float between = std::lerp(start, end, static_cast<float>(i) / 40.0f);
            resting = std::max(resting, peak(between, between));
        }
        EXPECT_LT(turned, 2.0f * resting) << rows[index].label << " from " << start << " to " << end
                                          << ", values" << values.str();
    }
}

// A new entry in the registry is tested without a change here. Keys that differ just in
// punctuation would get the same label, and labels must be unique.
INSTANTIATE_TEST_SUITE_P(Registry, EveryEffect, testing::ValuesIn(listEffectKeys()), effectLabel);

TEST(Registry, listsNoKeyTwice) {
    std::set<std::string_view> keys;
    for (const EffectEntry& entry : listEffects()) {
        EXPECT_TRUE(keys.insert(entry.key).second) << entry.key;
    }
}

TEST(Registry, namesEveryEffectOnce) {
    std::map<std::string_view, std::string_view> keyOfName;
    for (const std::string& key : listEffectKeys()) {
        SCOPED_TRACE(key);
        const EffectEntry& entry = *findEffect(key);
        EXPECT_FALSE(std::string_view(entry.name).empty());
        // An effect that isn't offered may share its name with another, but it still needs one.
        if (!entry.offered) continue;
        // emplace() leaves an earlier entry as it is and returns it, so the message can say who
        // had the name first.
        const auto [other, isNew] = keyOfName.emplace(entry.name, entry.key);
        EXPECT_TRUE(isNew) << "has the name of " << other->second;
    }
}

}  // namespace
