#include "screens/main/News.h"

#include "app/MainController.h"

namespace {

using namespace std::chrono_literals;

constexpr auto kTime = 10s;  // for two lines, read while playing

}  // namespace

News::News(QObject* parent) : QObject(parent) {
    m_observer = m_news.changed.add([this] { show(); });
    m_time.setSingleShot(true);
    connect(&m_time, &QTimer::timeout, this, [this] {
        const bool isSeen = !mainController().engine.audioIO().isInBackground();
        isSeen ? m_news.next() : m_time.start(kTime);
    });
    show();
}

void News::show() {
    m_news.line().empty() ? m_time.stop() : m_time.start(kTime);
    emit changed();
}
