#include "app/desktop/QuitSignals.h"

#include <sys/eventfd.h>
#include <unistd.h>

#include <csignal>

namespace {

/// A signal handler may do little more than write to it.
int news() {
    static const int descriptor = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
    return descriptor;
}

}  // namespace

QuitSignals::QuitSignals(std::function<void()> onQuit) : m_notifier(news(), QSocketNotifier::Read) {
    QObject::connect(&m_notifier, &QSocketNotifier::activated, [this, onQuit = std::move(onQuit)] {
        m_notifier.setEnabled(false);
        onQuit();
    });
    catchThem();
}

void QuitSignals::catchThem() {
    news();  // made here, and not in the handler
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) {
        std::signal(signal, [](int) { eventfd_write(news(), 1); });
    }
}
