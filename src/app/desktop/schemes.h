#pragma once

#include <QString>
#include <functional>

class QObject;

/// Whether the desktop names a program for addresses of this scheme, such as "mailto". Asking takes
/// a tenth of a second or more, so the answer comes later, on the main thread, and only while
/// `context` lives.
void askCanOpenScheme(const QString& scheme, QObject* context, std::function<void(bool)> answer);
