/*
 * Gives D-Bus messages an owner that releases them, and asks questions while the calling thread
 * blocks; a null question or an error reply gives null.
 */
#pragma once

#include <dbus/dbus.h>

#include <memory>

#include "core/Free.h"

using BusMessage = std::unique_ptr<DBusMessage, Free<dbus_message_unref>>;

/// Null without an answer in half a second.
inline BusMessage askBus(DBusConnection* bus, const BusMessage& question) {
    constexpr int kAnswerMs = 500;
    return BusMessage(question ? dbus_connection_send_with_reply_and_block(bus, question.get(),
                                                                           kAnswerMs, nullptr)
                               : nullptr);
}
