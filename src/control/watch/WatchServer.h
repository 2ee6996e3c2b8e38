#pragma once

#include <filesystem>
#include <functional>
#include <map>

#include "control/watch/WatchCommand.h"

/// The Unix socket on which a watch, or any program of the same user, sends its requests. A frame
/// is a big-endian length of 32 bits and a binary property list. Nothing here waits. Main thread.
class WatchServer {
public:
    using Ack = std::function<void(const WatchCommand&)>;
    /// Calls the ack at most once, before it returns.
    using Handler = std::function<void(const WatchCommand&, const Ack&)>;

    explicit WatchServer(Handler handler);
    ~WatchServer();
    WatchServer(const WatchServer&) = delete;
    WatchServer& operator=(const WatchServer&) = delete;

    static std::filesystem::path usualPath();
    Result<void> listen(const std::filesystem::path& path);
    /// Becomes readable when serve() has something to do.
    int wakeFd() const { return m_poll; }
    void serve();
    /// {"MESSAGE": message}, to all who are connected.
    void tellAll(const std::string& message);

private:
    void watch(int socket) const;
    void accept();
    bool read(int client);

    const Handler m_handler;
    const int m_poll;
    int m_listener = -1;
    std::map<int, std::string> m_clients;  // with the frame that each has begun
};
