#include "screens/Scene.h"
#include "screens/findItem.h"
#include "screens/touch/TapLaw.h"

namespace {
constexpr char kKnob[] = R"(Knob {
    x: 300; y: 300; width: 160; diameter: 120
    property int asked: 0
    label: "Drive"; value: 0.25; valueText: (10 * value).toFixed(1); defaultValue: 0.6
    onMoved: (to) => { value = to; ++asked }
})";
}

TEST(Touch, oneFingerTurnsAKnobAndADoubleTapBringsThePresetBack) {
    Scene scene(kKnob);
    scene.drag({380, 360}, {380, 260});
    EXPECT_GT(scene.get("value").toDouble(), 0.45);
    const int asked = scene.get("asked").toInt();
    EXPECT_GT(asked, 5);

    // Also on the label: the whole cell is the touch area.
    scene.tap({340, 430});
    scene.tap({340, 430});
    EXPECT_NEAR(scene.get("value").toDouble(), 0.6, 1e-6);
    EXPECT_EQ(scene.get("asked").toInt(), asked + 1);
}

TEST(Touch, aMouseTurnsAKnobToo) {
    Scene scene(kKnob);
    QTest::mousePress(&scene.view(), Qt::LeftButton, {}, {380, 360});
    for (int y = 350; y >= 260; y -= 10) {
        giveTime(12);
        QTest::mouseMove(&scene.view(), {380, y});
    }
    QTest::mouseRelease(&scene.view(), Qt::LeftButton, {}, {380, 260});
    EXPECT_GT(scene.get("value").toDouble(), 0.45);
}

TEST(Touch, theKeyboardTurnsAKnob) {
    Scene scene(kKnob);
    scene.root().forceActiveFocus(Qt::TabFocusReason);
    QTest::keyClick(&scene.view(), Qt::Key_Up);
    EXPECT_NEAR(scene.get("value").toDouble(), 0.26, 1e-6);
}

TEST(Touch, aKeyThatWasAPedalIsNoUseOfTheKeyboard) {
    struct Pedal : QObject {
        bool eventFilter(QObject*, QEvent* event) override {
            return event->type() == QEvent::KeyPress;
        }
    };
    auto pedal = std::make_unique<Pedal>();
    qApp->installEventFilter(pedal.get());
    Scene scene("Item { property bool byKeys: InputUse.byKeys }");
    QTest::keyClick(&scene.view(), Qt::Key_Down);
    EXPECT_FALSE(scene.get("byKeys").toBool());
    pedal.reset();
    QTest::keyClick(&scene.view(), Qt::Key_Down);
    EXPECT_TRUE(scene.get("byKeys").toBool());
}

TEST(Touch, twoFingersTurnTwoKnobs) {
    Scene scene(R"(Item {
        property alias first: a.value
        property alias second: b.value
        Knob { id: a; x: 100; y: 300; onMoved: (to) => value = to }
        Knob { id: b; x: 400; y: 300; onMoved: (to) => value = to }
    })");
    const TapLaw law(scene.view());
    scene.press({140, 340}, 0);
    giveTime(100);  // the first one's value has appeared
    scene.press({440, 340}, 1);
    for (int y = 330; y >= 240; y -= 10) {
        scene.move({140, y}, 0);
        scene.move({440, y}, 1);
    }
    EXPECT_GT(scene.get("first").toDouble(), 0.1);
    EXPECT_GT(scene.get("second").toDouble(), 0.1);
    scene.release({140, 240}, 0);
    scene.release({440, 240}, 1);
}

TEST(Touch, theFirstTouchOfAllIsAnswered) {
    Scene scene("PushButton { width: 400; height: 100 }");
    const TapLaw law(scene.view());
    const QEventPoint finger(0, QEventPoint::Pressed, {200, 50}, {200, 50});
    QTouchEvent touch(QEvent::TouchBegin, Scene::screen(), {}, {finger});
    touch.setTimestamp(100);  // ms since the program started
    QCoreApplication::sendEvent(&scene.view(), &touch);
    EXPECT_TRUE(scene.get("pressed").toBool());
    scene.release({200, 50});
}

TEST(Touch, aKnobInAListThatScrollsKeepsTheFinger) {
    Scene scene(R"(ListView {
        width: 600; height: 400; contentWidth: 3000
        property real value: 0.5
        flickableDirection: Flickable.HorizontalAndVerticalFlick
        model: 30
        delegate: Knob { value: ListView.view.value; onMoved: (to) => ListView.view.value = to }
    })");
    scene.drag({40, 300}, {40, 160});
    EXPECT_EQ(scene.get("contentY").toDouble(), 0.0);
    EXPECT_GT(scene.get("value").toDouble(), 0.6);
}

