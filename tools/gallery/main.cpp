// Shows all controls and faces. gallery [--page Controls] [--size 1280x800] [--save file.png]
#include <QCommandLineParser>
#include <QGuiApplication>
#include <QQmlEngine>
#include <QQuickView>
#include <QTimer>

int main(int argc, char** argv) {
    QGuiApplication application(argc, argv);
    QCommandLineParser options;
    options.addHelpOption();
    options.addOptions({{"page", "Controls, Faces...", "name", "Controls"},
                        {"size", "Of the window.", "WxH", "1280x800"},
                        {"save", "Write a picture of the page and end.", "file"}});
    options.process(application);

    // "1280x800" becomes 1280 wide and 800 high; a part that is missing or not a number becomes 0.
    const QStringList size = options.value("size").split('x');
    QQuickView view;
    view.setResizeMode(QQuickView::SizeRootObjectToView);
    view.resize(size.value(0).toInt(), size.value(1).toInt());
    view.setSource(QUrl("qrc:/gallery/" + options.value("page") + ".qml"));
    // Pages from qrc load at once, so the status is final here, and an unknown page name ends the
    // program with 1.
    if (view.status() != QQuickView::Ready) return 1;
    view.show();
    view.requestActivate();
    if (options.isSet("save")) {
        // The page has 400 ms in the event loop to draw itself before the picture is taken.
        QTimer::singleShot(400, &view, [&] {
            application.exit(view.grabWindow().save(options.value("save")) ? 0 : 1);
        });
    }
    return application.exec();
}
