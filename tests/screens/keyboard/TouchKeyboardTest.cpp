/*
 * Checks when the program brings its own on-screen keyboard, and how that keyboard behaves over
 * dialogs. The first test is a plain table of environments. The other two need Qt's virtual
 * keyboard, which has to be chosen before the application starts, so they run themselves again in
 * a child process with the right variables. There they touch a scene of 800 x 480 and compare the
 * places of keys, fields and buttons in the scene's coordinates.
 */
#include "screens/keyboard/TouchKeyboard.h"

#include <QProcess>

#include "core/AppPreference.h"
#include "screens/Scene.h"
#include "screens/findItem.h"
#include "screens/touch/TapLaw.h"

namespace {

QRectF placeOf(const QQuickItem& item) { return item.mapRectToScene(item.boundingRect()); }

/// Qt chooses its input method at the start, so the test runs again in a program that has this one.
void runAgainWithTheKeyboard() {
    // The child gets a filter for the running test alone. It finds QT_IM_MODULE set and goes on to
    // the real test, which ends the recursion.
    const auto& test = *testing::UnitTest::GetInstance()->current_test_info();
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert("QT_IM_MODULE", "qtvirtualkeyboard");
    environment.insert("QT_VIRTUALKEYBOARD_DESKTOP_DISABLE", "1");
    // With the shard variables kept, the child could be given a shard without its single test, run
    // nothing and still exit with 0.
    environment.remove("GTEST_TOTAL_SHARDS");
    environment.remove("GTEST_SHARD_INDEX");
    QProcess again;
    again.setProcessEnvironment(environment);
    // What the child reports appears in this program's output; here a failure is seen by the exit
    // code alone.
    again.setProcessChannelMode(QProcess::ForwardedChannels);
    again.start(QCoreApplication::applicationFilePath(),
                {QString("--gtest_filter=%1.%2").arg(test.test_suite_name(), test.name())});
    ASSERT_TRUE(again.waitForFinished(120'000));
    EXPECT_EQ(again.exitStatus(), QProcess::NormalExit);
    EXPECT_EQ(again.exitCode(), 0);
}

}  // namespace

TEST(TouchKeyboard, leavesDesktopsTheirOwnInputMethod) {
    // Without any variables the keyboard is needed even if no touch screen is known. On a desktop
    // it takes a touch screen, and GNOME gets it just in the row that sets
    // QT_QPA_PLATFORM=wayland. An input method that is already named is left alone.
    const struct {
        QStringList variables;
        bool hasTouchScreen, isNeeded;
    } kCases[] = {
        {{}, false, true},
        {{"XDG_CURRENT_DESKTOP=XFCE"}, true, true},
        {{"XDG_CURRENT_DESKTOP=XFCE"}, false, false},
        {{"XDG_CURRENT_DESKTOP=ubuntu:GNOME"}, true, false},
        {{"XDG_CURRENT_DESKTOP=GNOME", "WAYLAND_DISPLAY=wayland-0", "DISPLAY=:0"}, true, false},
        {{"XDG_CURRENT_DESKTOP=GNOME", "WAYLAND_DISPLAY=wayland-0", "DISPLAY=:0",
          "QT_QPA_PLATFORM=wayland"},
         true,
         true},
        {{"XDG_CURRENT_DESKTOP=KDE", "WAYLAND_DISPLAY=wayland-0"}, true, true},
        {{"XDG_CURRENT_DESKTOP=KDE", "WAYLAND_DISPLAY=wayland-0"}, false, false},
        {{"QT_IM_MODULE=ibus"}, true, false}};
    for (const auto& [variables, hasTouchScreen, isNeeded] : kCases) {
        // Starts empty, not from the system's variables, so the desktop on which the test runs has
        // no influence.
        QProcessEnvironment environment;
        for (const QString& one : variables) {
            // Splits at the first "=" and keeps the rest whole: "DISPLAY=:0" becomes DISPLAY and
            // ":0".
            environment.insert(one.section('=', 0, 0), one.section('=', 1));
        }
        EXPECT_EQ(TouchKeyboard::isNeeded(environment, hasTouchScreen), isNeeded)
            << variables.join(' ').toStdString();
    }
}

TEST(TouchKeyboard, comesUpForAFingerAndTypesIntoADialog) {
    if (qgetenv("QT_IM_MODULE") != "qtvirtualkeyboard") return runAgainWithTheKeyboard();
    Scene scene(R"(Item {
        property var dialog
        anchors.fill: parent
        Component.onCompleted: { Theme.compact = true; Dialogs.host = this }
        KeyboardHost {}
        PushButton { onClicked: dialog = Dialogs.prompt("Name", "", () => {}) }
    })",
                {800, 480});
    QQuickItem& all = *scene.view().contentItem();
    // Keys are found by their code. A keyboard that is hidden yields nullptr, which is how the
    // test tells whether it is up.
    const auto key = [&](Qt::Key code) {
        return find(all, [&](const QQuickItem& item) { return item.property("key") == int(code); });
    };
    // The mouse opens the dialog and its field gets the focus, yet no keyboard may come: that
    // takes a finger.
    QTest::mouseClick(&scene.view(), Qt::LeftButton, {}, {20, 20});
    giveTime(300);
    EXPECT_EQ(key(Qt::Key_Q), nullptr);

