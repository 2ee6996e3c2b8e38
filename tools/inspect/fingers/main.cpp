// Touches every screen at random: taps, slips, double taps, swipes, two fingers. Tells each time
// when a touch that was no tap changed the chain, the banks, the looper or the tracks, or when the
// second tap of two pressed what the first had brought.
// fingers [--touches 2000] [--size 800x480] [--seed 1]
#include <QCommandLineParser>
#include <QGuiApplication>
#include <QInputMethod>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>
#include <cmath>
#include <numbers>
#include <random>

#include "app/MainController.h"
#include "app/chain/SoundFlowController.h"
#include "app/chain/audiobusState.h"
#include "app/looper/SamplerController.h"
#include "app/tracks/RecorderController.h"
#include "core/files/folders.h"
#include "screens/keyboard/TouchKeyboard.h"
#include "screens/main/MainWindow.h"
#include "screens/touch/FingerArea.h"

namespace {

/// All that a player would miss.
QString state(MainController& main) {
    // The state is one text with a line for each fact, so that two states can be compared as
    // strings and difference() can pick out the lines that changed.
    QString text = QString::fromStdString(
        audiobusStateDictionaryForCurrentState(main.parts())["presetData"].asString());
    // The time of the last write is part of the line, so a preset that is saved again with the
    // same content counts as a change, too.
    for (const auto& file : std::filesystem::recursive_directory_iterator(docPath() / "Preset")) {
        if (!file.is_regular_file()) continue;
        text += QString("\n%1 %2")
                    .arg(file.path().c_str())
                    .arg(file.last_write_time().time_since_epoch().count());
    }
    for (const QObject* tool :
         std::initializer_list<const QObject*>{main.looper.get(), main.tracks.get()}) {
        // Both objects are asked for all of the names. A property that an object lacks gives an
        // empty text, which is the same before and after and so does no harm.
        for (const char* name : {"isIdle", "isRecording", "isPlaying", "hasTake", "barsToRecord",
                                 "loopLevel", "guitarLevel", "isRunning", "isArmed"}) {
            text += QString("\n%1 %2").arg(name, tool->property(name).toString());
        }
    }
    for (const QObject* strip : main.tracks->strips()) {
        for (const char* name :
             {"title", "hasSound", "isArmed", "isMuted", "isSoloed", "fader", "pan"}) {
            text += QString("\n%1 %2").arg(name, strip->property(name).toString());
        }
    }
    return text;
}

// Gives the lines of the new state that the old one didn't have: if "isIdle true" became "isIdle
// false", only the latter is told. The result is cut to 300 characters to keep a report readable.
QString difference(const QString& before, const QString& after) {
    const QStringList old = before.split('\n'), now = after.split('\n');
    QStringList lines;
    for (const QString& line : now)
        if (!old.contains(line)) lines << line.trimmed();
    return lines.join(" | ").left(300);
}

// Makes random touches and judges them by comparing state() before and after. All chance comes
// from m_random, and what it draws doesn't depend on what the touches do, so the same seed and
// window size repeat the same series.
class Player {
public:
    Player(MainController& main, MainWindow& window, unsigned seed)
        : m_main(main), m_window(window), m_random(seed) {}

    /// Returns whether all was well.
    bool touch() {
        // Five kinds, equally likely: a tap, a slip of 13 to 60 pixels, a double tap, a swipe of
        // 100 to 300 pixels, and a slide with two fingers. A single tap can do no wrong, since
        // whatever it changes is what it is for.
        switch (number(0, 4)) {
            case 0: tap(place()); break;
            case 1: return slide(number(13, 60), 1);
            case 2: return tapTwice(place());
            case 3: return slide(number(100, 300), 1);
            default: return slide(number(13, 200), 2);
        }
        return true;
    }

