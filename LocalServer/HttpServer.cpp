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

constexpr std::size_t MaxBody = 1 << 20;         // of a request, in bytes
constexpr unsigned Timeout = 10;                 // seconds after which a silent connection is closed
constexpr std::size_t MaxIdleConnections = 128;  // connections without a whole request
constexpr int AnswersAtOnce = 4;                 // in one call of Serve, so that this doesn't take long

// Adds an argument of a URL to the query. The library calls this function for each argument.
MHD_Result AddArgument(void* query, MHD_ValueKind, const char* name, const char* value) {
  (*static_cast<std::map<std::string, std::string>*>(query))[name] = value ? value : "";
  return MHD_YES;
}

// A test can have answers cut in the middle (AnswersHalf), to see how the client copes with a bad server. The library
// calls this function for each piece of the body that it wants to send. The function gives it the first half of the
// body, and then an error. So the library cuts the connection.
ssize_t ReadHalf(void* body, std::uint64_t position, char* buffer, std::size_t size) {
  const std::string& text = *static_cast<std::string*>(body);
  const std::size_t bytesLeft = text.size() / 2 - position;
  const std::size_t count = std::min<std::size_t>(size, bytesLeft);
  std::memcpy(buffer, text.data() + position, count);
  return count == 0 ? MHD_CONTENT_READER_END_WITH_ERROR : static_cast<ssize_t>(count);
}

}  // namespace

// The functions that the HTTP library calls.
struct HttpServer::Calls {
  // A request that has begun. The library keeps a pointer to this object, and passes the pointer to each call about the
  // request.
  struct Running {
    HttpRequest Request;
    bool HasWaited = false;  // whether Suspend was called for it
  };

  // The library calls Handle several times for each request: when the request begins, then for each piece of its body,
  // and in the end to answer it. What we write to `state` is still there at the next call for the same request.
  static MHD_Result Handle(void* server, MHD_Connection* connection, const char* path, const char* method, const char*,
                           const char* data, std::size_t* size, void** state) {
    const bool hasJustBegun = !*state;
    if (hasJustBegun) {
      // Any web page that the player has open can send requests to this machine. To a POST, the browser then adds an
      // "Origin", which the game never sends.
      const bool isFromWebPage = MHD_lookup_connection_value(connection, MHD_HEADER_KIND, "Origin");
      if (isFromWebPage) return MHD_NO;  // the library then cuts the connection

      auto running = std::make_unique<Running>(Running{{method, path, {}, {}}});
      MHD_get_connection_values(connection, MHD_GET_ARGUMENT_KIND, AddArgument, &running->Request.Query);
      *state = running.release();  // End deletes it
      return MHD_YES;
    }

    Running& running = *static_cast<Running*>(*state);
    const bool hasMoreBody = *size > 0;
    if (hasMoreBody) {
      const bool isTooLong = running.Request.Body.size() + *size > MaxBody;
      if (isTooLong) return MHD_NO;
      running.Request.Body.append(data, *size);
      *size = 0;  // tells the library that all of this piece was taken
      return MHD_YES;
    }
    return Answer(*static_cast<HttpServer*>(server), connection, running);
  }

  // Called when a request has arrived completely. Answers it, or lets it wait.
  static MHD_Result Answer(HttpServer& server, MHD_Connection* connection, Running& running) {
    server._idle.remove(connection);

    // Each call of Serve answers only a few requests: _answersLeft counts down to 0. The others wait for a later call
    // (Suspend sets HasWaited). ResumeWaiting counts them then, before this function is called for them again.
    if (!running.HasWaited) {
      const bool isDelayed = server.AnswerAfter.count() > 0;  // a test can delay all answers
      const bool hasToWait = isDelayed || server._answersLeft == 0;
      if (hasToWait) {
        server._waiting.emplace_back(std::chrono::steady_clock::now() + server.AnswerAfter, connection);
        return Suspend(connection, running);
      }
      --server._answersLeft;
    }

    // A test can hold back all requests whose paths begin with the text in `Holds`. Once it has emptied `Holds`, this
    // function is called for them again.
    const bool isHeld = !server.Holds.empty() && running.Request.Path.starts_with(server.Holds);
    if (isHeld) {
      server._held.push_back(connection);
      return Suspend(connection, running);
    }

    // Usually the handler makes the answer. A test can set another one, or have it cut off in the middle.
    return Send(connection, server.AnswerWith ? *server.AnswerWith : server._handler(running.Request),
                /*isHalf=*/server.AnswersHalf);
  }

  // Lets the request wait until its connection is resumed. Then the library calls Handle for it once more.
  static MHD_Result Suspend(MHD_Connection* connection, Running& running) {
    running.HasWaited = true;
    MHD_suspend_connection(connection);
    return MHD_YES;
  }

  // Gives the answer to the library, which sends it. If isHalf is set, the connection is cut in the middle of the body,
  // so that a test can see what the client does then.
  static MHD_Result Send(MHD_Connection* connection, HttpAnswer answer, bool isHalf) {
    MHD_Response* response;
    if (isHalf) {
      const auto deleteBody = [](void* body) { delete static_cast<std::string*>(body); };
      constexpr std::size_t blockSize = 4096;
      response = MHD_create_response_from_callback(answer.Body.size(), blockSize, ReadHalf,
                                                   new std::string(answer.Body), deleteBody);
    } else {
      response = MHD_create_response_from_buffer(answer.Body.size(), answer.Body.data(), MHD_RESPMEM_MUST_COPY);
    }
    const MHD_Result sent = MHD_queue_response(connection, static_cast<unsigned>(answer.Status), response);
    MHD_destroy_response(response);
    return sent;
  }

