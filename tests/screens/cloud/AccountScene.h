/*
 * Drives the main window by the texts on it, with the controllers on fake audio and the host set
 * to a service of its own. A test calls start() first: it starts the engine, then the card, and
 * builds the scene that the text helpers read. startWithoutWindow() leaves scene empty, so those
 * helpers can't be used after it alone. tap() waits for its text, while itemWith() looks once and
 * may return null.
 */
#pragma once

#include "app/MainController.h"
#include "app/cloud/AccountController.h"
#include "app/presets/PresetController.h"
#include "audio/FakeAudio.h"
#include "cloud/sharingSupport.h"
#include "engine/presets/PresetManager.h"
#include "screens/Scene.h"
#include "screens/findItem.h"

/// The whole window beside a real service, used by the texts that a player reads.
class AccountScene {
protected:
    AccountScene() { setHost(service.url); }
    ~AccountScene() {
        // The items go first, while the controllers and the service behind them are still there.
        scene.reset();
        service.stop();
        for (const char* key : {kCloudServiceHost, "Registration.EMail", "Cloud.ShowLoginAtStart",
                                "Registration.SignUp.FullName", "Cloud.ClearCredentialAtStart"}) {
            AppPreference::removeValueOf(key);
        }
    }

    void startWithoutWindow() {
        if (!app.start()) throw std::runtime_error("no engine");
    }
    void start(QSize size = {1280, 800}) {
        startWithoutWindow();
        m_card.emplace(m_audio);
        app.content.switchToId(kChainScreen);
        scene.emplace("MainScreen { anchors.fill: parent }", size);
    }

    /// The topmost item that shows this text.
    QQuickItem* itemWith(const QString& text) {
        return findTopmost(*scene->view().contentItem(), [&](const QQuickItem& item) {
            return item.property("text").toString() == text;
        });
    }
    bool comes(const QString& text) {
        return eventually([&] { return itemWith(text) != nullptr; });
    }
    bool goes(const QString& text) {
        return eventually([&] { return itemWith(text) == nullptr; });
    }
    void tap(const QString& text) {
        // A failed ASSERT ends tap() alone; the test goes on.
        ASSERT_TRUE(comes(text)) << text.toStdString();
        scene->view().grabWindow();  // lays everything out
        const QQuickItem& item = *itemWith(text);
        scene->tap(item.mapToScene(item.boundingRect().center()).toPoint());
    }
    /// A line break is Return.
    void type(const QByteArray& keys) {
        for (const char key : keys) QTest::keyClick(&scene->view(), key == '\n' ? '\r' : key);
    }

    BandService service;

private:
    std::shared_ptr<FakeAudio> m_audio = std::make_shared<FakeAudio>();

protected:
    // Stands after m_audio, which it is given, as members are built in the order of their
    // declaration.
    MainController app{m_audio};
    std::optional<Scene> scene;

private:
    std::optional<RunningCard> m_card;
};
