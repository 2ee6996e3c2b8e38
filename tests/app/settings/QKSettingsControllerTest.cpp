/*
 * Checks how a settings pane described in JSON becomes cells, and how edits and taps on its rows
 * reach the stored preferences, the masked settings, the model's observers or the functions given
 * in code. The fixture writes a pane with one row of each kind it tests into a temporary resource
 * folder and clears the stored values, so each test starts from the defaults. The last test leaves
 * the fixture aside and reads the descriptions that the program itself brings along.
 */
#include "app/settings/QKSettingsController.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "app/settings/QKSettingsModel.h"
#include "app/settings/maskedSettings.h"
#include "core/AppPreference.h"
#include "core/SettingsFile.h"
#include "core/files/files.h"
#include "core/files/folders.h"
#include "support/TempHome.h"

namespace {

constexpr char kPane[] = R"({"Title": "Test", "Rows": [
    {"Type": "Group",  "Title": "All kinds"},
    {"Type": "Switch", "Key": "T.Switch", "Title": "On", "Default": true},
    {"Type": "Slider", "Key": "T.Slider", "Default": 440, "Minimum": 430, "Maximum": 450, "Unit": " Hz"},
    {"Type": "Text",   "Key": "T.Text"},
    {"Type": "Choice", "Key": "T.Choice", "Default": 2, "Choices": [["One", 1], ["Two", 2]]},
    {"Type": "Button", "Key": "T.Button"}
]})";
// These are positions in kPane, so both must keep the same order. They are also valid indices into
// cells() only while no row is hidden.
enum Row : std::ptrdiff_t { Group, Switch, Slider, Text, Choice, Button };

class SettingsPaneTest : public testing::Test {
protected:
    SettingsPaneTest() {
        std::filesystem::create_directories(tempHome.path / "settings");
        (void)writeWhole(tempHome.path / "settings/Pane.json", kPane);
        // Panes are looked up by name below this folder. The destructor takes the variable back,
        // so that later tests find the real resources again.
        setenv("VOXARI_RESOURCES", tempHome.path.c_str(), 1);
        for (const char* key : {"T.Switch", "T.Slider", "T.Text", "T.Choice"}) {
            AppPreference::removeValueOf(key);
        }
    }
    ~SettingsPaneTest() override { unsetenv("VOXARI_RESOURCES"); }

    SettingsCode code;
};

}  // namespace

TEST_F(SettingsPaneTest, showsDefaultsAndStoresWhatThePlayerEdits) {
    QKSettingsController pane("Pane", code);
    auto cells = pane.cells();
    ASSERT_EQ(cells.size(), 6u);
    EXPECT_TRUE(cells[Switch].on);
    EXPECT_EQ(cells[Slider].text, "440 Hz");
    // 440 lies halfway between 430 and 450: (440 - 430) / 20 = 0.5.
    EXPECT_EQ(cells[Slider].position, 0.5);
    // A cell tells the index of the choice, not its value: the default 2 belongs to the second
    // entry, index 1.
    EXPECT_EQ(cells[Choice].choice, 1);

    std::vector<std::string> told;
    const Registration observer =
        AppPreference::addObserver([&told](const std::string& key) { told.push_back(key); });
    // Only four of these nine edits may be told. The second false changes nothing, NAN is no
    // position, 2 and -1 lie outside the two choices, and row 99 doesn't exist.
    pane.edit(Switch, false);
    pane.edit(Switch, false);
    pane.edit(Slider, 7.0);
    pane.edit(Slider, NAN);
    pane.edit(Text, "Grüße");
    pane.edit(Choice, 0);
    pane.edit(Choice, 2);
    pane.edit(Choice, -1);
    pane.edit(99, true);
    EXPECT_EQ(told, std::vector<std::string>({"T.Switch", "T.Slider", "T.Text", "T.Choice"}));
    EXPECT_FALSE(AppPreference::boolValueOf("T.Switch", true));
    // Position 7.0 is held at the end of the slider, which is 450.
    EXPECT_EQ(AppPreference::floatValueOf("T.Slider", 0), 450.0f);
    // Index 0 was chosen, and the value stored for it is 1.
    EXPECT_EQ(AppPreference::intValueOf("T.Choice", 0), 1);
    EXPECT_EQ(pane.cells()[Text].text, "Grüße");
}

