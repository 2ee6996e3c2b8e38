#include "screens/main/chooseRenderer.h"

#include <QDir>
#include <QQuickWindow>

/// A plain frame buffer has a "card" below dri too, but no render node. Some makers' drivers have
/// device files of their own.
bool hasGraphicsCard(const std::filesystem::path& devices) {
    const auto holds = [](const std::filesystem::path& folder, const QStringList& names) {
        return !QDir(folder).entryList(names, QDir::System | QDir::Files).isEmpty();
    };
    return holds(devices / "dri", {"renderD*"}) ||
           holds(devices, {"nvidia0", "mali*", "galcore", "dxg"});
}

void chooseRenderer() {
    if (!qEnvironmentVariableIsEmpty("QT_QUICK_BACKEND")) return;
    if (!qEnvironmentVariableIsEmpty("QSG_RHI_BACKEND") || hasGraphicsCard()) return;
    QQuickWindow::setGraphicsApi(QSGRendererInterface::Software);
}
