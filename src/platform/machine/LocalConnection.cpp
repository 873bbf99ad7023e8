#include "platform/machine/LocalConnection.h"

#include <cstring>
#include <nlohmann/json.hpp>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

namespace {

struct SocketAddress : sockaddr_un {
    // A path that is too long leaves the address without one, which no call accepts.
    explicit SocketAddress(const std::string& path) : sockaddr_un{} {
        if (path.size() >= sizeof sun_path)
            return;
        sun_family = AF_UNIX;
        path.copy(sun_path, path.size());
    }
    const sockaddr* plain() const { return reinterpret_cast<const sockaddr*>(this); }
};

int openDatagramSocket() {
    return socket(AF_UNIX, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
}

// A program that was killed leaves its socket behind, and nobody answers there.
bool isAbandoned(const SocketAddress& address) {
    const int probe = openDatagramSocket();
    const bool isRefused = connect(probe, address.plain(), sizeof address) != 0 && errno == ECONNREFUSED;
    close(probe);
    return isRefused;
}

// The system, and not the sender, says who has sent a message.
bool isFromSameUser(msghdr& message) {
    const cmsghdr* note = CMSG_FIRSTHDR(&message);
    if (!note || note->cmsg_level != SOL_SOCKET || note->cmsg_type != SCM_CREDENTIALS)
        return false;
    ucred sender;
    std::memcpy(&sender, CMSG_DATA(note), sizeof sender);
    return sender.uid == getuid();
}

}

LocalConnection::LocalConnection(Clock& clock, std::filesystem::path folder)
    : _clock(clock),
      _folder(std::move(folder)),
      _socket(openDatagramSocket()) {}

LocalConnection::~LocalConnection() {
    _clock.cancel(_timer);
    close(_socket);
    if (!_ownPath.empty())
        unlink(_ownPath.c_str());
}

bool LocalConnection::connect(const std::string& name) {
    constexpr double LOOK_EVERY = 0.1;
    constexpr int ON = 1;
    std::error_code ignored; // then binding fails, and tells
    std::filesystem::create_directories(_folder, ignored);
    std::filesystem::permissions(_folder, std::filesystem::perms::owner_all, ignored);

    const std::filesystem::path path = _folder / name;
    const SocketAddress address(path);
    if (isAbandoned(address))
        unlink(path.c_str());
    if (setsockopt(_socket, SOL_SOCKET, SO_PASSCRED, &ON, sizeof ON) != 0 ||
        bind(_socket, address.plain(), sizeof address) != 0)
        return fail("can't listen as " + name + ": " + std::strerror(errno));
    _ownPath = path;
    _timer = _clock.repeat(LOOK_EVERY, [this] { receive(); });
    return true;
}

void LocalConnection::send(const std::string& name, const Json& message) {
    const std::string text = toText(message);
    const SocketAddress address(_folder / name);
    if (sendto(_socket, text.data(), text.size(), 0, address.plain(), sizeof address) < 0)
        fail("can't send to " + name + ": " + std::strerror(errno));
    else
        dispatch(STATUS, "status: sent to " + name);
}

// One message at a time, so that a listener may end the connection.
void LocalConnection::receive() {
    std::string text(LONGEST_MESSAGE, '\0');
    iovec content{text.data(), text.size()};
    alignas(cmsghdr) char notes[CMSG_SPACE(sizeof(ucred))];
    msghdr message{
        .msg_iov = &content, .msg_iovlen = 1, .msg_control = notes, .msg_controllen = sizeof notes};
    const ssize_t size = recvmsg(_socket, &message, 0);
    if (size < 0)
        return;
    text.resize(static_cast<size_t>(size));

    std::string problem;
    if (!isFromSameUser(message))
        problem = "a message of another user";
    else if (message.msg_flags & MSG_TRUNC)
        problem = "a message is too long";
    else if (const auto value = parseJson(text, "a message", &problem))
        return static_cast<void>(dispatch(DATA, *value));
    fail(problem);
}

bool LocalConnection::fail(const std::string& problem) {
    dispatch(STATUS, "error: " + problem);
    return false;
}
