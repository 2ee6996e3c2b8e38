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

bool isDrawnInSoftware() {
    const QByteArray chosen = qgetenv("QT_QUICK_BACKEND");
    if (!chosen.isEmpty()) return chosen == "software";
    return qEnvironmentVariableIsEmpty("QSG_RHI_BACKEND") && !hasGraphicsCard();
}

void chooseRenderer() {
    if (isDrawnInSoftware()) QQuickWindow::setGraphicsApi(QSGRendererInterface::Software);
}
