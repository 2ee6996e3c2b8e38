#pragma once

#include <QDBusPendingCallWatcher>

#include <memory>

/// Asks the desktop not to dim or lock the screen for as long as this lives: a player's hands are
/// on the guitar. Nothing happens where there is no desktop to ask.
class KeepAwake {
public:
    KeepAwake();
    ~KeepAwake();

private:
    QDBusPendingCallWatcher m_request;
};
