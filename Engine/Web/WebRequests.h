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

// Sends HTTP requests. They run on a thread of their own, and each answer arrives on the main thread, in the update of
// a frame.
//
//   WebResponse response = co_await web.Send({.Url = "https://example.net/version", .TimeoutSeconds = 10});
//   if (response.Code == 0) Log::Error(response.Error);
//
// The certificates of servers are checked. Redirections are not followed, but returned like any other answer.
namespace Engine {

struct WebRequest {
  std::string Method = "GET";
  std::string Url = {};
  std::vector<std::pair<std::string, std::string>> Headers = {};
  std::string Body = {};
  int TimeoutSeconds = 0;            // for the whole request; 0 means no limit
  int StallSeconds = 0;              // for how long hardly anything may arrive; 0 means no limit
  std::size_t MaxBytes = 256 << 20;  // a longer answer counts as a failure
};

struct WebResponse {
  int Code = 0;  // the HTTP status; 0 if there was no full answer, and Error then says why
  std::string Error;
  std::string Body = {};
};

class WebRequests {
 public:
  WebRequests();
  // Ends all requests that still run. Whoever waits for one gets no answer.
  ~WebRequests();
  WebRequests(const WebRequests&) = delete;
  WebRequests& operator=(const WebRequests&) = delete;

  Framework::Awaiter<WebResponse> Send(WebRequest request);
  // If this is false, requests may take as long as they want. This is for tests that run the game's frames themselves:
  // on a busy machine, a moment of the game can then take minutes.
  static inline bool HaveTimeouts = true;
  int UnderWay() const { return _underWay; }  // the number of requests that still run

 private:
  struct Transfer;
  using Transfers = std::vector<std::unique_ptr<Transfer>>;

  void Deliver();
  void Work();

  void* _curl;  // runs all requests at once; curl's "multi handle"
  std::mutex _mutex;
  Transfers _started;   // from Send to the other thread
  Transfers _finished;  // from the other thread to Deliver
  bool _isEnding = false;
  std::atomic<int> _underWay = 0;
  std::thread _thread;
  Framework::Subscription _update;
};

}  // namespace Engine
