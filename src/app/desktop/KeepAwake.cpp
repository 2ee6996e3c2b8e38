/*
 * Holds back the screen saver over the session bus for the life of the object. The constructor
 * sends the request without waiting, and the destructor hands back the cookie from the reply.
 */
#include "app/desktop/KeepAwake.h"

#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusPendingReply>

namespace {

QDBusPendingCall call(const QString& method, const QVariantList& arguments) {
    QDBusMessage message = QDBusMessage::createMethodCall("org.freedesktop.ScreenSaver",
                                                          "/org/freedesktop/ScreenSaver",
                                                          "org.freedesktop.ScreenSaver", method);
    message.setArguments(arguments);
    return QDBusConnection::sessionBus().asyncCall(message);
}

}  // namespace

KeepAwake::KeepAwake() : m_request(call("Inhibit", {"Voxari", "A guitar is being played"})) {}

KeepAwake::~KeepAwake() {
    const QDBusPendingReply<uint> cookie = m_request;
    // isFinished() comes first: value() would block until a reply arrives.
    if (cookie.isFinished() && !cookie.isError()) call("UnInhibit", {cookie.value()});
}
