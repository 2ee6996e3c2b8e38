#pragma once

#include <QFile>
#include <QLocalServer>
#include <QStringList>
#include <functional>

/// Two of this program would fight over the sound card. The second one started in a desktop session
/// hands over what it was to open, and ends.
class SingleInstance {
public:
    SingleInstance();

    /// False when this one is the program, until it is destroyed. True when another one is; that
    /// has got the arguments. Waits for one that is still starting, or ending.
    bool handOver(const QStringList& arguments);
    /// Calls back with the arguments of everyone who comes later.
    void listen(std::function<void(const QStringList&)> onArguments);
    /// This one is about to end: the next waits for that, and starts for itself.
    void giveWay() { m_server.close(); }

private:
    bool takeLock();
    bool send(const QStringList& arguments) const;

    const QString m_name;
    QFile m_lock;
    QLocalServer m_server;
};
