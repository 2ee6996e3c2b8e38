/*
 * Serves watch connections on a local stream socket, where each message is a property list behind
 * a length of four bytes. After listen(), the owner calls serve() whenever the epoll descriptor
 * has events; it accepts clients, gathers their bytes and gives each complete request to the
 * handler, with a function for the reply. Nothing here waits, as all sockets are non-blocking.
 * Clients are kept by descriptor, each with the bytes of a frame that has only partly arrived.
 */
#include "control/watch/WatchServer.h"

#include <arpa/inet.h>
#include <sys/epoll.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

#include <cstring>

#include "core/files/folders.h"
#include "core/formats/plist.h"

namespace {

constexpr std::size_t kLongestFrame = 1 << 16, kHead = 4, kMostClients = 64;

/// Who doesn't read what he is sent is hung up on.
void sendFrame(int client, const std::string& content) {
    // In network byte order: 300 bytes of content are announced as 00 00 01 2C.
    const uint32_t length = htonl(static_cast<uint32_t>(content.size()));
    const std::string frame = std::string(reinterpret_cast<const char*>(&length), kHead) + content;
    // A short write would leave the client in the middle of a frame, so the connection ends. It is
    // shut down but not closed: the callers may still be using the descriptor or walking through
    // m_clients, and the next read() finds the end and lets serve() clean up. MSG_NOSIGNAL keeps a
    // vanished client from raising SIGPIPE.
    if (send(client, frame.data(), frame.size(), MSG_NOSIGNAL) != std::ssize(frame))
        shutdown(client, SHUT_RDWR);
}

}  // namespace

WatchServer::WatchServer(Handler handler)
    : m_handler(std::move(handler)), m_poll(epoll_create1(EPOLL_CLOEXEC)) {}

WatchServer::~WatchServer() {
    for (const auto& client : m_clients) close(client.first);
    if (m_listener >= 0) close(m_listener);
    close(m_poll);
}

std::filesystem::path WatchServer::usualPath() {
    const char* const runtime = std::getenv("XDG_RUNTIME_DIR");
    return (runtime && *runtime ? runtime : statePath()) / "voxari-watch";
}

Result<void> WatchServer::listen(const std::filesystem::path& path) {
    sockaddr_un address{AF_UNIX, {}};
    // One byte has to remain for the terminating zero, which the zero-filled address supplies.
    if (path.native().size() >= sizeof address.sun_path)
        return Failure{"The path of the watch's socket is too long."};
    path.native().copy(address.sun_path, sizeof address.sun_path - 1);
    // bind() fails when the path exists already.
    unlink(path.c_str());  // of an earlier run
    m_listener = socket(AF_UNIX, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    // The mode is set before listen(), since no client can connect until then. If socket() failed,
    // bind() fails on the descriptor -1 and the same message is returned.
    if (bind(m_listener, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0 ||
        chmod(path.c_str(), 0600) != 0 || ::listen(m_listener, 16) != 0) {
        return Failure{std::string("No watch can connect: ") + std::strerror(errno)};
    }
    watch(m_listener);
    return {};
}

void WatchServer::watch(int socket) const {
    // Level-triggered: a socket with unread bytes is reported again, so one call of serve() need
    // not empty it.
    epoll_event event{EPOLLIN, {.fd = socket}};
    epoll_ctl(m_poll, EPOLL_CTL_ADD, socket, &event);
}

void WatchServer::serve() {
    epoll_event events[8];
    for (int i = 0, count = epoll_wait(m_poll, events, std::size(events), 0); i < count; ++i) {
        const int socket = events[i].data.fd;
        if (socket == m_listener) {
            accept();
        } else if (!read(socket)) {
            epoll_ctl(m_poll, EPOLL_CTL_DEL, socket, nullptr);
            close(socket);
            // The system may give the same number to a later client, which must not inherit these
            // bytes.
            m_clients.erase(socket);
        }
    }
}

void WatchServer::accept() {
    const int client = accept4(m_listener, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
    if (client < 0) return;
    if (m_clients.size() >= kMostClients) return (void)close(client);
    m_clients[client] = {};
    watch(client);
}

/// False when it is over with that client.
bool WatchServer::read(int client) {
    char bytes[4096];
    const ssize_t count = recv(client, bytes, sizeof bytes, 0);
    // 0 means that the client has closed its end. Having nothing to read at the moment, or being
    // interrupted, is no reason to drop it.
    if (count <= 0) return count < 0 && (errno == EAGAIN || errno == EINTR);
    std::string& begun = m_clients[client].append(bytes, static_cast<std::size_t>(count));
    // One chunk may hold several frames or a part of one. With a length of 300 the loop waits
    // until 304 bytes are there.
    while (begun.size() >= kHead) {
        uint32_t length;
        std::memcpy(&length, begun.data(), kHead);
        length = ntohl(length);
        // Checked before the content has arrived, so that a huge length can't make the buffer
        // grow.
        if (length > kLongestFrame) return false;
        if (begun.size() < kHead + length) break;
        const auto request =
            WatchCommand::fromPayload(std::string_view(begun).substr(kHead, length));
        // The request owns its texts, so its bytes can go before the handler runs. A frame that is
        // no valid command is dropped, and the connection goes on.
        begun.erase(0, kHead + length);
        if (request)
            m_handler(*request,
                      [client](const auto& reply) { sendFrame(client, reply.payload()); });
    }
    return true;
}

void WatchServer::tellAll(const std::string& message) {
    const std::string content = formatPlist(jsonObject({{"MESSAGE", message}}), PlistForm::Binary);
    for (const auto& client : m_clients) sendFrame(client.first, content);
}