TEST(Touch, aSliderHandleDoesNotJumpToTheFinger) {
    Scene scene(R"(LevelSlider {
        x: 100; y: 100; width: 448; value: 0.5; runs: true; onMoved: (to) => value = to
    })");
    scene.press({500, 126});
    EXPECT_EQ(scene.get("value").toDouble(), 0.5);
    scene.move({400, 126});
    EXPECT_NEAR(scene.get("value").toDouble(), 0.25, 0.01);
    scene.root().setProperty("value", 0.9);  // a song moves on below the finger
    scene.move({500, 126});
    EXPECT_NEAR(scene.get("value").toDouble(), 0.5, 0.01);
    scene.root().setProperty("value", 0.2);
    scene.release({500, 126});
    scene.press({500, 126});
    scene.move({508, 126});
    EXPECT_NEAR(scene.get("value").toDouble(), 0.22, 0.01);
    scene.release({508, 126});
}

TEST(Touch, aSwipeAcrossAControlTurnsThePageAndMovesNothing) {
    for (const char* const control : {"Fader", "Knob"}) {
        SCOPED_TRACE(control);
        Scene scene(
            R"(PanelPages {
            property real value: 0.5
            width: 448; height: 400; names: ["Bands 1 to 5", "Bands 6 to 10"]
            onTurned: (to) => page = to
            )" +
            QByteArray(control) +
            R"( { width: 200; height: 400; value: parent.value; onMoved: (to) => parent.value = to }
        })");
        scene.drag({120, 150}, {20, 205});
        EXPECT_EQ(scene.get("page").toInt(), 1);
        EXPECT_EQ(scene.get("value").toDouble(), 0.5);
        scene.drag({100, 200}, {110, 120});
        EXPECT_GT(scene.get("value").toDouble(), 0.55);
    }
}

TEST(Touch, aFingerGoesOnFromWhereAPedalHasLeftTheValue) {
    constexpr const char* kControls[] = {
        "LevelSlider { width: 448; height: 400; ",
        "Fader { width: 448; height: 400; ",
        "Knob { width: 400; diameter: 400; ",
        "KnobTouch { width: 400; height: 400; dial: '0,0,400x400'; method: 'Rotary'; ",
        "Treadle { width: 448; height: 400; ",
    };
    for (const char* const control : kControls) {
        SCOPED_TRACE(control);
        Scene scene(QByteArray(control) + "value: 0.8; onMoved: (to) => value = to }");
        scene.press({250, 250});
        scene.move({250, 240});
        scene.root().setProperty("value", 0.4);
        scene.move({252, 238});
        EXPECT_NEAR(scene.get("value").toDouble(), 0.4, 0.05);
        scene.release({252, 238});
    }
}

TEST(Touch, aListOpensTakesAChoiceAndTellsAlsoWhatIsChosenAlready) {
    Scene scene(R"(ListField {
        x: 100; y: 100
        property int picks: 0
        texts: ["Half", "Quarter", "Eighth"]; values: [0, 0.001, 0.002]
        onPicked: (to) => { value = to; ++picks }
    })");
    scene.tap({150, 120});
    giveTime(50);
    const QPoint second(200, 100 + 56 + 18 + 8 + 54 + 27);
    scene.tap(second);
    EXPECT_EQ(scene.get("value").toDouble(), double(0.001f));
    EXPECT_EQ(scene.get("currentIndex").toInt(), 1);
    scene.tap(second);  // still open, to compare by ear
    EXPECT_EQ(scene.get("picks").toInt(), 2);
    scene.tap({900, 700});
    giveTime(50);
    scene.tap(second);
    EXPECT_EQ(scene.get("picks").toInt(), 2);
}

TEST(Touch, aFingerChoosesFromAListThatAMouseOpened) {
    Scene scene(R"(ListField {
        x: 100; y: 100
        texts: ["Half", "Quarter", "Eighth"]; values: [0, 0.001, 0.002]
        onPicked: (to) => value = to
    })");
    const TapLaw law(scene.view());
    QTest::lastMouseTimestamp = 1'000'000'000;  // its clock may be far ahead of the touch screen's
    QTest::mouseClick(&scene.view(), Qt::LeftButton, {}, {150, 120});
    giveTime(450);
    scene.tap({200, 100 + 56 + 18 + 8 + 54 + 27});
    EXPECT_EQ(scene.get("currentIndex").toInt(), 1);
}