    void tap(QPoint at, int heldMs = 30) {
        // The sequence is a temporary that sends its event when it is destroyed, at the end of the
        // statement. So the press has arrived before the wait begins.
        finger().press(0, at, &m_window);
        QTest::qWait(heldMs);
        finger().release(0, at, &m_window);
        QTest::qWait(120);
    }

private:
    int number(int from, int to) { return std::uniform_int_distribution(from, to)(m_random); }
    QPoint place() { return {number(0, m_window.width() - 1), number(0, m_window.height() - 1)}; }
    QTest::QTouchEventSequence finger() {
        // One device for the whole run, so that press, move and release come from the same screen.
        static QPointingDevice* const screen = QTest::createTouchDevice();
        return QTest::touchEvent(&m_window, screen);
    }
    // The targets are gathered anew at each call, because any touch may have changed what is on
    // the screen.
    QQuickItem* itemAt(QPoint at) const { return frontTarget(targetsIn(m_window), at); }

    /// A key in time with the music acts at the press, however the finger goes on. A knob, a slider
    /// or a tile is there to be dragged; only a stroke that leaves a knob straight sideways means
    /// something else.
    static bool mayAct(const QQuickItem* item, QPoint way) {
        if (item && item->property("inTime").toBool()) return true;
        // This also covers a null item: a slide that begins on nothing may change nothing.
        if (!qobject_cast<const FingerArea*>(item)) return false;
        // With a knob, a way of (80, 10) is sideways, as 80 is not less than 40, and must change
        // nothing. A way of (80, 30) still turns it, as 80 is less than 120.
        return !item->inherits("KnobTouch") || std::abs(way.x()) < 4 * std::abs(way.y());
    }

    bool slide(int length, int fingers) {
        const double angle = number(0, 359) * std::numbers::pi / 180.0;
        // A length of 100 at 30 degrees gives (87, 50). As y grows downwards, that is to the right
        // and down.
        const QPoint way(std::lround(length * std::cos(angle)),
                         std::lround(length * std::sin(angle)));
        const std::array from{place(), place()};
        QStringList items;
        bool isMeant = false;
        for (int i = 0; i < fingers; ++i) {
            const QQuickItem* item = itemAt(from[i]);
            // One finger that may act excuses the whole slide, since the state can't tell which
            // finger changed it. The items are looked up before the press, while they are still
            // what the fingers will meet.
            isMeant = isMeant || mayAct(item, way);
            items << describe(item, from[i]);
        }
        const QString before = state(m_main);
        for (int step = 0; step <= 6; ++step) {
            auto touches = finger();
            for (int i = 0; i < fingers; ++i) {
                // Multiplied before it is divided, so that step 6 ends exactly at from + way,
                // where the release follows. A way of 60 pixels moves 10 a step. Both fingers go
                // the same way.
                const QPoint at = from[i] + way * step / 6;
                step == 0 ? touches.press(i, at, &m_window) : touches.move(i, at, &m_window);
            }
            // Sends both fingers in one event, as a touch screen does.
            touches.commit();
            QTest::qWait(16);
        }
        auto touches = finger();
        for (int i = 0; i < fingers; ++i) touches.release(i, from[i] + way, &m_window);
        touches.commit();
        // Gives late effects of the release time to show before the state is read again.
        QTest::qWait(250);
        return isMeant || isSame(before, QString("A slide by %1, %2 on %3")
                                             .arg(way.x())
                                             .arg(way.y())
                                             .arg(items.join(" and ")));
    }

    bool tapTwice(QPoint at) {
        // A QPointer becomes null if the first tap destroys the item. A plain pointer could equal
        // a new item at the same address.
        const QPointer<QQuickItem> first = itemAt(at);
        tap(at);
        QQuickItem* const second = itemAt(at);
        // Here the second tap is made but not judged: nothing lies there, it is the same item as
        // before, or the new item says that it is awaited.
        if (!second || second == first || second->property("awaited").toBool()) {
            tap(at);
            return true;
        }
        // Taken after the first tap, so that only the second one's changes count. The name is
        // fetched now because the tap may destroy the item.
        const QString before = state(m_main), name = describe(second, at);
        tap(at);
        return isSame(before, "The second tap on " + name);
    }

