/*
 * Keeps one list of observers per name, made at the first use by either side, so a post that
 * nobody observes simply calls no one.
 */
#include "core/events/notifications.h"

#include <map>

namespace {

Observers<Notification>& observersOf(const std::string& name) {
    static std::map<std::string, Observers<Notification>> hub;
    return hub[name];
}

}  // namespace

Registration observeNotification(const std::string& name,
                                 std::function<void(const Notification&)> callback) {
    return observersOf(name).add(std::move(callback));
}

void postNotification(const Notification& news) { observersOf(news.name).call(news); }
