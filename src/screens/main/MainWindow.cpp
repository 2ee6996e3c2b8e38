#include "screens/main/MainWindow.h"

#include <QCoreApplication>
#include <QIcon>
#include <QPainter>
#include <QQuickStyle>
#include <QScreen>
#include <QTimer>

#include "app/MainController.h"
#include "screens/help/QKIntroView.h"
#include "screens/theme/palette.h"
#include "screens/theme/pickShape.h"
#include "screens/tuner/TunerController.h"

namespace {

/// The pick, for the list of windows.
QIcon pickIcon() {
    QPixmap picture(128, 128);
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(palette::stage));
    painter.drawRoundedRect(picture.rect(), 28, 28);
    painter.fillPath(pickAt({64, 64}, 84, 180), QColor(palette::light));
    return picture;
}

}  // namespace

MainWindow::MainWindow() : m_covered(mainController().content.current().id) {
    QQuickStyle::setStyle("Basic");  // for the toolkit's file dialog: large enough for fingers
    setTitle("Voxari");
    setIcon(pickIcon());
    setColor(palette::stage);
    setResizeMode(SizeRootObjectToView);
    connect(this, &QWindow::windowStateChanged, this, &MainWindow::followState);
    m_screens = mainController().content.changed.add([this] { uncoverScreen(); });
    m_tuner = observeNotification(kTunerListens, [this](const Notification& news) {
        if (!news.info.asBool()) return m_aside.reset();
        if (!m_aside) m_aside.emplace(*this);
    });
    setSource(QUrl("qrc:/qt-project.org/imports/Voxari/MainScreen.qml"));
    fitScreen();
    requestActivate();  // a stage box without a desktop gives no window the keys
}

/// A tablet's or a stage box's small screen is used as a whole.
void MainWindow::fitScreen() {
    const QSize room = screen()->availableSize();
    const QSize wish(1280, 800);
    // A window's frame takes its part of a small screen.
    setMinimumSize(QSize(800, 440).boundedTo(room - QSize(20, 60)));
    if (room.width() <= wish.width() || room.height() <= wish.height()) {
        resize(room);
        return showMaximized();
    }
    resize(wish);
    show();
}

/// Out of full size, a window has the size from the start, and its frame comes on top.
void MainWindow::fitFrame() {
    if (windowStates() != Qt::WindowNoState) return;
    resize(size().boundedTo(screen()->availableSize().shrunkBy(frameMargins())));
}

/// A foot switch, or a file from outside, leads to another screen whatever is open above it. The
/// tuner only moves it aside, until it closes.
void MainWindow::uncoverScreen() {
    const int id = mainController().content.current().id;
    if (id == kTunerScreen) return QKIntroView::sharedView().stopIntro();
    if (std::exchange(m_covered, id) != id) m_aside.reset();
    closePopups(*this);
}

void MainWindow::bringUp() {
    setWindowStates(windowStates() & ~Qt::WindowMinimized);
    raise();
    requestActivate();
}

/// Losing the focus changes nothing: players look at a tab or a video while they play.
void MainWindow::followState(Qt::WindowState state) {
    constexpr int kFrameMs = 200;  // until the window manager has drawn it
    QTimer::singleShot(kFrameMs, this, &MainWindow::fitFrame);
    const bool minimised = state == Qt::WindowMinimized;
    if (minimised == m_minimised) return;
    m_minimised = minimised;
    minimised ? mainController().enterBackground() : mainController().becomeActive();
}

void MainWindow::closeEvent(QCloseEvent*) {
    hide();  // at once; the sound takes a second to fade
    mainController().close();
    QCoreApplication::quit();
}
