#pragma once

#include <QFile>
#include <QLocalServer>
#include <QLocalSocket>
#include <QStringList>
#include <functional>

#include "core/Result.h"
#include "core/formats/json.h"

/// Two of this program would fight over the sound card, and write over each other's takes. The
/// second one that has the same data folder hands over what it was to open, and ends.
class SingleInstance {
public:
    SingleInstance();

    /// False when this one is the program, until it is destroyed. True when another one is; that
    /// has got the arguments if it can be reached. Waits for one that is still starting, or ending.
    bool handOver(const QStringList& arguments);
    /// After a hand-over: fails if whoever sits here can't see the other one's window.
    Result<void> findWindow() const;
    /// After a hand-over: waits until the other one has done what was asked.
    Result<void> awaitOutcome();
    /// Calls back with the arguments of everyone who comes later, and tells them the outcome.
    void listen(std::function<Result<void>(const QStringList&)> onArguments);
    /// This one is about to end: the next waits for that, and starts for itself.
    void giveWay() { m_server.close(); }

private:
    bool takeLock();
    bool isOnThisComputer() const;
    bool send(const QStringList& arguments);

    const Json::Value m_self;
    Json::Value m_owner;  // of the data folder
    QFile m_lock;
    QLocalServer m_server;
    QLocalSocket m_toOther;
    bool m_isReached = false;
};