TEST(Touch, dialogsAskBeforeSomethingIsLost) {
    Scene scene(R"(Item {
        id: root
        property int deleted: 0
        function ask() { Dialogs.host = root; Dialogs.confirm("Delete?", "", "Delete", () => ++deleted, true) }
    })");
    for (const int x : {520, 760}) {  // "Cancel", then "Delete"
        QMetaObject::invokeMethod(&scene.root(), "ask");
        giveTime(50);
        scene.tap({x, 430});
        giveTime(50);
    }
    EXPECT_EQ(scene.get("deleted").toInt(), 1);
}

TEST(Touch, theTapLawOfTwoMissesWhatTheFirstUncovered) {
    Scene scene(R"(Item {
        id: root
        property int below: 0
        property int presses: 0
        PushButton { x: 400; y: 300; width: 200; height: 200; onClicked: ++root.below }
        PushButton {
            id: above
            x: 400; y: 300; width: 200; height: 100
            onClicked: above.visible = ++root.presses % 2 == 1
        }
    })");
    const TapLaw law(scene.view());
    for (int i = 0; i < 4; ++i) scene.tap({500, 350});
    EXPECT_EQ(scene.get("presses").toInt(), 2);  // it stands there after the first
    EXPECT_EQ(scene.get("below").toInt(), 0);
    scene.tap({500, 450});  // elsewhere
    EXPECT_EQ(scene.get("below").toInt(), 1);
    giveTime(500);
    scene.tap({500, 350});
    EXPECT_EQ(scene.get("below").toInt(), 2);
}

TEST(Touch, whatSlidIsNoTap) {
    Scene scene(R"(ListView {
        id: list
        property int clicks: 0
        property int presses: 0
        width: 400; height: 300
        model: 20
        delegate: PushButton {
            width: 400; height: 100
            onClicked: ++list.clicks
            onPressed: ++list.presses
        }
    })");
    const TapLaw law(scene.view());
    const struct {
        QPoint way;
        int clicks;
    } kCases[] = {{{8, 0}, 1}, {{0, -8}, 2}, {{20, 0}, 2}, {{60, 0}, 2}, {{14, 14}, 2}};
    for (const auto& [way, clicks] : kCases) {
        scene.drag({200, 150}, QPoint(200, 150) + way, 4);
        EXPECT_EQ(scene.get("clicks").toInt(), clicks) << way.x() << ", " << way.y();
    }
    QTest::mousePress(&scene.view(), Qt::LeftButton, {}, {200, 150});
    QTest::mouseMove(&scene.view(), {230, 150});
    QTest::mouseRelease(&scene.view(), Qt::LeftButton, {}, {230, 150});
    EXPECT_EQ(scene.get("clicks").toInt(), 2);
    EXPECT_EQ(scene.get("presses").toInt(), 6);

    // A finger that goes sideways first still scrolls.
    scene.press({200, 250});
    for (int x = 200; x < 225; x += 5) scene.move({x, 250});
    for (int y = 250; y > 100; y -= 10) scene.move({225, y});
    EXPECT_GT(scene.get("contentY").toDouble(), 50.0);
    scene.release({225, 100});

    // Without a list around it, too, a button no longer looks pressed.
    Scene stage("PushButton { width: 400; height: 100 }");
    const TapLaw itsLaw(stage.view());
    stage.press({200, 50});
    EXPECT_TRUE(stage.get("pressed").toBool());
    for (int x = 205; x < 230; x += 5) stage.move({x, 50});
    EXPECT_FALSE(stage.get("pressed").toBool());
    stage.release({225, 50});

    stage.press({200, 50});
    EXPECT_TRUE(stage.get("pressed").toBool());
    QTouchEvent cancel(QEvent::TouchCancel, Scene::screen());
    QCoreApplication::sendEvent(&stage.view(), &cancel);
    EXPECT_FALSE(stage.get("pressed").toBool());
}

