/*
 * Builds the program around a fake sound card and gives tests the words to work it: find a text,
 * tap it, fire an event. A tap looks up the topmost item with the text, takes its middle in the
 * scene and touches there, so it meets what a player would meet. Settings that the tests change
 * are removed before and after each one, which keeps them independent of their order.
 */
#pragma once

#include "app/MainController.h"
#include "app/control/ExternalControl.h"
#include "app/presets/PresetController.h"
#include "audio/FakeAudio.h"
#include "core/events/EventManager.h"
#include "screens/Scene.h"
#include "screens/findItem.h"
#include "support/UsageLog.h"

/// The whole application in its smallest window, with the factory's presets and default scenes,
/// worked by the texts that the player reads.
class StageTest : public UsageLogTest {
protected:
    void SetUp() override {
        // Has to come before start(), so that the controller begins without what an earlier run
        // has left.
        forget();
        switchOn();
        ASSERT_TRUE(controller.start());
        controller.content.switchToId(kChainScreen);
        scene.emplace("MainScreen { anchors.fill: parent }", QSize(800, 480));
        controller.presets->setBank("Factory", controller.presets->tab());
        // Gives the tests a common beginning: preset 0 of the factory's bank, which the stage
        // calls 1A.
        controller.presets->play(0);
    }
    void TearDown() override { forget(); }

    // Tells how things are at this moment and doesn't wait; for what comes later, wrap it in
    // qWaitFor.
    bool shows(const QString& text) { return itemWith(text); }
    QPoint placeOf(const QString& text) {
        giveTime(30);  // rows and columns are laid out with the next frame
        const QQuickItem* item = itemWith(text);
        // The exception fails this one test with the missing text, where a null item would end the
        // whole program.
        if (!item) throw std::runtime_error("nothing reads " + text.toStdString());
        return item->mapToScene(item->boundingRect().center()).toPoint();
    }
    void tap(const QString& text) { scene->tap(placeOf(text)); }
    static void fire(const char* descriptor) {
        EventManager::sharedInstance().fireEventDescriptor(descriptor);
    }
    AccessoryManager& accessories() { return controller.control->accessories; }

    /// Of a sentence the beginning is enough.
    const QQuickItem* itemWith(const QString& text) {
        return findTopmost(*scene->view().contentItem(), [&](const QQuickItem& item) {
            const QString its = item.property("text").toString();
            // Up to 12 characters the text must match entirely, so "Mute" doesn't find "Muted".
            // Longer ones may be cut short, which serves for sentences.
            return its == text || (text.size() > 12 && its.startsWith(text));
        });
    }

    std::shared_ptr<FakeAudio> audio = std::make_shared<FakeAudio>();

private:
    static void forget() {
        std::filesystem::remove_all(docPath() / "Accessory");
        std::filesystem::remove(libPath() / "MidiDescriptor.json");
        for (const char* key : {"Midi.Enabled", "Main.AirTurnEnable", "Midi.channelSetting",
                                "Accessory.Stompbox.SceneIndex"})
            AppPreference::removeValueOf(key);
    }

    // Stands between audio and the controller on purpose: members are built in this order and
    // destroyed in reverse, so the scene goes first, then the controller, then this.
    const RunningCard m_card{audio};

protected:
    MainController controller{audio};
    std::optional<Scene> scene;
};
