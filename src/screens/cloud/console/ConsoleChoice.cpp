/*
 * Decides whether Cloud can be shown as web pages. prepare() must run before the application
 * object is created, as Qt accepts the shared contexts only then; the attribute also serves as the
 * record of that choice, so a later change of the setting needs a restart.
 */
#include "screens/cloud/console/ConsoleChoice.h"

#include <unistd.h>

#include <QCoreApplication>
#include <QFile>
#include <QQmlEngine>

#include "core/AppPreference.h"

namespace {

bool isPrepared() { return QCoreApplication::testAttribute(Qt::AA_ShareOpenGLContexts); }

bool hasModule(const QQmlEngine& engine, const QString& name) {
    return std::ranges::any_of(engine.importPathList(), [&name](const QString& folder) {
        return QFile::exists(folder + '/' + name + "/qmldir");
    });
}

}  // namespace

void ConsoleChoice::prepare() {
    if (AppPreference::peekBool("Cloud.WebConsole")) {
        QCoreApplication::setAttribute(Qt::AA_ShareOpenGLContexts);
    }
}

// Both are asked, since obstacle() is also empty when web pages weren't chosen.
bool ConsoleChoice::isOn() const { return isPrepared() && obstacle().isEmpty(); }

QString ConsoleChoice::obstacle() const {
    if (!isPrepared()) return {};
    // WebEngine would end the whole process.
    if (geteuid() == 0 && !qEnvironmentVariableIsSet("QTWEBENGINE_DISABLE_SANDBOX")) {
        return "Cloud can't be shown as web pages while Voxari runs as root.";
    }
    // The engine exists only for an object that was created by QML.
    const QQmlEngine& engine = *qmlEngine(this);
    if (hasModule(engine, "QtWebEngine") && hasModule(engine, "QtWebChannel")) return {};
    return "Cloud can't be shown as web pages: the packages qml6-module-qtwebengine and "
           "qml6-module-qtwebchannel are missing.";
}
