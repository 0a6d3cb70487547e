#include "Engine/Web/EngineHttpTransport.h"

namespace Engine {

using namespace Framework;
using Http::HttpResponse;

namespace {

Awaiter<IEither<std::string, HttpResponse>> Await(Awaiter<WebResponse> sent) {
  WebResponse response = co_await std::move(sent);
  if (response.Code < 1) co_return Left(std::move(response.Error));
  co_return Right(HttpResponse{response.Code, std::move(response.Body)});
}

}  // namespace

Awaiter<IEither<std::string, HttpResponse>> EngineHttpTransport::Send(std::string method, std::string url,
                                                                      Http::HttpHeaders headers, std::string content) {
  return Await(_web.Send({.Method = std::move(method),
                          .Url = std::move(url),
                          .Headers = std::move(headers),
                          .Body = std::move(content),
                          .TimeoutSeconds = static_cast<int>(std::chrono::ceil<std::chrono::seconds>(_timeout).count()),
                          .MaxBytes = 1 << 20}));
}

}  // namespace Engine
