#include "app/MainController.h"
#include "audio/FakeAudio.h"
#include "screens/Scene.h"
#include "screens/findItem.h"
#include "support/TempHome.h"

namespace {

constexpr char kWindow[] = R"(MainScreen {
    anchors.fill: parent
    property string method: Theme.knobMethod
})";

class SettingsScreenTest : public testing::Test {
protected:
    ~SettingsScreenTest() override { AppPreference::removeValueOf("Main.AirTurnEnable"); }
    void open(QSize size) {
        AppPreference::removeValueOf("Main.HighSoundQuality");  // no sound came with it
        if (!controller.start()) throw std::runtime_error("no engine");
        controller.content.switchToId(kSettingsScreen);
        scene = std::make_unique<Scene>(kWindow, size);
        giveTime(150);
    }
    const std::shared_ptr<FakeAudio> audio = std::make_shared<FakeAudio>();
    const RunningCard card{audio};
    MainController controller{audio};
    std::unique_ptr<Scene> scene;
};

}  // namespace

TEST_F(SettingsScreenTest, aNarrowWindowShowsTheSectionsFirst) {
    open({800, 600});
    scene->tap({400, 90});  // "Sound"
    giveTime(150);
    scene->tap({740, 52 + 430});  // "High sound quality"
    EXPECT_FALSE(AppPreference::boolValueOf("Main.HighSoundQuality", true));
    scene->tap({130, 92});  // "Back"
    scene->tap({740, 52 + 430});
    EXPECT_FALSE(AppPreference::boolValueOf("Main.HighSoundQuality", true));
}

TEST_F(SettingsScreenTest, knobsTurnAsThePlayerChooses) {
    open({1280, 800});
    scene->tap({240, 196});  // "Touch and look"
    giveTime(150);
    scene->tap({1100, 186});  // the choice
    giveTime(150);
    scene->tap({1100, 375});  // its third entry
    EXPECT_EQ(AppPreference::stringValueOf("Main.KnobControlMethod", ""), "Rotary");
    EXPECT_EQ(scene->get("method"), "Rotary");
}

TEST_F(SettingsScreenTest, returnPressesWhatHasTheFrame) {
    AppPreference::removeValueOf("Main.KnobControlMethod");
    open({800, 600});
    scene->tap({400, 150});  // "Touch and look"
    giveTime(150);
    find(scene->root(), "title", "How knobs turn")->forceActiveFocus(Qt::TabFocusReason);
    const auto press = [&](std::initializer_list<Qt::Key> keys) {
        for (const Qt::Key key : keys) {
            QTest::keyClick(&scene->view(), key);
            giveTime(50);
        }
    };
    press({Qt::Key_Return, Qt::Key_Down, Qt::Key_Return});  // the last one closes the menu
    EXPECT_EQ(AppPreference::stringValueOf("Main.KnobControlMethod", ""), "LinearVertical");
    press({Qt::Key_Tab, Qt::Key_Return});  // "Knobs glow while you touch them"
    EXPECT_FALSE(AppPreference::boolValueOf("GUI.enableKnobGlow", true));
    press({Qt::Key_Up, Qt::Key_Return});
    EXPECT_TRUE(AppPreference::boolValueOf("GUI.enableKnobGlow", false));
}

TEST_F(SettingsScreenTest, aRowThatAppearsLeavesTheOthersInPlace) {
    open({1280, 800});
    scene->tap({240, 276});  // "MIDI and pedals"
    giveTime(150);
    QQuickItem* const list = find(scene->root(), "file", "Midi");
    list->setProperty("contentY", 200);
    AppPreference::setBoolValue(true, "Main.AirTurnEnable");  // shows "Assign the page turner"
    AppPreference::announce("Main.AirTurnEnable");
    giveTime(150);
    EXPECT_EQ(list->property("contentY"), 200);
}