    bool isSame(const QString& before, const QString& what) {
        const QString after = state(m_main);
        if (after == before) return true;
        std::printf("%s, screen %s: %s\n", qPrintable(what), m_main.content.current().name,
                    qPrintable(difference(before, after)));
        return false;
    }

    static QString describe(const QQuickItem* item, QPoint at) {
        return QString("%1 at %2, %3")
            .arg(item ? item->metaObject()->className() : "nothing")
            .arg(at.x())
            .arg(at.y());
    }

    MainController& m_main;
    MainWindow& m_window;
    std::mt19937 m_random;
};

/// Holding a preset opens a form with a text field, and with it the keyboard on the screen.
void showTheKeyboardOnce(Player& player, MainWindow& window) {
    QTest::keyClick(&window, Qt::Key_Escape);  // the news that there is no sound card
    QTest::qWait(1000);
    for (const Target& target : targetsIn(window)) {
        if (target.item->property("label").toString() != "1A") continue;
        // Held for 1200 ms instead of the usual 30, which makes it a hold and not a tap.
        player.tap(target.seen.center().toPoint(), 1200);
        break;
    }
    // Waits up to 30 seconds but goes on as soon as the keyboard is visible. If it never comes,
    // that is printed but not counted as a fault.
    const bool came =
        QTest::qWaitFor([] { return QGuiApplication::inputMethod()->isVisible(); }, 30'000);
    std::printf("The keyboard %s\n", came ? "was shown" : "never came");
    QTest::qWait(500);
    QTest::keyClick(&window, Qt::Key_Escape);
    QTest::qWait(500);
}

}  // namespace

int main(int argc, char** argv) {
    const QTemporaryDir home;
    for (const char* folder :
         {"XDG_DATA_HOME", "XDG_CONFIG_HOME", "XDG_STATE_HOME", "XDG_CACHE_HOME"}) {
        // All four folders lead into one temporary folder, so that random touches don't reach the
        // user's own files. This must happen before anything asks for these paths.
        qputenv(folder, home.path().toUtf8());
    }
    qputenv("PATH", "");  // a tap on a link opens no browser
    // Comes before the application object, since Qt picks its input method while that is being
    // built.
    TouchKeyboard::chooseInputMethod();
    QGuiApplication application(argc, argv);
    QGuiApplication::setQuitOnLastWindowClosed(false);
    QCommandLineParser options;
    options.addHelpOption();
    options.addOptions({{"touches", "How many.", "number", "2000"},
                        {"size", "Of the window.", "WxH", "800x480"},
                        {"seed", "Another one gives other touches.", "number", "1"}});
    options.process(application);

    MainController controller;
    if (const auto started = controller.start(); !started) return 1;
    MainWindow window;
    controller.chain->restoreStatus();
    const QStringList size = options.value("size").split('x');
    window.showNormal();
    window.resize(size.value(0).toInt(), size.value(1).toInt());
    window.requestActivate();
    QTest::qWait(1000);

    Player player(controller, window, options.value("seed").toUInt());
    showTheKeyboardOnce(player, window);
    int faults = 0;
    const int touches = options.value("touches").toInt();
    for (int touch = 0; touch < touches; ++touch) {
        if (touch % 10 == 0) {
            // Ten touches for each screen, then the next, and round again from the first: touch 37
            // falls on index 3, if there are more than three screens.
            const auto& screen = kContentScreens[touch / 10 % std::size(kContentScreens)];
            // Earlier touches may have left popups open, one above another; each Escape is there
            // to close one before the screen changes.
            for (int popups = 0; popups < 4; ++popups) QTest::keyClick(&window, Qt::Key_Escape);
            controller.content.switchToId(screen.id);
            QTest::qWait(500);
        }
        faults += !player.touch();
    }
    std::printf("%d touches, %d did what nobody meant\n", touches, faults);
    // _Exit doesn't flush stdio, so without this the last lines could be lost in a pipe. It also
    // runs no destructors, and the status is 1 if there was any fault.
    std::fflush(stdout);
    std::_Exit(faults > 0);
}
