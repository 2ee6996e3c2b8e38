#pragma once

#include <QLocalServer>
#include <QStringList>
#include <functional>

/// Two of this program would fight over the sound card. The second one started in a desktop session
/// hands over what it was to open, and ends.
class SingleInstance {
public:
    SingleInstance();

    /// True when another one is running; it has got the arguments.
    bool handOver(const QStringList& arguments) const;
    /// Calls back with the arguments of everyone who comes later.
    void listen(std::function<void(const QStringList&)> onArguments);
    /// This one is about to end: the next starts for itself.
    void giveWay() { m_server.close(); }

private:
    const QString m_name;
    QLocalServer m_server;
};
