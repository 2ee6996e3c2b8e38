#include <QDir>
#include <QGuiApplication>
#include <cstdlib>

#include "app/DspBuildInfo.h"
#include "app/MainController.h"
#include "app/chain/SoundFlowController.h"
#include "app/desktop/FileLogger.h"
#include "app/desktop/LostDisplay.h"
#include "app/desktop/QuitSignals.h"
#include "app/desktop/SingleInstance.h"
#include "app/help/tutorial.h"
#include "audio/devices/deviceThreads.h"
#include "core/SettingsFile.h"
#include "core/files.h"
#include "core/standardOutput.h"
#include "screens/help/QKIntroView.h"
#include "screens/help/startFailure.h"
#include "screens/keyboard/TouchKeyboard.h"
#include "screens/main/MainWindow.h"
#include "screens/main/chooseRenderer.h"
#include "screens/main/scaleForFingers.h"
#include "screens/packs/PackEffects.h"

namespace {

/// File names and addresses, from the command line or the desktop. A second start has a working
/// folder of its own, so they are made absolute before they are handed on.
QStringList toOpen() {
    QStringList urls;
    for (const QString& text : QCoreApplication::arguments().mid(1)) {
        urls += QUrl::fromUserInput(text, QDir::currentPath(), QUrl::AssumeLocalFile).toString();
    }
    return urls;
}

void open(const QStringList& urls) {
    for (const QString& url : urls) mainController().launchUrls.open(QUrl(url));
}

int run(int argc, char** argv) {
    const BackgroundOutput output;
    TouchKeyboard::chooseInputMethod();
    QGuiApplication application(argc, argv);
    scaleForFingers(argv);
    chooseRenderer();
    QGuiApplication::setApplicationName("voxari");
    QGuiApplication::setApplicationDisplayName("Voxari");
    QGuiApplication::setDesktopFileName("voxari");
    QGuiApplication::setQuitOnLastWindowClosed(false);  // closing it fades out first

    SingleInstance instance;
    if (instance.handOver(toOpen())) return 0;

    QuitSignals::catchThem();
    for (const auto& folder : {docPath(), configPath(), statePath(), cachePath()}) {
        removeUnfinishedFiles(folder);
    }
    DebugOutputManager::global().AddHandler(&FileLogger::sharedInstance());
    const std::string tutorial = dueTutorial();
    recordBuildInfo();
    MainController controller;
    if (const auto started = controller.start(); !started) return tellStartFailure(started.error());
    const PackEffects packs(controller.engine.chain().Manager());
    QKIntroView::sharedView().showTutorialView(tutorial);
    MainWindow window;
    controller.chain->restoreStatus();
    const LostDisplay lost([&controller] { controller.close(); });
    const QuitSignals quit([&window] { window.close(); });
    open(toOpen());
    instance.listen([&window](const QStringList& urls) {
        open(urls);
        window.raise();
        window.requestActivate();
    });
    QObject::connect(&window, &QWindow::visibleChanged, [&instance](bool visible) {
        if (!visible) instance.giveWay();  // closed; the sound still fades
    });
    return QGuiApplication::exec();
}

}  // namespace

int main(int argc, char** argv) {
    const int status = run(argc, argv);
    if (awaitDeviceJobs({})) return status;
    // A sound server hangs. Its library, which is still in use, must not be taken down.
    (void)AppPreference::file().flush();
    (void)secretSettings().flush();
    std::_Exit(status);
}
