/*
 * Tests the real window: when sound plays and stops, what is saved on closing, how the tuner
 * covers open dialogs, what a screen reader can name, and how far the display is enlarged. The
 * fixture starts the controller first and builds the window on top of it. Tests then act on the
 * window, the keyboard, the current screen or the event manager, and look at the engine or at the
 * items. The scale test needs no window and stands outside the fixture.
 */
#include "screens/main/MainWindow.h"

#include <gtest/gtest.h>

#include <QAccessible>
#include <QQmlComponent>
#include <QQmlEngine>
#include <QQuickItem>
#include <QTest>

#include "app/MainController.h"
#include "audio/FakeAudio.h"
#include "core/events/EventManager.h"
#include "screens/Scene.h"
#include "screens/findItem.h"
#include "screens/main/scaleForFingers.h"
#include "support/TempHome.h"

namespace {

/// Whatever the keyboard reaches and a screen reader can't name. The toolkit takes a button's text.
void collectNameless(QAccessibleInterface& one, QStringList& nameless) {
    // Both have to hold: an item that takes the focus but is invisible can't be reached.
    const bool isReached = one.state().focusable && !one.state().invisible;
    const QString name = one.text(QAccessible::Name) + one.object()->property("text").toString();
    if (isReached && name.isEmpty()) nameless << one.object()->metaObject()->className();
    // Children are visited even where the parent is hidden or has a name, and their class names
    // gather in the one list.
    for (int i = 0; i < one.childCount(); ++i) collectNameless(*one.child(i), nameless);
}

/// The window in front of a sound card that plays by itself.
class MainWindowTest : public testing::Test {
protected:
    MainWindowTest() {
        if (!controller.start()) throw std::runtime_error("no engine");
        // Short fades, so that stopping and starting take little of the tests' time.
        controller.engine.audioIO().set(
            {{QKAudioIO::kFadeInTime, 0.05}, {QKAudioIO::kFadeOutTime, 0.05}});
        // Made here and not as a plain member, because the window must find a controller that has
        // started.
        window.emplace();
    }
    bool plays() {
        // Playing begins some time after the request, so this waits and returns as soon as it
        // does.
        return QTest::qWaitFor([this] { return controller.engine.audioIO().isPlaying(); });
    }

    std::shared_ptr<FakeAudio> audio = std::make_shared<FakeAudio>();
    MainController controller{audio};
    std::optional<MainWindow> window;
    // Members are ready before the constructor's body runs, so the card is already going when the
    // controller starts. As the last member it is also destroyed first.
    const RunningCard card{audio, 0.1f};
};

TEST_F(MainWindowTest, isSilentWhileMinimised) {
    ASSERT_TRUE(plays());
    window->setWindowStates(Qt::WindowMinimized);
    // Asked without waiting: the sound has to be off by the time the change of state returns.
    // Starting again may take a while.
    EXPECT_FALSE(controller.engine.audioIO().isPlaying());
    window->bringUp();
    EXPECT_TRUE(plays());
}

TEST_F(MainWindowTest, savesAndStopsWhenItIsClosed) {
    ASSERT_TRUE(plays());
    controller.volume.setOutputVolumeToValue(0.25f);
    bool wasPlaying = false;
    // Notes whether sound still played when the controller announced that it was leaving. The
    // saving has to come before the stop.
    const auto saving =
        controller.leaving.add([&] { wasPlaying = controller.engine.audioIO().isPlaying(); });
    window->close();
    EXPECT_TRUE(wasPlaying);
    EXPECT_FALSE(controller.engine.audioIO().isPlaying());
    EXPECT_FALSE(window->isVisible());
    // The fallback is 0.0, so 0.25 can only come from what was stored.
    EXPECT_EQ(AppPreference::floatValueOf("volume", 0.0f), 0.25f);
    EXPECT_TRUE(QTest::qWaitFor([this] { return !audio->play(); }));
}

TEST_F(MainWindowTest, theTunerIsSeenWhateverIsOpenAndWhatWasTypedStays) {
    QQmlComponent open(window->engine());
    open.setData(R"(import QtQuick
                    import Voxari
                    Item {
                        function begin() { Dialogs.progress("Begun meanwhile") }
                        Component.onCompleted: {
                            menu.open()
                            Dialogs.progress("Work that goes on")
                            Dialogs.prompt("A form", "")
                        }
                        ChoiceMenu { id: menu; texts: ["A list"] }
                    })",
                 QUrl("qrc:/Open.qml"));
    const auto shows = [this](const QString& text) {
        // The whole text has to match, so x is not found in a field that reads xy.
        return find(*window->contentItem(), "text", text) != nullptr;
    };
    for (const int screen : {kChainScreen, kLiveScreen}) {
        SCOPED_TRACE(screen);
        controller.content.switchToId(screen);
        // The parent is given as an initial property, so that the item is already in the window
        // when onCompleted opens the menu and the dialogs. The pointer removes the item at the end
        // of each round.
        const std::unique_ptr<QObject> opened(open.createWithInitialProperties(
            {{"parent", QVariant::fromValue(window->contentItem())}}));
        ASSERT_TRUE(opened) << open.errorString().toStdString();
        // Goes to the field of the form, which was opened last, and appears there as x.
        QTest::keyClick(&*window, Qt::Key_X);
        ASSERT_TRUE(shows("A list") && shows("A form") && shows("x"));

        EventManager::sharedInstance().fireEventDescriptor("Tuner.Toggle");
        QMetaObject::invokeMethod(opened.get(), "begin");
        // Typed while the tuner is in front. The field must still hold just x when the tuner has
        // gone.
        QTest::keyClick(&*window, Qt::Key_Y);
        // This dialog begins behind the open tuner, so it may appear for a moment and has to be
        // hidden then.
        EXPECT_TRUE(QTest::qWaitFor([&] { return !shows("Begun meanwhile"); }));
        EXPECT_FALSE(shows("A list") || shows("A form") || shows("Work that goes on"));
        EXPECT_TRUE(shows("Play a string"));

        EventManager::sharedInstance().fireEventDescriptor("Tuner.Toggle");
        EXPECT_TRUE(shows("A list") && shows("Work that goes on") && shows("Begun meanwhile"));
        EXPECT_TRUE(shows("x"));

        EventManager::sharedInstance().fireEventDescriptor("Tuner.Toggle");
        // Leaving by another screen, instead of closing the tuner, ends the list and the form.
        // Work in progress is not bound to a screen and is shown again.
        controller.content.switchToId(kLooperScreen);
        EXPECT_FALSE(shows("A list") || shows("A form"));
        EXPECT_TRUE(shows("Work that goes on"));
    }
}

