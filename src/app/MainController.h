#pragma once

#include <QTimer>

#include <memory>
#include <optional>

#include "app/AppParts.h"
#include "app/ContentSwitcher.h"
#include "app/LaunchUrls.h"
#include "app/MainEvents.h"
#include "app/OutputVolume.h"
#include "app/PeriodicTick.h"
#include "app/PracticeTools.h"
#include "app/desktop/KeepAwake.h"
#include "app/services/PushMessages.h"
#include "app/settings/settingsMenu.h"

// Only named here: nearly every screen includes this header, and should not be compiled again when
// one of these changes.
class AccountController;
class BugReporter;
class DropboxManager;
class ExternalControl;
class PackExchange;
class PresetController;
class RecorderController;
class SamplerController;
class Sharing;
class SoundFlowController;
class UsageWatcher;
class VrillController;
struct Cloud;

/// What the whole application shares: the sound, and which screen is shown. There is one, made
/// before the first screen; anyone on the main thread reaches it as mainController().
class MainController {
public:
    explicit MainController(std::shared_ptr<AudioSystem> system = systemAudio());
    ~MainController();
    MainController(const MainController&) = delete;
    MainController& operator=(const MainController&) = delete;

    /// Builds the chain and looks for a sound card; the sound begins as soon as there is one.
    Result<void> start();

    // The window was minimised, or is back.
    void enterBackground();
    void becomeActive();
    /// Before anything that sounds or shows is destroyed: fades out and saves.
    void close();

    /// For the tools, once started.
    AppParts parts();

    AudioEngine engine;
    OutputVolume volume{engine};
    PeriodicTick tick{engine};
    ContentSwitcher content;
    LaunchUrls launchUrls{content};
    AnalyticsService usage;
    PushMessages push{usage};
    /// What the rows of all panes of settings do; a tool adds its own.
    SettingsCode settings = settingsMenu(engine, tick);

    // Once started. Whatever must work before its screen was shown has its place here.
    std::optional<PracticeTools> practice;
    std::unique_ptr<SoundFlowController> chain;
    std::unique_ptr<PresetController> presets;
    std::unique_ptr<PackExchange> packs;
    std::unique_ptr<BugReporter> bugReporter;
    std::unique_ptr<VrillController> song;
    std::unique_ptr<SamplerController> looper;
    std::unique_ptr<RecorderController> tracks;
    std::unique_ptr<Cloud> cloud;
    std::unique_ptr<AccountController> account;
    std::unique_ptr<Sharing> sharing;
    std::unique_ptr<DropboxManager> backup;
    std::unique_ptr<ExternalControl> control;  // after all that have events

    /// The window is about to be minimised or closed: what isn't saved yet must be.
    Observers<> leaving;
    /// The program closes, and the last block has been played: what records must end now.
    Observers<> stopped;

private:
    void startChain();
    void startPacks();
    void startServices();
    void activateServices();
    void save();

    MainEvents m_events{volume, content};
    Registration m_chainSaving;
    Registration m_presetRequests;
    Registration m_otherPrograms;
    std::unique_ptr<UsageWatcher> m_usageWatcher;
    QTimer m_timer;
    std::optional<KeepAwake> m_awake;
};

MainController& mainController();
