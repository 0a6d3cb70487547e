/*
 * Turns calls for signing in and managing an account into HTTP requests, and their answers into
 * typed messages or error texts. Each public method builds an address from the caller's URL, hands
 * the request to the transport, and passes the pending answer to Await with the texts that must
 * stay out of errors. Await picks the success status by the type of the answer, and ErrorOf words
 * the other statuses. The methods are not coroutines themselves, so their reference parameters are
 * used only until they return.
 */
#include "Orvane.Framework/Http/HttpProtocol.h"

#include <fmt/format.h>

#include <algorithm>
#include <string_view>

#include "Orvane.Framework/Text/Secrets.h"
#include "Orvane.Framework/Text/Url.h"
#include "Orvane.Framework/Text/Utf8.h"

namespace Framework::Http {

namespace {

const HttpHeaders JsonContent{{"Content-Type", "application/json"}};

// HTTP statuses of the service.
constexpr std::int32_t Succeeded = 200;
constexpr std::int32_t SucceededWithoutContent = 204;
constexpr std::int32_t Refused = 400;
constexpr std::int32_t NotUnderstood = 422;

// "https://host/old?a=1" and "login" give "https://host/login?a=1".
std::string BuildUri(std::string_view url, std::string_view path) {
  // Without a "#", find gives npos and substr keeps the whole text.
  const std::string_view address = url.substr(0, url.find('#'));
  // Without a "?", this is the size of the address, so the query appended below is empty.
  const std::size_t query = std::min(address.find('?'), address.size());

  // The old path begins at the first "/" that isn't part of "https://".
  const std::size_t scheme = address.find("://");
  const std::size_t host = scheme == address.npos ? 0 : scheme + 3;
  const std::size_t hostEnd = std::min(address.find('/', host), query);
  return fmt::format("{}/{}{}", address.substr(0, hostEnd), path, address.substr(query));
}

// For instance "https://host/guest?device_id=abc".
std::string BuildUri(std::string_view url, std::string_view path, std::string_view name, std::string_view value) {
  std::string uri = BuildUri(url, path);
  const bool hasQuery = uri.find('?') != uri.npos;
  if (!hasQuery) {
    uri += '?';
  } else if (uri.back() != '?') {
    uri += '&';
  }
  return fmt::format("{}{}={}", uri, name, EscapeForm(value));
}

// Statuses 400 and 422 carry an explanation in the body, as plain text and as JSON. Any other
// status is given by its number, even a success status that the request doesn't expect, such as
// 200 for Bind.
std::string ErrorOf(const HttpResponse& response) {
  if (response.StatusCode == Refused) return DecodeUtf8(response.Data);
  if (response.StatusCode == NotUnderstood) {
    const auto error = ReadMessage<ErrorResponse>(response.Data);
    return error ? error->Message : "invalid_content";
  }
  return fmt::format("StatusCode is {}", response.StatusCode);
}

// A service may repeat in its errors what was sent to it, so the `secrets` are removed from them.
template <class T>
HttpProtocol::Reply<T> Await(Awaiter<IEither<std::string, HttpResponse>> sent, std::vector<std::string> secrets) {
  // Both parameters are taken by value, because the coroutine may still need them after its caller
  // has returned.
  const auto reply = co_await std::move(sent);
  if (reply.IsLeft()) co_return Left(reply.AsLeft());  // there is no answer
  const HttpResponse& response = reply.AsRight();

  constexpr bool hasMessage = !std::is_same_v<T, Unit>;
  if constexpr (hasMessage) {
    if (response.StatusCode == Succeeded) {
      auto message = ReadMessage<T>(response.Data);
      // A success status is not enough: a body that lacks a member also ends as an error.
      if (!message) co_return Left<std::string>("invalid_content");
      co_return Right(std::move(*message));
    }
  } else {
    // Only Bind uses Unit. It expects status 204, and the body isn't read.
    if (response.StatusCode == SucceededWithoutContent) co_return Right(Unit());
  }

  std::string error = ErrorOf(response);
  // This runs after ErrorOf has decoded the body, so the secrets are searched for in the final
  // text.
  for (const std::string& secret : secrets) error = WithoutSecret(std::move(error), secret);
  co_return Left(std::move(error));
}

}  // namespace

HttpProtocol::Reply<TokenResponse> HttpProtocol::Guest(const std::string& url, const std::string& deviceId) {
  auto sent = _transport.Send("POST", BuildUri(url, "guest", "device_id", deviceId));
  return Await<TokenResponse>(std::move(sent), /*secrets=*/{deviceId});
}

HttpProtocol::Reply<GameResponse> HttpProtocol::Game(const std::string& url, const std::string& authToken) {
  auto sent = _transport.Send("POST", BuildUri(url, "game", "auth_token", authToken));
  return Await<GameResponse>(std::move(sent), /*secrets=*/{authToken});
}

HttpProtocol::Reply<TokenResponse> HttpProtocol::Register(const std::string& url, const std::string& deviceId,
                                                          const AuthorizationInfo& info, const std::string& metadata) {
  std::vector<std::string> secrets = SecretsOf(info);  // must not appear in an error
  // The device id travels in the address rather than in the info, so SecretsOf doesn't know it.
  secrets.push_back(deviceId);
  auto sent = _transport.Send("POST", BuildUri(url, "register", "device_id", deviceId), JsonContent,
                              WriteMessage(FullAuthorizationInfo{info, metadata}));
  return Await<TokenResponse>(std::move(sent), std::move(secrets));
}

HttpProtocol::Reply<TokenResponse> HttpProtocol::Login(const std::string& url, const AuthorizationInfo& info) {
  std::vector<std::string> secrets = SecretsOf(info);  // must not appear in an error
  auto sent = _transport.Send("POST", BuildUri(url, "login"), JsonContent, WriteMessage(info));
  return Await<TokenResponse>(std::move(sent), std::move(secrets));
}

HttpProtocol::Reply<std::vector<BindingsResponseElement>> HttpProtocol::GetBindings(const std::string& url,
                                                                                    const std::string& authToken) {
  // The path is the same as in Bind; only the method tells reading from adding.
  auto sent = _transport.Send("GET", BuildUri(url, "binding", "auth_token", authToken));
  return Await<std::vector<BindingsResponseElement>>(std::move(sent), /*secrets=*/{authToken});
}

// Adds a way to sign in to the player's account.
HttpProtocol::Reply<Unit> HttpProtocol::Bind(const std::string& url, const std::string& authToken,
                                             const AuthorizationInfo& info, const std::string& metadata) {
  std::vector<std::string> secrets = SecretsOf(info);  // must not appear in an error
  secrets.push_back(authToken);
  auto sent = _transport.Send("POST", BuildUri(url, "binding", "auth_token", authToken), JsonContent,
                              WriteMessage(FullAuthorizationInfo{info, metadata}));
  return Await<Unit>(std::move(sent), std::move(secrets));
}

}  // namespace Framework::Http