TEST_F(SettingsPaneTest, aMaskedRowStaysOutOfTheSettings) {
    ASSERT_TRUE(writeWhole(tempHome.path / "settings/Form.json",
                           R"({"Rows": [{"Type": "Masked", "Key": "T.Password"}]})"));
    QKSettingsController pane("Form", code);
    pane.edit(0, "hush");
    EXPECT_EQ(pane.cells()[0].text, "hush");
    EXPECT_EQ(maskedSettings()["T.Password"], "hush");
    EXPECT_TRUE(AppPreference::file().value("T.Password").isNull());
    maskedSettings().erase("T.Password");
    EXPECT_EQ(pane.cells()[0].text, "");
}

TEST_F(SettingsPaneTest, codeHidesRowsNamesThemAndDoesTheirWork) {
    bool loggedIn = false;
    int taps = 0;
    // The functions capture by reference and are asked again at each cells(), so the same pane
    // follows loggedIn without being rebuilt.
    code["T.Switch"].isShown = [&] { return loggedIn; };
    code["T.Button"] = {.title = [&] { return loggedIn ? "Log out" : "Log in"; },
                        .tapped = [&] { ++taps; }};
    QKSettingsController pane("Pane", code);
    EXPECT_EQ(pane.cells().size(), 5u);
    EXPECT_EQ(pane.cells().back().title, "Log in");
    // With the switch hidden the button is the fifth cell, yet it is still addressed as row 5:
    // edit and tap count the rows of the description, not the visible cells.
    pane.tap(Button);
    pane.edit(Switch, false);  // it has gone below the finger
    EXPECT_EQ(taps, 1);
    EXPECT_TRUE(AppPreference::boolValueOf("T.Switch", true));
    loggedIn = true;
    EXPECT_EQ(pane.cells().back().title, "Log out");
    pane.tap(Button);
    EXPECT_EQ(taps, 2);
}

TEST_F(SettingsPaneTest, editsReachThoseWhoFollowTheModel) {
    std::vector<QKValue> seen;
    const Registration observer = QKSettingsModel::sharedInstance().onPropertyChange(
        "T.Switch", [&seen](const std::string&, const QKValues& news) {
            EXPECT_FALSE(news.contains("oldValue"));
            seen.push_back(news.at("newValue"));
        });
    // A value set through the model is stored but not told to its observers; the edit in the pane
    // below is, which is why seen ends up with one entry.
    QKSettingsModel::sharedInstance().set("T.Switch", true);
    EXPECT_TRUE(AppPreference::boolValueOf("T.Switch", false));
    EXPECT_TRUE(seen.empty());
    QKSettingsController("Pane", code).edit(Switch, false);
    EXPECT_EQ(seen, std::vector<QKValue>({false}));
    EXPECT_FALSE(QKSettingsModel::sharedInstance().getBool("T.Switch"));
}

/// Also those that later work adds.
TEST(SettingsDescription, allFilesOfTheProgramAreSound) {
    const auto names = namesIn(resourcePath() / "settings", ".json");
    // Without a least number, an empty or wrong folder would let the loop pass without checking
    // anything.
    ASSERT_GE(names.size(), 4u);
    for (const std::string& name : names) {
        const auto pane = readSettingsDescription(name);
        ASSERT_TRUE(pane) << pane.error();
        EXPECT_FALSE(pane->title.empty()) << name;
        for (const SettingsRow& row : pane->rows) {
            SCOPED_TRACE(name + ", " + row.title);
            EXPECT_FALSE(row.title.empty());
            EXPECT_TRUE(row.kind != SettingsRow::Page || readSettingsDescription(row.file));
            // A choice row may list no choices in its file; then there is nothing to compare its
            // initial value with.
            if (row.kind != SettingsRow::Choice || row.choices.empty()) continue;
            EXPECT_TRUE(std::ranges::any_of(row.choices, [&row](const SettingsChoice& one) {
                return one.value == row.initial;
            }));
        }
    }
}