TEST_F(MainWindowTest, thePickerWaitsBehindTheTunerAndForNoOtherScreen) {
    controller.content.switchToId(kChainScreen);
    // The chain screen is recognised by its property: for an item that has none of that name the
    // value is invalid.
    QQuickItem* const chain = find(*window->contentItem(), [](const QQuickItem& item) {
        return item.property("picking").isValid();
    });
    ASSERT_TRUE(chain);
    chain->setProperty("picking", true);
    // Three presses open, close and reopen the tuner, so the picker is checked behind it and after
    // it. The tuner is still open when the looper is chosen.
    for (int press = 0; press < 3; ++press) {
        EventManager::sharedInstance().fireEventDescriptor("Tuner.Toggle");
        EXPECT_TRUE(chain->property("picking").toBool());
    }
    controller.content.switchToId(kLooperScreen);
    controller.content.switchToId(kChainScreen);
    EXPECT_FALSE(chain->property("picking").toBool());
}

TEST_F(MainWindowTest, aScreenReaderFindsANameForWhateverIsTurnedOrPressed) {
    for (const ContentScreen& screen : kContentScreens) {
        controller.content.switchToId(screen.id);
        // Lets the screen build its items before the tree is walked.
        giveTime(300);
        QAccessible::setActive(true);  // reaches what is there by now
        QStringList nameless;
        collectNameless(*QAccessible::queryAccessibleInterface(&*window), nameless);
        EXPECT_TRUE(nameless.isEmpty()) << screen.name << ": " << nameless.join(", ").toStdString();
    }
    QAccessible::setActive(false);
}

}  // namespace

TEST(scaleForFingers, growsOnDenseScreensOnly) {
    // Pixels alone don't decide. 2560 pixels on 216 mm are about 301 per inch and give 2.25, while
    // 1280 on the same width are about 151 and give 1.0. The projector has about 305 per inch and
    // still stays at 1.0, as does a screen that reports no size.
    constexpr std::tuple<QSizeF, QSizeF, double> kCases[] = {
        {{1920, 1080}, {531, 299}, 1.0},   // 24 inches
        {{1280, 800}, {216, 135}, 1.0},    // a tablet of 10 inches
        {{2560, 1600}, {216, 135}, 2.25},  // a dense one
        {{800, 480}, {154, 86}, 1.0},      // 7 inches
        {{1280, 720}, {155, 87}, 1.5},     // a dense one, which keeps 853 x 480
        {{1920, 1080}, {160, 90}, 1.0},    // a projector
        {{1920, 1080}, {0, 0}, 1.0}};
    for (const auto& [pixels, millimetres, scale] : kCases) {
        EXPECT_EQ(fingerScale(pixels, millimetres), scale) << pixels.width();
    }
}
