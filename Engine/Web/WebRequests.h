#pragma once

#include <atomic>
#include <cstddef>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "Orvane.Framework/Events/Event.h"
#include "Orvane.Framework/Promises/Awaiter.h"

// Requests over HTTP. They run on a thread of their own; answers arrive on the main thread, in a frame's update.
//
//   WebResponse response = co_await web.Send({.Url = "https://example.net/version", .TimeoutSeconds = 10});
//   if (response.Code == 0) Log::Error(response.Error);
//
// Certificates are checked, and redirections are answers like any other.
namespace Engine {

struct WebRequest {
  std::string Method = "GET";
  std::string Url = {};
  std::vector<std::pair<std::string, std::string>> Headers = {};
  std::string Body = {};
  int TimeoutSeconds = 0;  // for the whole request; 0 is without end
  std::size_t MaxBytes = 256 << 20;
};

struct WebResponse {
  int Code = 0;  // 0 when no answer came, or not all of it; Error then says why
  std::string Error;
  std::string Body = {};
};

class WebRequests {
 public:
  WebRequests();
  // Requests that still run end here, and nobody hears of them.
  ~WebRequests();
  WebRequests(const WebRequests&) = delete;
  WebRequests& operator=(const WebRequests&) = delete;

  Framework::Awaiter<WebResponse> Send(WebRequest request);
  // Off for a game that is stepped: a busy machine may take minutes over what is a moment of the game's time.
  static inline bool HaveTimeouts = true;
  // How many are neither answered nor have failed yet.
  int UnderWay() const { return _underWay; }

 private:
  struct Transfer;
  using Transfers = std::vector<std::unique_ptr<Transfer>>;

  void Deliver();
  void Work();

  void* _curl;
  std::mutex _mutex;
  Transfers _started;
  Transfers _finished;
  bool _isEnding = false;
  std::atomic<int> _underWay = 0;
  std::thread _thread;
  Framework::Subscription _update;
};

}  // namespace Engine