  // Called when a request has been answered or was broken off. If its connection stays open, it is idle until the next
  // request has arrived, and Serve may close it if there are too many.
  static void End(void* server, MHD_Connection* connection, void** state, MHD_RequestTerminationCode) {
    delete static_cast<Running*>(*state);
    std::list<MHD_Connection*>& idle = static_cast<HttpServer*>(server)->_idle;
    idle.remove(connection);
    idle.push_back(connection);
  }

  // Called when a connection begins or ends. Adds it to the list of idle connections, or removes it. A connection is
  // idle while the server has no whole request from it to answer. In between, Answer removes it from the list when
  // a request has arrived, and End adds it again after the answer.
  static void Follow(void* server, MHD_Connection* connection, void**, MHD_ConnectionNotificationCode code) {
    std::list<MHD_Connection*>& idle = static_cast<HttpServer*>(server)->_idle;
    if (code == MHD_CONNECTION_NOTIFY_STARTED) {
      idle.push_back(connection);
    } else {
      idle.remove(connection);
    }
  }
};

// Begins to listen. Throws if the port is taken.
HttpServer::HttpServer(Handler handler, std::uint16_t port, Framework::AddressFamily family)
    : _handler(std::move(handler)), _isIPv6(family == Framework::AddressFamily::IPv6) {
  // Listen on the loopback address, to which only this machine can connect: 127.0.0.1, or ::1 for IPv6.
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(port);
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  sockaddr_in6 address6{};
  address6.sin6_family = AF_INET6;
  address6.sin6_port = htons(port);
  address6.sin6_addr = in6addr_loopback;

  // The library takes the pointers to our functions as numbers.
  const auto pointerTo = [](auto function) { return reinterpret_cast<std::intptr_t>(function); };
  MHD_OptionItem options[] = {
      {MHD_OPTION_SOCK_ADDR, 0, _isIPv6 ? static_cast<void*>(&address6) : &address},
      {MHD_OPTION_CONNECTION_TIMEOUT, Timeout, nullptr},
      {MHD_OPTION_NOTIFY_COMPLETED, pointerTo(&Calls::End), this},
      {MHD_OPTION_NOTIFY_CONNECTION, pointerTo(&Calls::Follow), this},
      {MHD_OPTION_END, 0, nullptr},
  };
  const unsigned flags = MHD_USE_EPOLL | MHD_ALLOW_SUSPEND_RESUME | (_isIPv6 ? MHD_USE_IPv6 : 0);
  _daemon = MHD_start_daemon(flags, port, /*apc=*/nullptr, /*apc_cls=*/nullptr, &Calls::Handle, this, MHD_OPTION_ARRAY,
                             options, MHD_OPTION_END);
  if (!_daemon) throw Framework::InvalidOperationError(fmt::format("The web services can't listen on port {0}", port));
}

HttpServer::~HttpServer() {
  // The library can't stop while connections are suspended.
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

// Returns how many milliseconds the caller may wait at most before it calls Serve again, if nothing arrives.
int HttpServer::RestTime() const {
  if (!_waiting.empty()) return 1;  // some requests wait for their answers
  MHD_UNSIGNED_LONG_LONG milliseconds;
  const bool hasTimeout = MHD_get_timeout(_daemon, &milliseconds) == MHD_YES;
  return hasTimeout ? static_cast<int>(milliseconds) : 1000 * static_cast<int>(Timeout);
}

// Answers some of the requests that have arrived. If there are none, waits for one.
void HttpServer::Serve(int milliseconds) {
  _answersLeft = AnswersAtOnce;
  ResumeWaiting();                      // requests that the last call has left for this one
  ResumeHeld();                         // requests that a test has held back
  MHD_run_wait(_daemon, milliseconds);  // calls the functions in `Calls`, which answer the requests
  CutIdleConnections();
}

// Lets the HTTP library go on with requests that earlier calls of Serve have left. Each call answers only a few
// requests, so that it doesn't take long.
void HttpServer::ResumeWaiting() {
  const auto now = std::chrono::steady_clock::now();
  std::erase_if(_waiting, [&](const auto& request) {
    const auto& [earliestAnswer, connection] = request;
    const bool isDelayed = now < earliestAnswer;  // a test can delay all answers
    const bool mustWaitLonger = isDelayed || _answersLeft == 0;
    if (mustWaitLonger) return false;
    MHD_resume_connection(connection);
    --_answersLeft;
    return true;
  });
}

// A test can hold back requests by `Holds`. Once `Holds` is empty again, lets the library answer them.
void HttpServer::ResumeHeld() {
  if (!Holds.empty()) return;
  for (MHD_Connection* const connection : std::exchange(_held, {})) MHD_resume_connection(connection);
}

// Somebody may open connections without ever asking for anything. Cuts the oldest ones if there are too many, so that
// there is always room for others.
void HttpServer::CutIdleConnections() {
  while (_idle.size() > MaxIdleConnections) {
    shutdown(MHD_get_connection_info(_idle.front(), MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd, SHUT_RDWR);
    _idle.pop_front();
  }
}

}  // namespace LocalServer
