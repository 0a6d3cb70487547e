#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <list>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "Orvane.Framework/Network.Client/IpAddress.h"

struct MHD_Connection;
struct MHD_Daemon;

namespace LocalServer {

struct HttpRequest {
  std::string Method, Path;
  std::map<std::string, std::string> Query;
  std::string Body;
};
struct HttpAnswer {
  int Status;
  std::string Body;
};

// Answers HTTP on this machine. All of it runs in the calls of its owner's thread.
class HttpServer {
 public:
  using Handler = std::function<HttpAnswer(const HttpRequest& request)>;

  // Listens on the loopback address, at any free port unless one is given.
  explicit HttpServer(Handler handler, std::uint16_t port = 0,
                      Framework::AddressFamily family = Framework::AddressFamily::IPv4);
  ~HttpServer();
  HttpServer(const HttpServer&) = delete;
  HttpServer& operator=(const HttpServer&) = delete;

  std::string Host() const;  // as it stands in a URL
  std::uint16_t Port() const;
  std::string Url() const;
  // Does what there is to do, and waits up to that long for more.
  void Serve(int milliseconds = 0);
  // For whoever waits for other things too: until the socket can be read, but no longer than so many milliseconds.
  int Socket() const;
  int RestTime() const;

  // What a server does on a bad day:
  std::optional<HttpAnswer> AnswerWith;  // to everybody
  std::chrono::milliseconds AnswerAfter{0};
  bool AnswersHalf = false;  // the line is cut in the middle of the body
  std::string Holds;         // nobody who asks for a path that begins like this is answered, for as long as it is set
  std::size_t Held() const { return _held.size(); }

 private:
  struct Calls;

  const Handler _handler;
  const bool _isIPv6;
  std::list<MHD_Connection*> _idle;  // without a whole request, the latest last
  int _answersLeft = 0;              // in this call of Serve
  // Those that get their answer later, and when.
  std::vector<std::pair<std::chrono::steady_clock::time_point, MHD_Connection*>> _waiting;
  std::vector<MHD_Connection*> _held;
  MHD_Daemon* _daemon;
};

}  // namespace LocalServer