TEST(Touch, whatHasMovedALevelIsNoDoubleTap) {
    const PatientTaps patient;
    constexpr const char* kControls[] = {
        "Fader { width: 80; height: 248; ",
        "LevelSlider { width: 248; height: 80; ",
        "Knob { width: 80; diameter: 80; ",
    };
    const struct {
        int way;  // of each press
        bool resets;
    } kCases[] = {{0, true}, {3, true}, {6, false}, {9, false}};
    for (const char* const control : kControls) {
        for (const auto& [way, resets] : kCases) {
            SCOPED_TRACE(testing::Message() << control << way << " px");
            Scene scene(QByteArray(control) +
                        "value: 0.2; defaultValue: 0.8; onMoved: (to) => value = to }");
            const QPoint from(40, 40), to(40 + way / 2, 40 - way);
            scene.drag(from, to, 2);
            EXPECT_EQ(scene.get("value").toDouble() == 0.2, resets);
            scene.drag(from, to, 2);
            EXPECT_NEAR(scene.get("value").toDouble(), resets ? 0.8 : 0.25, 0.05);
        }
    }
    Scene treadle("Treadle { width: 80; height: 80; value: 0.2; onMoved: (to) => value = to }");
    treadle.drag({60, 40}, {64, 50}, 4);
    EXPECT_EQ(treadle.get("value").toDouble(), 0.2);
    treadle.drag({60, 60}, {60, 20}, 10);
    EXPECT_GT(treadle.get("value").toDouble(), 0.4);
}

TEST(Touch, whatHasJustAppearedIsNotPressed) {
    Scene scene(R"(Item {
        id: root
        property int deleted: 0
        property int removed: 0
        function ask() { Dialogs.host = root; Dialogs.confirm("Delete?", "", "Delete", () => ++deleted, true) }
        Column {
            Repeater {
                model: ListModel { id: rows; Component.onCompleted: { for (let i = 0; i < 9; ++i) append({ number: i }) } }
                PushButton { width: 200; height: 50; onClicked: { ++root.removed; rows.remove(index) } }
            }
        }
        PushButton { x: 700; y: 400; width: 120; height: 60; onClicked: ask() }
    })");
    const TapLaw law(scene.view());
    const auto expect = [&](const char* what, int count) {
        EXPECT_EQ(scene.get(what).toInt(), count) << what;
    };
    for (int i = 0; i < 3; ++i) {  // the next row comes up below the finger
        scene.tap({100, 25});
        QTest::qWait(50);  // no longer, also on a busy machine
    }
    expect("removed", 1);
    scene.tap({100, 175});  // another, which lay there
    expect("removed", 1);   // though it has moved, so this isn't the one that was aimed at
    giveTime(450);
    scene.tap({100, 25});
    expect("removed", 2);

    giveTime(450);
    const QPoint answer(760, 430);  // "Delete" opens below the finger that asked
    for (int i = 0; i < 3; ++i) scene.tap(answer);
    expect("deleted", 0);
    giveTime(450);
    scene.tap(answer);
    giveTime(50);
    expect("deleted", 1);

    giveTime(450);
    QMetaObject::invokeMethod(&scene.root(), "ask");  // by itself, where a finger was about to tap
    QTest::qWait(50);
    scene.tap(answer);
    expect("deleted", 1);

    scene.press(answer);
    QTouchEvent cancel(QEvent::TouchCancel, Scene::screen());  // by the desktop, for a gesture
    QCoreApplication::sendEvent(&scene.view(), &cancel);
    giveTime(450);
    scene.tap(answer);
    expect("deleted", 2);
}

TEST(Touch, aSecondFingerPressesOnce) {
    Scene scene(R"(Row {
        id: root
        property int presses: 0
        PushButton { width: 200; height: 200 }
        PushButton { width: 200; height: 200; inTime: true; onPressed: ++root.presses }
    })");
    const TapLaw law(scene.view());
    scene.press({100, 100});
    giveTime(20);
    scene.press({300, 100}, 1);
    giveTime(20);
    EXPECT_EQ(scene.get("presses").toInt(), 1);
}

TEST(Touch, aKeyThatIsInTimeIsReachedAsSoonAsItsScreenOpens) {
    Scene scene(R"(Item {
        id: root
        property int presses: 0
        PushButton { width: 100; height: 100; onClicked: page.visible = true }
        Row {
            id: page
            visible: false
            PushButton { width: 100; height: 100; inTime: true; onPressed: ++root.presses }
            PushButton { width: 100; height: 100; inTime: true; onPressed: ++root.presses }
            PushButton { width: 100; height: 100; onPressed: ++root.presses }
        }
    })");
    const TapLaw law(scene.view());
    scene.tap({50, 50});
    giveTime(50);
    const std::pair<int, int> kCases[] = {{50, 0}, {250, 0}, {150, 1}};  // the first: a second tap
    for (const auto& [x, presses] : kCases) {
        scene.tap({x, 50});
        EXPECT_EQ(scene.get("presses").toInt(), presses) << x;
    }
}

