#include "Zendrik.Scripts/Session/Network/HttpRequestModel.h"

#include <fmt/format.h>

#include "Engine/Scopes/ServiceClass.h"
#include "Orvane.Framework/Text/Url.h"
#include "Orvane.Framework/Text/Utf8.h"
#include "Zendrik.Scripts/Session/Application/GameConfig.h"

namespace Zendrik::Game {
namespace {

// Gives, for example, "?name=Ann&level=3".
std::string GetQuery(const HttpRequestModel::Arguments& arguments) {
  std::string query;
  for (const auto& [name, value] : arguments) {
    const char separator = query.empty() ? '?' : '&';
    query += fmt::format("{}{}={}", separator, Framework::EscapeUrl(name), Framework::EscapeUrl(value));
  }
  return query;
}

const Engine::Services<HttpRequestModel> services;

}  // namespace

HttpRequestModel::Response HttpRequestModel::SendGet(const std::string& url, const Arguments& arguments) {
  const std::string address = url.substr(0, url.find('?'));
  return Send({.Url = address + GetQuery(arguments)}, /*hasResponse=*/true);
}

// The body begins with a "?", like the arguments in a web address, and the server has to skip it.
HttpRequestModel::Response HttpRequestModel::SendPost(const std::string& url, const Arguments& arguments) {
  return Send({.Method = "POST",
               .Url = url,
               .Headers = {{"Content-Type", "application/x-www-form-urlencoded"}},
               .Body = GetQuery(arguments)},
              /*hasResponse=*/true);
}

HttpRequestModel::Response HttpRequestModel::SendPost(const std::string& url, std::string payload) {
  return Send({.Method = "POST", .Url = url, .Body = std::move(payload)}, /*hasResponse=*/false);
}

// If `hasResponse` is false, nobody needs the text of the answer.
HttpRequestModel::Response HttpRequestModel::Send(Engine::WebRequest request, bool hasResponse) {
  request.TimeoutSeconds = GameConfig::TimeoutServer;
  std::string url = request.Url.substr(0, request.Url.find('?'));  // for the log, without the arguments
  Response response = Follow(_web.Send(std::move(request)), std::move(url), hasResponse);
  _tasks.Start(response);  // ends Follow if this object is destroyed before the answer comes
  return response;
}

HttpRequestModel::Response HttpRequestModel::Follow(Framework::Awaiter<Engine::WebResponse> sent, std::string url,
                                                    bool hasResponse) {
  const Engine::WebResponse answer = co_await std::move(sent);
  const bool hasNoAnswer = answer.Code == 0;  // an error of the server, such as 404, counts as an answer
  if (hasNoAnswer) {
    _logger.Error(fmt::format("http request error: {0}, response code: {1}\nurl: {2}", answer.Error, answer.Code, url));
    co_return Framework::Left(answer.Error);
  }
  if (!hasResponse) {  // the caller doesn't need the text
    _logger.Debug(fmt::format("http request ack, response code: {0}", answer.Code));
    co_return Framework::Right<std::string>("without_response");
  }
  std::string text = Framework::DecodeUtf8(answer.Body);
  _logger.Debug(fmt::format("http request ack, response: {0}, response code: {1}", text, answer.Code));
  co_return Framework::Right(std::move(text));
}

}  // namespace Zendrik::Game
