#include "screens/help/startFailure.h"

#include <QGuiApplication>
#include <QQmlEngine>
#include <QQuickView>
#include <cstdio>

#include "app/desktop/QuitSignals.h"
#include "core/debugOutput.h"

int tellStartFailure(const std::string& reason) {
    debugOutput(__FILE__, __LINE__, "can't start: %s", reason.c_str());
    std::fprintf(stderr, "%s\n", reason.c_str());
    QQuickView window;
    window.setTitle("Voxari");
    window.setResizeMode(QQuickView::SizeRootObjectToView);
    window.setInitialProperties({{"reason", QString::fromStdString(reason)}});
    window.setSource(QUrl("qrc:/qt-project.org/imports/Voxari/StartFailure.qml"));
    QObject::connect(window.engine(), &QQmlEngine::quit, &window, &QWindow::close);
    const QuitSignals quit([&window] { window.close(); });
    window.show();
    QGuiApplication::setQuitOnLastWindowClosed(true);
    QGuiApplication::exec();
    return 1;
}
