#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Engine/Web/WebRequests.h"
#include "Orvane.Framework/Results/Either.h"
#include "Orvane.Local.Network/NetworkLogger.h"

namespace Zendrik::Game {

// Sends web requests for those who need not wait: each goes out at once, and what became of it stands in the log.
class HttpRequestModel {
 public:
  using Arguments = std::vector<std::pair<std::string, std::string>>;
  // The body of the answer, whatever its status; Left says why none came.
  using Response = Framework::Awaiter<Framework::IEither<std::string, std::string>>;

  HttpRequestModel(Engine::WebRequests& web, Network::INetworkLogger& logger) : _web(web), _logger(logger) {}

  Response SendGet(const std::string& url, const Arguments& arguments);
  // As a form.
  Response SendPost(const std::string& url, const Arguments& arguments);
  // The bytes as they are. The answer's body is of no interest: "without_response" stands for it.
  Response SendPost(const std::string& url, std::string payload);

 private:
  Response Send(Engine::WebRequest request, bool hasResponse);
  Response Follow(Framework::Awaiter<Engine::WebResponse> sent, std::string url, bool hasResponse);

  Engine::WebRequests& _web;
  Network::INetworkLogger& _logger;
  Framework::Tasks _tasks;
};

}  // namespace Zendrik::Game
