// Shows all controls and faces.
// gallery [--page Controls] [--size 1280x800] [--tap 283,157 ...] [--press 283,157 ...] [--save
// file.png]
#include <QCommandLineParser>
#include <QGuiApplication>
#include <QQmlEngine>
#include <QQuickView>
#include <QTest>
#include <QTimer>

namespace {
/// Puts a finger on each of the places, given as "x,y", and leaves it there.
void press(QWindow& window, const QStringList& places, bool tap = false) {
    static QPointingDevice* const screen = QTest::createTouchDevice();
    auto touch = QTest::touchEvent(&window, screen);
    for (int finger = 0; finger < places.size(); ++finger) {
        const QStringList at = places[finger].split(',');
        const QPoint point(at.value(0).toInt(), at.value(1).toInt());
        touch.press(finger, point, &window);
        if (tap) touch.commit(), touch.release(finger, point, &window);
    }
}
}  // namespace

int main(int argc, char** argv) {
    QGuiApplication application(argc, argv);
    QCommandLineParser options;
    options.addHelpOption();
    options.addOptions({{"page", "Controls, Faces...", "name", "Controls"},
                        {"size", "Of the window.", "WxH", "1280x800"},
                        {"tap", "A short touch there; may be repeated.", "x,y"},
                        {"press", "A finger there; may be repeated.", "x,y"},
                        {"save", "Write a picture of the page and end.", "file"}});
    options.process(application);

    const QStringList size = options.value("size").split('x');
    QQuickView view;
    view.setResizeMode(QQuickView::SizeRootObjectToView);
    view.resize(size.value(0).toInt(), size.value(1).toInt());
    view.setSource(QUrl("qrc:/gallery/" + options.value("page") + ".qml"));
    if (view.status() != QQuickView::Ready) return 1;
    view.show();
    view.requestActivate();
    QTimer::singleShot(150, &view, [&] { press(view, options.values("tap"), true); });
    QTimer::singleShot(300, &view, [&] { press(view, options.values("press")); });
    if (options.isSet("save")) {
        QTimer::singleShot(700, &view, [&] {
            application.exit(view.grabWindow().save(options.value("save")) ? 0 : 1);
        });
    }
    return application.exec();
}
