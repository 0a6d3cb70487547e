#pragma once

#include <chrono>

#include "Engine/Web/WebRequests.h"
#include "Orvane.Framework/Http/HttpTransport.h"

namespace Engine {

// Sends requests to the game's services. All requests have the same time-out, which is rounded up to whole seconds. The
// services only send small answers, so an answer of more than a megabyte counts as a failure.
class EngineHttpTransport final : public Framework::Http::IHttpTransport {
 public:
  EngineHttpTransport(WebRequests& web, std::chrono::milliseconds timeout) : _web(web), _timeout(timeout) {}

  Framework::Awaiter<Framework::IEither<std::string, Framework::Http::HttpResponse>> Send(
      std::string method, std::string url, Framework::Http::HttpHeaders headers, std::string content) override;

 private:
  WebRequests& _web;
  std::chrono::milliseconds _timeout;
};

}  // namespace Engine
