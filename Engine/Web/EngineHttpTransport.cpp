#include "Engine/Web/EngineHttpTransport.h"

namespace Engine {

using namespace Framework;
using Http::HttpResponse;

namespace {

constexpr std::size_t LargestAnswer = 1 << 20;  // a megabyte

// Returns the answer, or a text that says why there is none.
Awaiter<IEither<std::string, HttpResponse>> Await(Awaiter<WebResponse> sent) {
  WebResponse response = co_await std::move(sent);
  const bool hasFailed = response.Code < 1;
  if (hasFailed) co_return Left(std::move(response.Error));
  co_return Right(HttpResponse{response.Code, std::move(response.Body)});
}

}  // namespace

Awaiter<IEither<std::string, HttpResponse>> EngineHttpTransport::Send(std::string method, std::string url,
                                                                      Http::HttpHeaders headers, std::string content) {
  // The timeout is rounded up, because 0 would mean that there is no limit.
  const auto timeout = std::chrono::ceil<std::chrono::seconds>(_timeout);
  return Await(_web.Send({.Method = std::move(method),
                          .Url = std::move(url),
                          .Headers = std::move(headers),
                          .Body = std::move(content),
                          .TimeoutSeconds = static_cast<int>(timeout.count()),
                          .MaxBytes = LargestAnswer}));
}

}  // namespace Engine