TEST(Touch, aPlaceThatASecondFingerTappedAnswersAnyOtherLater) {
    Scene scene(R"(Item {
        id: root
        property int taps: 0
        Knob { y: 300; width: 160; diameter: 120 }
        PresetPlace { width: 200; height: 84; label: "1C"; name: "Soul"; exists: true; onClicked: ++root.taps }
    })");
    const TapLaw law(scene.view());
    const QPoint place(100, 40), knob(80, 360);
    giveTime(450);
    scene.press(knob);
    giveTime(450);  // its value has appeared, over everything else
    scene.press(place, 1);
    scene.release(place, 1);
    scene.release(knob);
    giveTime(450);
    scene.tap(place);
    QTest::mouseClick(&scene.view(), Qt::LeftButton, {}, place);
    EXPECT_EQ(scene.get("taps").toInt(), 3);
}

TEST(Touch, aKnobThatIsHiddenIsLetGo) {
    Scene scene(R"(Item {
        property alias held: knob.pressed
        Item { id: page; Knob { id: knob; y: 300; width: 160; diameter: 120 } }
        PushButton { width: 200; height: 84; onClicked: page.visible = false }
    })");
    const TapLaw law(scene.view());
    giveTime(450);
    scene.press({80, 360});
    scene.move({80, 350});
    giveTime(450);
    scene.press({100, 40}, 1);
    EXPECT_TRUE(scene.get("held").toBool());
    scene.release({100, 40}, 1);
    EXPECT_FALSE(scene.get("held").toBool());
    scene.release({80, 350});
    EXPECT_FALSE(scene.get("held").toBool());
}

TEST(Touch, aThumbThatRestsLeavesListsAndQuestionsToOtherFingers) {
    const struct {
        const char* name;
        QPoint thumb;
        QSize window;
    } kCases[] = {{"on an edge", {1270, 790}, {1280, 800}},
                  {"on a button", {50, 750}, {1280, 800}},
                  {"on the edge of a list that fills the window", {795, 470}, {800, 480}}};
    for (const auto& [name, thumb, window] : kCases) {
        SCOPED_TRACE(name);
        Scene scene(R"(Item {
            id: root
            property int answers: 0
            property int presses: 0
            property int clicks: 0
            property alias held: button.pressed
            property alias chosen: field.currentIndex
            function ask() { Dialogs.host = root; Dialogs.confirm("Delete?", "", "Delete", () => ++answers, true) }
            Component.onCompleted: Theme.compact = Window.height < 500
            ListField {
                id: field
                x: 100; y: 100
                texts: ["Half", "Quarter", "Eighth"]
                onPicked: (to) => value = to
            }
            PushButton { x: 600; width: 100; height: 100; onClicked: ++root.clicks }
            PushButton { id: button; y: 700; width: 100; height: 100; onPressed: ++root.presses; onClicked: ++root.clicks }
        })",
                    window);
        const TapLaw law(scene.view());
        const auto tap = [&](QPoint at) {
            scene.tap(at, 1);
            scene.move(thumb - QPoint(0, at.x() % 2));  // never quite still
            giveTime(450);
        };
        const auto tapOn = [&](const char* text) {
            const QQuickItem& item = *find(*scene.view().contentItem(), "text", text);
            tap(item.mapToScene(item.boundingRect().center()).toPoint());
        };
        scene.press(thumb);
        giveTime(450);
        tap({151, 120});
        tapOn("Eighth");
        EXPECT_EQ(scene.get("chosen").toInt(), 2);
        if (window.height() > 500) tap({901, 20});  // beside the list, which stays open
        tap({650, 50});
        EXPECT_EQ(scene.get("clicks").toInt(), 1);
        QMetaObject::invokeMethod(&scene.root(), "ask");
        giveTime(450);
        tapOn("Delete");
        EXPECT_EQ(scene.get("answers").toInt(), 1);

        const bool holds = scene.get("presses").toInt() == 1;
        EXPECT_EQ(scene.get("held").toBool(), holds);
        scene.release(thumb);
        EXPECT_FALSE(scene.get("held").toBool());
        EXPECT_EQ(scene.get("clicks").toInt(), 1) << "it only held the tablet";
    }
}