    QQuickItem& field = *scene.view().activeFocusItem();
    const QPoint onField = placeOf(field).center().toPoint();
    scene.drag(onField, onField + QPoint(0, 40));  // a form that scrolls
    giveTime(50);
    EXPECT_FALSE(scene.root().findChild<TouchKeyboard*>()->property("wanted").toBool());
    scene.tap(onField);
    // Loading the keyboard for the first time can be slow, hence up to 30 seconds.
    ASSERT_TRUE(QTest::qWaitFor([&] { return key(Qt::Key_Q) != nullptr; }, 30'000));
    giveTime(300);
    // The field has to lie between the window's upper edge and the first row of keys, and the
    // space bar within the 480 of the window's height.
    EXPECT_GE(placeOf(field).top(), 0);
    EXPECT_LE(placeOf(field).bottom(), placeOf(*key(Qt::Key_Q)).top());
    EXPECT_LE(placeOf(*key(Qt::Key_Space)).bottom(), 480);
    // A finger that slides 20 pixels off the middle, down from H or up from I, still types the key
    // it pressed.
    for (const auto& [code, slip] : {std::pair{Qt::Key_H, 20}, {Qt::Key_I, -20}}) {
        const QPoint onKey = placeOf(*key(code)).center().toPoint();
        scene.drag(onKey, onKey + QPoint(0, slip), 2);  // held for longer, it offers accents
    }
    EXPECT_EQ(field.property("text").toString().toLower(), "hi");

    scene.tap(placeOf(*key(Qt::Key_Return)).center().toPoint());
    // The window's content may have been moved up to make room, so it also has to be back at 0.
    EXPECT_TRUE(QTest::qWaitFor([&] { return key(Qt::Key_Q) == nullptr && all.y() == 0; }));
}

TEST(TouchKeyboard, leavesTheButtonsOfAShortFormInReach) {
    if (qgetenv("QT_IM_MODULE") != "qtvirtualkeyboard") return runAgainWithTheKeyboard();
    Scene scene(R"(Item {
        anchors.fill: parent
        property alias hasKeyboard: host.active
        Component.onCompleted: Theme.compact = true
        Loader { id: host; active: false; sourceComponent: KeyboardHost {} }
        DialogBox {
            id: form
            objectName: "form"
            hasEntry: true
            entry: "Old name"
            buttons: [{ text: "Cancel" }]
            content: Item { width: 10; height: 100 }
        }
        PushButton { onClicked: form.open() }
        ChoiceMenu { objectName: "list"; texts: Array(50).fill("row") }
    })",
                {800, 480});
    // Made before the Loader below creates the keyboard's host; the order of these two lines
    // decides who hears of a touch first.
    const TapLaw law(scene.view());
    scene.root().setProperty("hasKeyboard", true);  // hears of touches before the law parts them
    QQuickItem& all = *scene.view().contentItem();
    // Compares values with their type, so a key's code has to be passed as an int and a label as
    // text.
    const auto with = [&](const char* name, const QVariant& value) {
        return find(all, [&](const QQuickItem& item) { return item.property(name) == value; });
    };
    // Finger 0 stays down until the language has changed. What follows is done by fingers 1 and 2,
    // and must work although another touch goes on.
    scene.press({790, 100});  // a thumb that holds the tablet
    scene.tap({20, 20}, 1);
    ASSERT_TRUE(QTest::qWaitFor([&] { return with("key", int(Qt::Key_Q)) != nullptr; }, 30'000));
    // Waits, since the form may still be on its way up when the first key can be found.
    EXPECT_TRUE(QTest::qWaitFor([&] {
        return placeOf(*with("text", "Cancel")).bottom() <=
               placeOf(*with("key", int(Qt::Key_Q))).top();
    }));
    QQuickItem& field = *scene.view().activeFocusItem();
    EXPECT_GE(placeOf(field).top(), 0);
    giveTime(450);  // what has just appeared can't be pressed
    const QPoint keys[] = {placeOf(*with("key", int(Qt::Key_N))).center().toPoint(),
                           placeOf(*with("key", int(Qt::Key_E))).center().toPoint()};
    // N goes down, then E, and N is released while E is still held, as in fast typing. Both
    // letters must arrive in the order of the presses.
    for (const int i : {0, 1}) scene.press(keys[i], i + 1);
    for (const int i : {0, 1}) scene.release(keys[i], i + 1);
    EXPECT_EQ(field.property("text").toString(), "Ne") << "a capital in the place of the old name";

    AppPreference::setStringValue("el_GR", "GUI.keyboardLanguage");
    // The value is stored first, so that whoever hears the announcement reads the new language.
    AppPreference::announce("GUI.keyboardLanguage");
    EXPECT_TRUE(QTest::qWaitFor([&] { return with("text", QString("ψ")) != nullptr; }));

    scene.release({790, 100});
    giveTime(450);
    const QPoint cancel = placeOf(*with("text", "Cancel")).center().toPoint();
    QTest::mousePress(&scene.view(), Qt::LeftButton, {}, cancel);
    giveTime(50);
    QTest::mouseMove(&scene.view(), cancel + QPoint(1, 0));
    // Pressed, moved by one pixel and released with the mouse: the button has to take this for a
    // click although the law watches the window.
    QTest::mouseRelease(&scene.view(), Qt::LeftButton, {}, cancel);
    EXPECT_TRUE(QTest::qWaitFor([&] { return with("text", "Cancel") == nullptr; }));
    EXPECT_TRUE(QTest::qWaitFor([&] {
        return frontTarget(targetsIn(scene.view()), {20, 20})->inherits("QQuickAbstractButton");
    })) << "nothing of the keyboard lies over the window once it is gone";

    // The list is opened over the form, and the wheel must reach the one in front.
    for (const char* one : {"form", "list"}) {
        QMetaObject::invokeMethod(scene.root().findChild<QObject*>(one), "open");
    }
    const auto* rows =
        find(all, [](const QQuickItem& item) { return item.inherits("QQuickListView"); });
    ASSERT_TRUE(rows);
    giveTime(300);
    const QPointF at(400, 240);
    // One notch of a wheel is 120; negative turns towards the user, so contentY grows. Fifty rows
    // leave enough to scroll.
    QWheelEvent notch(at, scene.view().mapToGlobal(at), {}, {0, -120}, {}, {}, {}, false);
    QCoreApplication::sendEvent(&scene.view(), &notch);
    EXPECT_TRUE(QTest::qWaitFor([&] { return rows->property("contentY").toReal() > 0.0; }));
}
