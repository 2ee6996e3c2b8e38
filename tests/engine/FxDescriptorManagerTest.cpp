/*
 * Checks how a manager sorts effect descriptors into categories from JSON text, and that
 * descriptors can make their effects. The fixture registers three plain ids, and its helpers turn
 * the manager's answers into strings, so a test loads a configuration and then compares lists and
 * names. The last test stands outside the fixture and walks the effect registry instead.
 */
#include "engine/chain/FxDescriptorManager.h"

#include <gtest/gtest.h>

#include "core/text/formatWide.h"
#include "effects/registry.h"
#include "engine/chain/CFx.h"
#include "engine/chain/FxDescriptor.h"

namespace {

class FxDescriptorManagerTest : public testing::Test {
protected:
    FxDescriptorManagerTest() {
        for (const wchar_t* id : {L"A", L"B", L"Plexi"}) {
            manager.AddDescriptor(std::make_unique<FxDescriptor>(id));
        }
    }
    /// The ids of a category, one after another.
    std::string listOf(const char* category) {
        std::string ids;
        const auto* found = manager.FindCategory(category);
        // A missing category gets its own text, since one without descriptors would give an empty
        // string.
        if (!found) return "no category";
        for (IFxDescriptor* one : manager.FindCategory(category)->GetDescriptors()) {
            ids += toUtf8(one->GetId()) + " ";
        }
        return ids;
    }
    std::string categoryOf(const char* id) {
        IFxCategory* category = manager.FindDescriptor(id)->GetCategory();
        return category ? toUtf8(category->GetName()) : "none";
    }

    FxDescriptorManager manager;
};

}  // namespace

TEST_F(FxDescriptorManagerTest, configurationsSayWhatStandsWhere) {
    EXPECT_TRUE(manager.LoadConfiguration(R"({
        "Plexi!bright": {"Category": "AMP"}, "Unknown": {"Category": "Y"},
        "B": {"Category": "X"}, "A": {"Category": "X"}})"));
    // B is written first in the text, yet A leads the list. "Unknown" is no registered id, so its
    // category Y doesn't come into being either.
    EXPECT_EQ(listOf("X"), "A B ");
    EXPECT_EQ(listOf("Y"), "no category");
    EXPECT_EQ(listOf("Amp"), "Plexi ");
    EXPECT_EQ(categoryOf("Plexi"), "none");  // only its variant is named
    EXPECT_TRUE(manager.FindCategory("AMP")->IsAmpCategory());

    // This adds to what is loaded: A leaves X and goes behind Plexi, while B stays where it was.
    manager.AddConfiguration(R"({"A": {"Category": "Amp"}})");
    EXPECT_EQ(listOf("Amp"), "Plexi A ");
    EXPECT_EQ(categoryOf("A"), "Amp");
    EXPECT_EQ(categoryOf("B"), "X");

    IFxDescriptor* a = manager.FindDescriptor("A");
    manager.RemoveDescriptor(a);
    EXPECT_EQ(manager.FindDescriptor("A"), nullptr);
    EXPECT_EQ(listOf("Amp"), "Plexi ");
    EXPECT_EQ(a->GetId(), L"A");  // effects made from it may still play
}

TEST_F(FxDescriptorManagerTest, hostileConfigurationsPlaceNothing) {
    // The outer brace is never closed, so the text is refused as a whole. The texts below do
    // parse, so they return true and merely place nothing.
    EXPECT_FALSE(manager.LoadConfiguration(R"({"A": {"Category": "X"})"));
    for (const char* text : {"[1]", "3", R"({"A": 3, "B": {"Category": {}}, "Plexi": ["X"]})"}) {
        EXPECT_TRUE(manager.LoadConfiguration(text));
        EXPECT_TRUE(manager.GetCategories().empty()) << text;
        EXPECT_EQ(categoryOf("A"), "none");
    }
}

TEST(FxDescriptor, everyEffectOfTheRegistryCanBeMadeAndHasItsCategory) {
    FxDescriptorManager effects;
    effects.RegisterEffects();
    for (const std::string& key : listEffectKeys()) {
        SCOPED_TRACE(key);
        IFxDescriptor* descriptor = effects.FindDescriptor(key);
        ASSERT_TRUE(descriptor && descriptor->GetCategory());
        EXPECT_EQ(toUtf8(descriptor->GetCategory()->GetName()), keyOf(findEffect(key)->category));
        const auto& offered = descriptor->GetCategory()->GetDescriptors();
        // An effect that isn't offered still knows its category, but the category's list must hold
        // it zero times.
        EXPECT_EQ(std::ranges::count(offered, descriptor), findEffect(key)->offered);
        const std::unique_ptr<CFx> fx(descriptor->CreateFx());
        EXPECT_TRUE(fx->GetEffect());
    }
    FxDescriptor variant(L"Overdrive!bright");
    const std::unique_ptr<CFx> fx(variant.CreateFx());
    EXPECT_TRUE(fx->GetEffect());
}
