/*
 * Holds the factory packs to what a player may expect of them: they sound about as loud as the
 * built-in effects and unlike each other, their files survive several starts at once, an amp stays
 * within a budget of time, and a rename lasts. Sound goes from a pack through its model and a
 * ModelFx into an FxPlayer, while the same guitar through the registered effects gives the
 * yardstick. The tests share the pack folder on disk, so each one fills it before it reads a model
 * from it.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <numeric>
#include <thread>

#include "core/events/notifications.h"
#include "core/files/folders.h"
#include "effects/registry.h"
#include "measure/FxPlayer.h"
#include "measure/bestTime.h"
#include "measure/guitar.h"
#include "measure/loudness.h"
#include "measure/plainBiquad.h"
#include "packs/OlvexModelTable.h"
#include "packs/PackFiles.h"
#include "packs/sound/ModelFx.h"
#include "support/sanitized.h"

namespace fs = std::filesystem;

namespace {

using Sound = std::vector<float>;

Sound play(std::unique_ptr<IFxCommon> fx, const Sound& guitar) {
    FxPlayer player(std::move(fx));
    player.settle();
    return player.play({guitar}, 64)[0];
}

template <class Model>
std::map<std::string, Sound> playAll(const OlvexAmpPack& kind, const Sound& guitar) {
    // Keyed by amp name, so two packs with one name leave a single entry and count once towards
    // the minimum in expectFitting().
    std::map<std::string, Sound> sounds;
    for (const std::string& id : kind.ids()) {
        // Packs in the folder that were not shipped are not held to these limits.
        if (!kind.isShipped(id)) continue;
        const auto model = std::make_shared<Model>();
        const auto loaded = model->loadWithId(id);
        EXPECT_TRUE(loaded) << loaded.error();
        EXPECT_GE(model->numberOfParameters(), 3);
        for (const ParamRow& row : model->parameterRows()) {
            EXPECT_NE(row.control, Control::Hidden) << model->ampName();
        }
        sounds[model->ampName()] = play(std::make_unique<ModelFx>(model), guitar);
    }
    return sounds;
}

/// Of the effects that the picker offers in a category.
std::vector<double> loudnessOfClassics(Category category, const Sound& guitar) {
    std::vector<double> all;
    for (const std::string& key : listEffectKeys()) {
        const EffectEntry& effect = *findEffect(key);
        if (effect.category != category || !effect.offered) continue;
        all.push_back(loudnessDb(play(effect.create(), guitar)));
    }
    // expectFitting() picks its quartiles by index, which needs ascending order.
    std::ranges::sort(all);
    return all;
}

/// How much of a sound is none of the other, whatever their levels.
double differenceDb(const Sound& a, const Sound& b) {
    // The 0.0 makes inner_product add up in double, though the samples are float.
    const auto product = [](const Sound& x, const Sound& y) {
        return std::inner_product(x.begin(), x.end(), y.begin(), 0.0);
    };
    const double common = product(a, b);
    // The fraction is the squared correlation, in which any gain cancels out. A louder copy gives
    // 1 and so minus infinity, two sounds with nothing in common give 0 dB, and the limit of -10
    // dB means a squared correlation of 0.9. Silence gives 0/0, a NaN, which fails the comparison
    // too.
    return 10.0 * std::log10(1.0 - common * common / (product(a, a) * product(b, b)));
}

// Needs `classics` sorted and not empty. With 8 of them the limits come from the entries 2 and 6.
void expectFitting(const std::map<std::string, Sound>& sounds,
                   const std::vector<double>& classics) {
    EXPECT_GE(sounds.size(), 4u);
    for (const auto& [name, sound] : sounds) {
        // Within a decibel of the middle half of what players know, which for amps is narrow.
        EXPECT_GT(loudnessDb(sound), classics[classics.size() / 4] - 1.0) << name;
        EXPECT_LT(loudnessDb(sound), classics[classics.size() * 3 / 4] + 1.0) << name;
        for (const auto& [other, its] : sounds) {
            if (name == other) continue;
            EXPECT_GT(differenceDb(sound, its), -10.0) << name << ", " << other;
        }
    }
}

}  // namespace

TEST(ShippedPacks, areAsLoudAsTheClassicsAndUnlikeEachOther) {
    if (kSanitized) GTEST_SKIP() << "too long; other tests run the same code";
    FxDescriptorManager manager;
    // Fills the pack folder, from which playAll() then takes its ids.
    OlvexModelTable(manager).start();
    std::vector<std::string> complaints;
    // Listens from after the start until the end of the test, so what counts is the news that
    // comes while packs load and play.
    const auto listening = observeNotification(
        kPackNews, [&](const Notification& n) { complaints.push_back(n.info["text"].asString()); });
    Sound guitar = testGuitar(44100.0f);
    // A quarter keeps the test short. Packs and classics hear the same cut, or their loudness
    // could not be compared.
    guitar.resize(guitar.size() / 4);
    expectFitting(playAll<AmpModel>(OlvexAmpPack::amps(), guitar),
                  loudnessOfClassics(Category::Amp, guitar));
    expectFitting(playAll<DistortionModel>(OlvexAmpPack::distortions(), guitar),
                  loudnessOfClassics(Category::STOMP, guitar));
    EXPECT_EQ(complaints, std::vector<std::string>());
}

TEST(ShippedPacks, areWholeAfterEveryStart) {
    const OlvexAmpPack& amps = OlvexAmpPack::amps();
    // One start of the program: prepare the folder, then find a readable copy of each factory file
    // in the player's folder.
    const auto start = [&] {
        amps.prepareFolder();
        for (const std::string& id : namesIn(amps.factoryFolder())) {
            for (const std::string& file : namesIn(amps.factoryFolderOf(id))) {
                EXPECT_TRUE(readWhole(amps.userFolderOf(id) / file, 1 << 24)) << id << ' ' << file;
            }
        }
    };
    for (int run = 0; run < 10; ++run) {
        fs::remove_all(amps.folder());
        // The threads join at the end of each round, before the next one removes the folder under
        // them.
        std::vector<std::jthread> programs;
        for (int i = 0; i < 6; ++i) programs.emplace_back(start);
    }
    const fs::path pack = amps.userFolderOf(amps.ids().front());
    // A changed file has to stay as it is while a missing one beside it comes back.
    writeText(pack / "data.json", "{}");
    fs::remove(pack / "template.json");
    start();
    EXPECT_EQ(*readWhole(pack / "data.json", 2), "{}") << "the player has changed it";
    // Otherwise a pack with nothing but {} for its data would be left to later tests.
    fs::remove_all(pack);
}

TEST(ShippedPacks, costLessThanAHundredBiquads) {
    if (kSanitized) GTEST_SKIP() << "sanitizers have a price of their own";
    constexpr int kFrames = 64;
    Sound block(kFrames);
    float state[4] = {};
    // Costs are given as multiples of this one, so the limit does not hang on the speed of the
    // machine.
    const double biquad = bestNanoseconds([&] { plainBiquad(block, state); });
    const Sound guitar = testGuitar(44100.0f);
    OlvexAmpPack::amps().prepareFolder();
    for (const std::string& id : OlvexAmpPack::amps().ids()) {
        const auto model = std::make_shared<AmpModel>();
        if (!OlvexAmpPack::amps().isShipped(id) || !model->loadWithId(id)) continue;
        // Adds the equalisers a pack lacks, so that its cost is taken with both of them at work.
        for (const char* more : {"olvex.eq1", "olvex.eq2"}) {
            if (model->sigPath().findBlock(more)) continue;
            const auto equaliser = BlockModel::createBlockWithId(more, OlvexType::Amp);
            for (int band = 0; band < 8; ++band) {
                // Four parameters to a band: band 0 sets 2 and 5, band 7 sets 30 and 33.
                equaliser->setParamValueTo(3.0f, 4 * band + 2);  // gain
                equaliser->setParamValueTo(1.0f, 4 * band + 5);  // on
            }
            equaliser->set("isActive", true);
            model->sigPath().blocks().add(equaliser);
        }
        FxPlayer player(std::make_unique<ModelFx>(model));
        player.settle();
        player.load({guitar}, 44100, kFrames);
        const double amp = bestNanoseconds([&] { player.process(); }) / biquad;
        RecordProperty(model->ampName(), std::to_string(amp));
        EXPECT_LT(amp, 100.0) << model->ampName();
    }
}

TEST(ShippedPacks, areThePlayersOnceAndForAll) {
    const OlvexAmpPack& kind = OlvexAmpPack::amps();
    // From an empty folder, the ids are those that the start itself puts there.
    fs::remove_all(kind.folder());
    FxDescriptorManager first;
    OlvexModelTable(first).start();
    const std::vector<std::string> ids = kind.ids();
    ASSERT_GE(ids.size(), 4u);
    EXPECT_GE(first.FindCategory("Amp")->GetDescriptors().size(), ids.size());
    EXPECT_GE(first.FindCategory("STOMP")->GetDescriptors().size(), 4u);

    AmpModel model;
    ASSERT_TRUE(model.loadWithId(ids[0]));
    ASSERT_TRUE(model.rename("Mine"));
    EXPECT_FALSE(model.remove()) << "it would be back at the next start";
    // A new manager stands for the next run of the program, which must find the renamed pack and
    // not add the factory one again.
    FxDescriptorManager second;
    OlvexModelTable(second).start();
    EXPECT_EQ(kind.ids(), ids);
    EXPECT_EQ(kind.nameOf(ids[0]), "Mine");
}
