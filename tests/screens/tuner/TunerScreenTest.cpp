#include <gtest/gtest.h>

#include <QSignalSpy>
#include <cmath>

#include "app/MainController.h"
#include "app/help/BugReporter.h"
#include "audio/FakeAudio.h"
#include "core/AppPreference.h"
#include "screens/Scene.h"
#include "screens/tuner/TunerController.h"
#include "screens/tuner/TunerSettings.h"
#include "support/TempHome.h"

namespace {

/// The tuner's screen; the test plays straight into its ear.
class TunerScreenTest : public testing::Test {
protected:
    void SetUp() override {
        ASSERT_TRUE(controller.start());
        SystemParam format;
        format.sampleRate = 44100;
        model().PushFormat(format, kAllChanged);
        scene = std::make_unique<Scene>("TunerScreen { width: 1192; height: 736 }");
    }
    TunerModel& model() { return controller.practice->tuner; }
    TunerController& tuner() { return *scene->root().findChild<TunerController*>(); }

    void playASecond(double hz) {
        AutoBuffer in, out;
        in.resize(44100);
        for (int i = 0; float& sample : in.span()) {
            sample = static_cast<float>(0.2 * std::sin(2.0 * M_PI * hz * i++ / 44100.0));
        }
        model().Process({.channels = 1, .inputs = &in, .outputs = &out});
    }
    bool comesTo(double cents) {
        return QTest::qWaitFor(
            [&] { return std::abs(tuner().property("cents").toDouble() - cents) < 0.2; });
    }

    MainController controller{std::make_shared<FakeAudio>()};
    std::unique_ptr<Scene> scene;
};

}  // namespace

TEST_F(TunerScreenTest, theNeedleComesToTheNoteByTheChosenReference) {
    EXPECT_TRUE(tuner().isNew());
    playASecond(110.0);
    EXPECT_TRUE(QTest::qWaitFor([&] { return tuner().property("glow").toDouble() > 0.9; }));
    EXPECT_EQ(tuner().note() + QString::number(tuner().octave()), "A2");

    TunerSettings settings;
    settings.setA4Hz(600.0);
    EXPECT_EQ(AppPreference::floatValueOf("Tuner.A4Calibration", 0.0f), 500.0f);
    AppPreference::setFloatValue(300.0f, "Tuner.A4Calibration");
    TunerSettings::apply();
    EXPECT_EQ(AppPreference::floatValueOf("Tuner.A4Calibration", 0.0f), 400.0f);
    settings.setA4Hz(442.0);
    settings.setTransposition(-2);
    EXPECT_EQ(settings.summary(), "A = 442.0 Hz, equal, −2");
    playASecond(110.0);
    EXPECT_TRUE(comesTo(-7.85));
    EXPECT_EQ(tuner().note() + QString::number(tuner().octave()), "B2");
}

TEST_F(TunerScreenTest, listensOnlyWhileItIsShown) {
    EXPECT_TRUE(model().active);
    scene->root().setVisible(false);
    EXPECT_FALSE(model().active);
    scene->root().setVisible(true);
    EXPECT_TRUE(model().active);
}

TEST_F(TunerScreenTest, adviceIsGivenOnlyWhileAStringSounds) {
    const auto says = [&](const char* advice) {
        return QTest::qWaitFor([&] { return tuner().advice() == advice; });
    };
    TunerSettings().setA4Hz(440.0);
    TunerSettings().setTransposition(0);
    playASecond(110.0 * std::exp2(7.0 / 1200.0));
    EXPECT_TRUE(says("+7 cents, tune down"));
    playASecond(0.0);
    EXPECT_TRUE(says("Play a string"));
    EXPECT_NEAR(tuner().hz(), 110.45, 0.03);

    scene->root().setVisible(false);
    scene->root().setVisible(true);
    giveTime(120);
    EXPECT_TRUE(tuner().isNew());
}

TEST_F(TunerScreenTest, aReferenceIsTakenWithACommaAndRefusedOutOfRange) {
    scene.reset();
    scene = std::make_unique<Scene>(R"(Item {
        width: 1280; height: 800
        TunerController { id: tuner }
        TunerPanel { id: panel; listener: tuner }
        Component.onCompleted: { Dialogs.host = this; Qt.callLater(panel.open) }
    })");
    giveTime(50);
    const auto type = [&](const char* text) {
        for (int tabs = 0;
             tabs < 20 && !scene->view().activeFocusItem()->inherits("QQuickTextField"); ++tabs) {
            QTest::keyClick(&scene->view(), Qt::Key_Tab);
        }
        scene->view().activeFocusItem()->setProperty("text", text);
        QTest::keyClick(&scene->view(), Qt::Key_Return);
    };
    type("441,5");
    EXPECT_EQ(TunerSettings::a4Hz(), 441.5);
    type("399");
    EXPECT_EQ(TunerSettings::a4Hz(), 441.5);
    EXPECT_FALSE(scene->view().activeFocusItem()->inherits("QQuickTextField")) << "the alert";
    QTest::keyClick(&scene->view(), Qt::Key_Return);
    EXPECT_EQ(scene->view().activeFocusItem()->property("text"), "399");
    const QQuickItem* const field = scene->view().activeFocusItem();
    QTest::keyClick(&scene->view(), Qt::Key_Tab);
    EXPECT_EQ(field->property("text"), "400.0");
    EXPECT_EQ(TunerSettings::a4Hz(), 441.5);
    TunerSettings().setA4Hz(440.0);
}

TEST_F(TunerScreenTest, aFaultCanBeReportedFromItsSettings) {
    scene.reset();
    scene = std::make_unique<Scene>(R"(Item {
        TunerController { id: tuner }
        TunerPanel { listener: tuner }
    })");
    const QSignalSpy collecting(&*controller.bugReporter, &BugReporter::collecting);
    QObject* const button = scene->root().findChild<QObject*>("report");
    ASSERT_TRUE(button);
    QMetaObject::invokeMethod(button, "clicked");
    EXPECT_EQ(collecting.count(), 1);
}
