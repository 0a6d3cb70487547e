#include "LocalServer/HttpServer.h"

#include <fmt/format.h>
#include <microhttpd.h>
#include <netinet/in.h>
#include <sys/socket.h>

#include <cstring>
#include <memory>

#include "Orvane.Framework/Errors/Errors.h"

namespace LocalServer {
namespace {

constexpr std::size_t MaxBody = 1 << 20;
constexpr unsigned Timeout = 10;  // seconds without a sign of life
constexpr std::size_t MaxIdleLines = 128;
constexpr int AnswersAtOnce = 4;

MHD_Result AddArgument(void* query, MHD_ValueKind, const char* name, const char* value) {
  (*static_cast<std::map<std::string, std::string>*>(query))[name] = value ? value : "";
  return MHD_YES;
}

// Sends the first half of a body and then cuts the line.
ssize_t ReadHalf(void* body, std::uint64_t position, char* buffer, std::size_t size) {
  const std::string& text = *static_cast<std::string*>(body);
  const std::size_t count = std::min<std::size_t>(size, text.size() / 2 - position);
  std::memcpy(buffer, text.data() + position, count);
  return count == 0 ? MHD_CONTENT_READER_END_WITH_ERROR : static_cast<ssize_t>(count);
}

}  // namespace

struct HttpServer::Calls {
  struct Running {
    HttpRequest Request;
    bool HasWaited = false;
  };

  // Called when a request begins, for each piece of its body, and when it is complete.
  static MHD_Result Handle(void* server, MHD_Connection* connection, const char* path, const char* method, const char*,
                           const char* data, std::size_t* size, void** state) {
    auto& self = *static_cast<HttpServer*>(server);
    if (!*state) {
      auto running = std::make_unique<Running>(Running{{method, path, {}, {}}});
      MHD_get_connection_values(connection, MHD_GET_ARGUMENT_KIND, AddArgument, &running->Request.Query);
      *state = running.release();
      return MHD_YES;
    }
    auto& [request, hasWaited] = *static_cast<Running*>(*state);
    if (*size > 0) {
      if (request.Body.size() + *size > MaxBody) return MHD_NO;
      request.Body.append(data, std::exchange(*size, 0));
      return MHD_YES;
    }
    self._idle.remove(connection);
    if (!std::exchange(hasWaited, true) && (self.AnswerAfter.count() > 0 || self._answersLeft-- <= 0)) {
      self._waiting.emplace_back(std::chrono::steady_clock::now() + self.AnswerAfter, connection);
      MHD_suspend_connection(connection);
      return MHD_YES;
    }
    if (!self.Holds.empty() && request.Path.starts_with(self.Holds)) {
      self._held.push_back(connection);
      MHD_suspend_connection(connection);
      return MHD_YES;
    }
    return Send(connection, self.AnswerWith ? *self.AnswerWith : self._handler(request), self.AnswersHalf);
  }

  static MHD_Result Send(MHD_Connection* connection, HttpAnswer answer, bool half) {
    MHD_Response* response =
        half ? MHD_create_response_from_callback(answer.Body.size(), 4096, ReadHalf, new std::string(answer.Body),
                                                 [](void* body) { delete static_cast<std::string*>(body); })
             : MHD_create_response_from_buffer(answer.Body.size(), answer.Body.data(), MHD_RESPMEM_MUST_COPY);
    const MHD_Result sent = MHD_queue_response(connection, static_cast<unsigned>(answer.Status), response);
    MHD_destroy_response(response);
    return sent;
  }

  static void End(void* server, MHD_Connection* connection, void** state, MHD_RequestTerminationCode) {
    delete static_cast<Running*>(*state);
    std::list<MHD_Connection*>& idle = static_cast<HttpServer*>(server)->_idle;
    idle.remove(connection);
    idle.push_back(connection);
  }

  static void Follow(void* server, MHD_Connection* connection, void**, MHD_ConnectionNotificationCode code) {
    std::list<MHD_Connection*>& idle = static_cast<HttpServer*>(server)->_idle;
    code == MHD_CONNECTION_NOTIFY_STARTED ? idle.push_back(connection) : void(idle.remove(connection));
  }
};

HttpServer::HttpServer(Handler handler, std::uint16_t port, Framework::AddressFamily family)
    : _handler(std::move(handler)), _isIPv6(family == Framework::AddressFamily::IPv6) {
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(port);
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  sockaddr_in6 address6{};
  address6.sin6_family = AF_INET6;
  address6.sin6_port = htons(port);
  address6.sin6_addr = in6addr_loopback;
  const void* chosen = _isIPv6 ? static_cast<void*>(&address6) : &address;
  _daemon = MHD_start_daemon(MHD_USE_EPOLL | MHD_ALLOW_SUSPEND_RESUME | (_isIPv6 ? MHD_USE_IPv6 : 0), port, nullptr,
                             nullptr, &Calls::Handle, this, MHD_OPTION_SOCK_ADDR, chosen, MHD_OPTION_CONNECTION_TIMEOUT,
                             Timeout, MHD_OPTION_NOTIFY_COMPLETED, &Calls::End, this, MHD_OPTION_NOTIFY_CONNECTION,
                             &Calls::Follow, this, MHD_OPTION_END);
  if (!_daemon) throw Framework::InvalidOperationError(fmt::format("The web services can't listen at port {0}", port));
}

HttpServer::~HttpServer() {
  for (MHD_Connection* const connection : _held) MHD_resume_connection(connection);
  for (const auto& [due, connection] : _waiting) MHD_resume_connection(connection);
  MHD_stop_daemon(_daemon);
}

std::string HttpServer::Host() const {
  return _isIPv6 ? "[::1]" : "127.0.0.1";
}

std::uint16_t HttpServer::Port() const {
  return MHD_get_daemon_info(_daemon, MHD_DAEMON_INFO_BIND_PORT)->port;
}

std::string HttpServer::Url() const {
  return fmt::format("http://{0}:{1}", Host(), Port());
}

int HttpServer::Socket() const {
  return MHD_get_daemon_info(_daemon, MHD_DAEMON_INFO_EPOLL_FD)->epoll_fd;
}

int HttpServer::RestTime() const {
  if (!_waiting.empty()) return 1;
  MHD_UNSIGNED_LONG_LONG time;
  return MHD_get_timeout(_daemon, &time) == MHD_YES ? static_cast<int>(time) : 1000 * static_cast<int>(Timeout);
}

void HttpServer::Serve(int milliseconds) {
  const auto now = std::chrono::steady_clock::now();
  _answersLeft = AnswersAtOnce;
  std::erase_if(_waiting, [&](const auto& waiting) {
    if (waiting.first > now || _answersLeft == 0) return false;
    MHD_resume_connection(waiting.second);
    --_answersLeft;
    return true;
  });
  if (Holds.empty()) {
    for (MHD_Connection* const connection : std::exchange(_held, {})) MHD_resume_connection(connection);
  }
  MHD_run_wait(_daemon, milliseconds);
  // Nobody is kept out by lines that are held open.
  for (; _idle.size() > MaxIdleLines; _idle.pop_front()) {
    shutdown(MHD_get_connection_info(_idle.front(), MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd, SHUT_RDWR);
  }
}

}  // namespace LocalServer
