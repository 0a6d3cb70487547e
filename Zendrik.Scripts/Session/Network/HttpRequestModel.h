#pragma once

#include <string>
#include <utility>
#include <vector>

#include "Engine/Web/WebRequests.h"
#include "Orvane.Framework/Results/Either.h"
#include "Orvane.Local.Network/NetworkLogger.h"

namespace Zendrik::Game {

// The caller can wait for the answer, but need not.
class HttpRequestModel {
 public:
  using Arguments = std::vector<std::pair<std::string, std::string>>;
  // Right is the text of the answer, even if its status is an error, such as 404. Left says why no answer came.
  using Response = Framework::Awaiter<Framework::IEither<std::string, std::string>>;

  HttpRequestModel(Engine::WebRequests& web, Network::INetworkLogger& logger) : _web(web), _logger(logger) {}

  Response SendGet(const std::string& url, const Arguments& arguments);
  // Sends the arguments like a form on a web page.
  Response SendPost(const std::string& url, const Arguments& arguments);
  // Sends the text as it is. The result is "without_response" instead of the text of the answer.
  Response SendPost(const std::string& url, std::string payload);

 private:
  Response Send(Engine::WebRequest request, bool hasResponse);
  Response Follow(Framework::Awaiter<Engine::WebResponse> sent, std::string url, bool hasResponse);

  Engine::WebRequests& _web;
  Network::INetworkLogger& _logger;
  Framework::Tasks _tasks;
};

}  // namespace Zendrik::Game
