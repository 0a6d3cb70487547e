#pragma once

#include <chrono>

#include "Engine/Web/WebRequests.h"
#include "Orvane.Framework/Http/HttpTransport.h"

namespace Engine {

// Asks services over the engine's web requests, with one time-out for all of them, rounded up to whole seconds. Their
// answers are small: one of more than a megabyte is a failure.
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
