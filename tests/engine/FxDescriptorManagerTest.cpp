#include "engine/FxDescriptorManager.h"

#include <gtest/gtest.h>

#include "core/formatWide.h"

namespace {

class NamedDescriptor : public IFxDescriptor {
public:
    explicit NamedDescriptor(std::wstring id) : m_id(std::move(id)) {}
    std::wstring GetId() override { return m_id; }
    CFx* CreateFx() override { return nullptr; }
    IFxCategory* GetCategory() override { return m_provider->GetCategoryOf(this); }
    void SetProvider(FxDescriptorManager* provider) override { m_provider = provider; }
    std::wstring GetTypeName() override { return m_id; }

private:
    std::wstring m_id;
    FxDescriptorManager* m_provider = nullptr;
};

class FxDescriptorManagerTest : public testing::Test {
protected:
    FxDescriptorManagerTest() {
        for (const wchar_t* id : {L"A", L"B", L"Plexi"}) {
            manager.AddDescriptor(std::make_unique<NamedDescriptor>(id));
        }
    }
    /// The ids of a category, one after another.
    std::string listOf(const char* category) {
        std::string ids;
        const auto* found = manager.FindCategory(category);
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
    EXPECT_EQ(listOf("X"), "A B ");
    EXPECT_EQ(listOf("Y"), "no category");
    EXPECT_EQ(listOf("Amp"), "Plexi ");
    EXPECT_EQ(categoryOf("Plexi"), "none");  // only its variant is named
    EXPECT_TRUE(manager.FindCategory("AMP")->IsAmpCategory());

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
    EXPECT_FALSE(manager.LoadConfiguration(R"({"A": {"Category": "X"})"));
    for (const char* text : {"[1]", "3", R"({"A": 3, "B": {"Category": {}}, "Plexi": ["X"]})"}) {
        EXPECT_TRUE(manager.LoadConfiguration(text));
        EXPECT_TRUE(manager.GetCategories().empty()) << text;
        EXPECT_EQ(categoryOf("A"), "none");
    }
}
