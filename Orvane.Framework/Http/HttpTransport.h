#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "Orvane.Framework/Promises/Awaiter.h"
#include "Orvane.Framework/Results/Either.h"

namespace Framework::Http {

using HttpHeaders = std::vector<std::pair<std::string, std::string>>;

struct HttpResponse {
  std::int32_t StatusCode = 0;
  std::string Data;
};

// The answer is a Right, whatever its status is, even 404. If there is no answer at all, a Left says why.
struct IHttpTransport {
  virtual ~IHttpTransport() = default;
  virtual Awaiter<IEither<std::string, HttpResponse>> Send(std::string method, std::string url,
                                                           HttpHeaders headers = {}, std::string content = {}) = 0;
};

}  // namespace Framework::Http
