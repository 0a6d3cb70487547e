#include "Orvane.Framework/Http/HttpProtocol.h"

#include <fmt/format.h>

#include <string_view>

#include "Orvane.Framework/Text/Secrets.h"
#include "Orvane.Framework/Text/Url.h"
#include "Orvane.Framework/Text/Utf8.h"

namespace Framework::Http {

namespace {

const HttpHeaders JsonContent{{"Content-Type", "application/json"}};

// The path takes the place of the address's own; its query stays.
std::string BuildUri(std::string_view url, std::string_view path) {
  url = url.substr(0, url.find('#'));
  const std::size_t query = std::min(url.find('?'), url.size());
  const std::size_t scheme = url.find("://");
  const std::size_t end = std::min(url.find('/', scheme == url.npos ? 0 : scheme + 3), query);
  return fmt::format("{}/{}{}", url.substr(0, end), path, url.substr(query));
}
std::string BuildUri(std::string_view url, std::string_view path, std::string_view name, std::string_view value) {
  std::string uri = BuildUri(url, path);
  const char* separator = uri.find('?') == uri.npos ? "?" : uri.back() == '?' ? "" : "&";
  return fmt::format("{}{}{}={}", uri, separator, name, EscapeForm(value));
}

std::string ErrorOf(const HttpResponse& response) {
  if (response.StatusCode == 400) return DecodeUtf8(response.Data);
  if (response.StatusCode == 422) {
    const auto error = ReadMessage<ErrorResponse>(response.Data);
    return error ? error->Message : "invalid_content";
  }
  return fmt::format("StatusCode is {}", response.StatusCode);
}

// The secrets are what was sent; a service may repeat them in its errors.
template <class T>
HttpProtocol::Reply<T> Await(Awaiter<IEither<std::string, HttpResponse>> sent, std::vector<std::string> secrets) {
  const auto reply = co_await std::move(sent);
  if (reply.IsLeft()) co_return Left(reply.AsLeft());
  const HttpResponse& response = reply.AsRight();
  if constexpr (std::is_same_v<T, Unit>) {
    if (response.StatusCode == 204) co_return Right(Unit());
  } else if (response.StatusCode == 200) {
    auto message = ReadMessage<T>(response.Data);
    if (!message) co_return Left<std::string>("invalid_content");
    co_return Right(std::move(*message));
  }
  std::string error = ErrorOf(response);
  for (const std::string& secret : secrets) error = WithoutSecret(std::move(error), secret);
  co_return Left(std::move(error));
}

}  // namespace

HttpProtocol::Reply<TokenResponse> HttpProtocol::Guest(const std::string& url, const std::string& deviceId) {
  // A guest is known by the device alone, so its id is as good as a token.
  return Await<TokenResponse>(_transport.Send("POST", BuildUri(url, "guest", "device_id", deviceId)), {deviceId});
}

HttpProtocol::Reply<GameResponse> HttpProtocol::Game(const std::string& url, const std::string& authToken) {
  return Await<GameResponse>(_transport.Send("POST", BuildUri(url, "game", "auth_token", authToken)), {authToken});
}

HttpProtocol::Reply<TokenResponse> HttpProtocol::Register(const std::string& url, const std::string& deviceId,
                                                          const AuthorizationInfo& info, const std::string& metadata) {
  std::vector<std::string> secrets = SecretsOf(info);
  secrets.push_back(deviceId);
  return Await<TokenResponse>(_transport.Send("POST", BuildUri(url, "register", "device_id", deviceId), JsonContent,
                                              WriteMessage(FullAuthorizationInfo{info, metadata})),
                              std::move(secrets));
}

HttpProtocol::Reply<TokenResponse> HttpProtocol::Login(const std::string& url, const AuthorizationInfo& info) {
  return Await<TokenResponse>(_transport.Send("POST", BuildUri(url, "login"), JsonContent, WriteMessage(info)),
                              SecretsOf(info));
}

HttpProtocol::Reply<std::vector<BindingsResponseElement>> HttpProtocol::GetBindings(const std::string& url,
                                                                                    const std::string& authToken) {
  return Await<std::vector<BindingsResponseElement>>(
      _transport.Send("GET", BuildUri(url, "binding", "auth_token", authToken)), {authToken});
}

HttpProtocol::Reply<Unit> HttpProtocol::Bind(const std::string& url, const std::string& authToken,
                                             const AuthorizationInfo& info, const std::string& metadata) {
  std::vector<std::string> secrets = SecretsOf(info);
  secrets.push_back(authToken);
  return Await<Unit>(_transport.Send("POST", BuildUri(url, "binding", "auth_token", authToken), JsonContent,
                                     WriteMessage(FullAuthorizationInfo{info, metadata})),
                     std::move(secrets));
}

}  // namespace Framework::Http
