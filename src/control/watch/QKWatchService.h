#pragma once

#include "control/watch/WatchServer.h"

/// Hands each request of the watch to the handler of its group and command id. The tools that can
/// be controlled add theirs. Main thread.
class QKWatchService {
public:
    /// The ack gives the reply the request's group.
    void add(const std::string& group, const std::string& cmdID, WatchServer::Handler handler) {
        m_handlers[{group, cmdID}] = std::move(handler);
    }
    /// What nobody handles gets no reply.
    void handleIncomingRequest(const WatchCommand& request, const WatchServer::Ack& ack) const {
        if (request.groupName == "GROUP_BASE") return ack({});
        const auto found = m_handlers.find({request.groupName, request.cmdID});
        if (found == m_handlers.end()) return;
        found->second(request, [&](WatchCommand reply) {
            reply.groupName = request.groupName;
            ack(reply);
        });
    }

private:
    std::map<std::pair<std::string, std::string>, WatchServer::Handler> m_handlers;
};
