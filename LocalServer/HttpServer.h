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

// Answers HTTP requests from this machine. It has no thread of its own: everything happens while its owner calls Serve.
class HttpServer {
 public:
  using Handler = std::function<HttpAnswer(const HttpRequest& request)>;

  // Listens on the loopback address, which only this machine can reach. If the port is 0, takes any free one.
  explicit HttpServer(Handler handler, std::uint16_t port = 0,
                      Framework::AddressFamily family = Framework::AddressFamily::IPv4);
  ~HttpServer();
  HttpServer(const HttpServer&) = delete;
  HttpServer& operator=(const HttpServer&) = delete;

  std::string Host() const;  // as in a URL: an IPv6 address stands in brackets
  std::uint16_t Port() const;
  std::string Url() const;
  // Answers the requests that have arrived. If there are none, waits up to this long for one.
  void Serve(int milliseconds = 0);
  // Socket and RestTime are for an owner who also waits for other things. Call Serve as soon as the socket can be read,
  // and at the latest after RestTime milliseconds.
  int Socket() const;
  int RestTime() const;

  // With these members, tests see how a client copes with a server in trouble:
  std::optional<HttpAnswer> AnswerWith;      // the answer to every request
  std::chrono::milliseconds AnswerAfter{0};  // how long answers are held back
  bool AnswersHalf = false;                  // whether connections are cut in the middle of the answer's body
  std::string Holds;  // while this is not empty, requests for paths that begin like it are not answered
  std::size_t Held() const { return _held.size(); }  // the number of requests that Holds keeps waiting

 private:
  struct Calls;

  void ResumeWaiting();
  void ResumeHeld();
  void CutIdleConnections();

  const Handler _handler;
  const bool _isIPv6;
  std::list<MHD_Connection*> _idle;  // those without a whole request to answer; the latest is the last
  int _answersLeft = 0;              // how many requests this call of Serve can still answer
  // Connections whose requests wait for a later call of Serve. The time says when the request may be answered at the
  // earliest.
  std::vector<std::pair<std::chrono::steady_clock::time_point, MHD_Connection*>> _waiting;
  std::vector<MHD_Connection*> _held;  // those that wait because of Holds
  MHD_Daemon* _daemon;
};

}  // namespace LocalServer
