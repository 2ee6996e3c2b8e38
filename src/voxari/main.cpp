#include <QGuiApplication>
#include <cstdio>
#include <cstdlib>

#include "app/DspBuildInfo.h"
#include "app/MainController.h"
#include "app/chain/SoundFlowController.h"
#include "app/chain/audiobusState.h"
#include "app/control/ExternalControl.h"
#include "app/desktop/CommandLine.h"
#include "app/desktop/FileLogger.h"
#include "app/desktop/LostDisplay.h"
#include "app/desktop/QuitSignals.h"
#include "app/desktop/SingleInstance.h"
#include "app/desktop/sessionBus.h"
#include "app/help/tutorial.h"
#include "core/SettingsFile.h"
#include "core/files/files.h"
#include "core/standardOutput.h"
#include "core/threads/deviceThreads.h"
#include "engine/presets/PresetEntry.h"
#include "screens/cloud/console/ConsoleChoice.h"
#include "screens/help/QKIntroView.h"
#include "screens/help/startFailure.h"
#include "screens/keyboard/TouchKeyboard.h"
#include "screens/main/MainWindow.h"
#include "screens/main/chooseRenderer.h"
#include "screens/main/scaleForFingers.h"
#include "screens/packs/PackFaces.h"

namespace {

/// The program's status.
int report(const Result<void>& outcome) {
    if (!outcome) std::fprintf(stderr, "voxari: %s\n", outcome.error().c_str());
    return outcome ? 0 : 1;
}

int printUsage(const Result<CommandLine>& line) {
    if (!line) report(Failure{line.error()});
    std::fputs(CommandLine::kUsage, line ? stdout : stderr);
    return line ? 0 : 2;
}

Result<void> fulfil(const CommandLine& line) {
    for (const QString& url : line.urls) mainController().launchUrls.open(QUrl(url));
    if (!line.saveState.isEmpty()) {
        if (auto saved = saveStateFile(line.saveState.toStdString(), mainController().parts());
            !saved)
            return saved;
    }
    if (line.loadState.isEmpty()) return {};
    const auto state = readStateFile(line.loadState.toStdString());
    return state ? loadStateFromAudiobusStateDictionary(*state, mainController().parts())
                 : Failure{state.error()};
}

/// A state that lacks effects here plays without them, and whoever loaded it is told.
Result<void> checkWhole(const CommandLine& line) {
    SoundFlowController& chain = soundFlowController();
    const auto wanted = presetElements(chain.currentPreset());
    if (line.loadState.isEmpty() || std::ssize(wanted) == chain.model().Fxs().Count()) return {};
    return Failure{"Effects of this state are missing here. The rest of it plays."};
}

/// What makes no sense while no program runs.
Result<void> checkFirstStart(const CommandLine& line) {
    if (!line.saveState.isEmpty())
        return Failure{"No program is running whose state could be saved."};
    if (line.loadState.isEmpty()) return {};
    const auto state = readStateFile(line.loadState.toStdString());
    return state ? Result<void>() : Failure{state.error()};
}

/// What Qt says while it looks for a display concerns those that it passes over. Without any it
/// would abort, and advise to install the program again.
void followSearch(QtMsgType type, const QMessageLogContext&, const QString&) {
    if (type != QtFatalMsg) return;
    std::fputs("voxari: There is no display here. Start it on a desktop.\n", stderr);
    std::_Exit(1);
}

int run(const CommandLine& line, int argc, char** argv) {
    admitMissingBus();
    const BackgroundOutput output;
    TouchKeyboard::chooseInputMethod();
    ConsoleChoice::prepare();
    // X11 first, also by XWayland: a window of Wayland's isn't told that it is minimised.
    if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM")) {
        const bool hasWayland = qEnvironmentVariableIsSet("WAYLAND_DISPLAY");
        qputenv("QT_QPA_PLATFORM", hasWayland ? "xcb;wayland" : "xcb");
        qInstallMessageHandler(followSearch);
    }
    QGuiApplication application(argc, argv);
    qInstallMessageHandler(nullptr);
    scaleForFingers(argv);
    chooseRenderer();
    QGuiApplication::setApplicationName("voxari");
    QGuiApplication::setApplicationDisplayName("Voxari");
    QGuiApplication::setDesktopFileName("voxari");
    QGuiApplication::setQuitOnLastWindowClosed(false);  // closing it fades out first

    SingleInstance instance;
    if (instance.handOver(line.words())) {
        if (line.isAboutState()) return report(instance.awaitOutcome());
        if (const auto seen = instance.findWindow(); !seen) return tellStartFailure(seen.error());
        std::fputs(
            "Voxari is open already: look for its window. After an update, close it first.\n",
            stderr);
        return 0;
    }
    if (const auto possible = checkFirstStart(line); !possible) return report(possible);

    QuitSignals::catchThem();
    const auto pasteboards = docPath().parent_path() / "pasteboards";
    for (const auto& folder : {docPath(), pasteboards, configPath(), statePath(), cachePath()}) {
        removeDrafts(folder);
    }
    DebugOutputManager::global().AddHandler(&FileLogger::sharedInstance());
    const std::string tutorial = dueTutorial();
    recordBuildInfo();
    MainController controller;
    if (const auto started = controller.start(); !started) return tellStartFailure(started.error());
    const PackFaces faces;
    QKIntroView::sharedView().showTutorialView(tutorial);
    MainWindow window;
    controller.chain->restoreStatus();
    controller.control->open();
    const LostDisplay lost([&controller] { controller.close(); });
    const QuitSignals quit([&window] { window.close(); });
    if (const auto fulfilled = fulfil(line); !fulfilled) {
        controller.close();
        return report(fulfilled);
    }
    report(checkWhole(line));
    instance.listen([&window](const QStringList& words) -> Result<void> {
        const auto asked = CommandLine::parse(words);
        if (!asked) return Failure{asked.error()};
        if (!asked->isAboutState()) window.bringUp();
        const auto fulfilled = fulfil(*asked);
        return fulfilled ? checkWhole(*asked) : fulfilled;
    });
    QObject::connect(&window, &QWindow::visibleChanged, [&instance](bool visible) {
        if (!visible) instance.giveWay();  // closed; the sound still fades
    });
    return QGuiApplication::exec();
}

}  // namespace

int main(int argc, char** argv) {
    makeFilesAsOwnerOfHome();
    const auto line = CommandLine::parse(QStringList(argv + 1, argv + argc));
    if (!line || line->wantsHelp) return printUsage(line);
    const int status = run(*line, argc, argv);
    if (awaitDeviceJobs()) return status;
    // A sound server hangs. Its library, which is still in use, must not be taken down.
    (void)AppPreference::file().flush();
    (void)secretSettings().flush();
    std::_Exit(status);
}
