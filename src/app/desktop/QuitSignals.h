#pragma once

#include <QSocketNotifier>
#include <functional>

/// Calls back on the main thread when the program is asked to end from outside: by the end of the
/// desktop session, Ctrl+C or kill. There is one.
class QuitSignals {
public:
    /// Early in the start: a signal that comes before there is a QuitSignals waits for it.
    static void catchThem();

    explicit QuitSignals(std::function<void()> onQuit);

private:
    QSocketNotifier m_notifier;
};
