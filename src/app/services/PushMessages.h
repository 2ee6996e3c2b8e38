#pragma once

#include <QUrl>

#include "app/services/OutsideServices.h"
#include "core/events/Observers.h"

struct PushMessage {
    std::string title;
    std::string content;
    Json::Value additionalData;  // may hold "url" and "index"
};

/// Shows the messages from the makers that the player opens, and where they lead.
class PushMessages {
public:
    explicit PushMessages(AnalyticsService& usage) : m_usage(usage) {}

    /// For whoever brings messages. Asks whoever shows dialogs to show it, and remembers how far
    /// the player has read.
    void show(const PushMessage& message);
    /// The player has closed the dialog, by "View" or without. "View" opens the link.
    void answer(const PushMessage& message, bool isView);
    /// The web page that the message leads to; invalid without one.
    static QUrl linkOf(const PushMessage& message);

    Observers<PushMessage> shown;

private:
    void log(const char* event, const PushMessage& message) {
        m_usage.logEvent(event, message.additionalData, "Push");
    }

    AnalyticsService& m_usage;
};
