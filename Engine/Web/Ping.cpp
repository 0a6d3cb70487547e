#include "Engine/Web/Ping.h"

#include <curl/curl.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <memory>

#include "Orvane.Framework/Errors/Errors.h"

namespace Engine {

// If the URL has no port, it is that of its protocol, such as 443.
UrlHost UrlHost::Of(const std::string& url) {
  const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parsed(curl_url(), &curl_url_cleanup);
  const auto check = [](CURLUcode code) {
    if (code != CURLUE_OK) throw Framework::FormatError(curl_url_strerror(code));
  };
  const auto get = [&](CURLUPart part) {
    char* text = nullptr;
    check(curl_url_get(parsed.get(), part, &text, CURLU_DEFAULT_PORT));
    const std::unique_ptr<char, decltype(&curl_free)> owned(text, &curl_free);
    return std::string(text);
  };

  check(curl_url_set(parsed.get(), CURLUPART_URL, url.c_str(), 0));
  const std::string host = get(CURLUPART_HOST);
  const bool hasBrackets = host.starts_with('[');  // as in "[::1]"
  return {hasBrackets ? host.substr(1, host.size() - 2) : host,
          static_cast<std::uint16_t>(std::stoi(get(CURLUPART_PORT)))};
}

// Begins to connect. Any answer, even a refusal, shows that the machine can be reached.
Ping::Ping(const Framework::IpAddress& address, std::uint16_t port) {
  const sockaddr_storage target = address.ToSocket(port);
  _socket = socket(target.ss_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  const bool isConnected =
      _socket >= 0 && connect(_socket, reinterpret_cast<const sockaddr*>(&target), sizeof target) == 0;
  _outcome = isConnected ? 0 : errno;  // usually EINPROGRESS: the answer is still to come
}

Ping::~Ping() {
  if (_socket >= 0) close(_socket);
}

std::optional<bool> Ping::IsAnswered() {
  if (_outcome == EINPROGRESS) {
    // The socket is ready when the connection is accepted, refused or given up.
    pollfd ready{_socket, POLLOUT, 0};
    const bool isReady = poll(&ready, 1, /*timeout=*/0) > 0;
    if (!isReady) return std::nullopt;
    socklen_t size = sizeof _outcome;
    getsockopt(_socket, SOL_SOCKET, SO_ERROR, &_outcome, &size);
  }
  return _outcome == 0 || _outcome == ECONNREFUSED;  // a machine that refuses has answered too
}

}  // namespace Engine
