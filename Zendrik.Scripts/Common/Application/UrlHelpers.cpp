/*
 * Splits the query of a URL into named values and joins such values into a query again, copying
 * the text as it stands.
 */
#include "Zendrik.Scripts/Common/Application/UrlHelpers.h"

#include <algorithm>

#include "Engine/Log/Logger.h"

namespace Zendrik::Game::UrlHelpers {
namespace {

// `text` is, for example, "id=7".
void AddParameter(Parameters& parameters, std::string_view text) {
  // Splits at the first "=", so "a=b=c" gives a the value "b=c", and "id=" gives id an empty
  // value. Text without "=" is skipped.
  const std::size_t equals = text.find('=');
  if (equals == text.npos) return;
  const std::string_view name = text.substr(0, equals);
  const std::string_view value = text.substr(equals + 1);
  parameters.Set(std::string(name), std::string(value));
}

}  // namespace

Parameters ParseUrlParams(std::string_view url) {
  if (url.empty()) {
    Engine::Logger::LogWarning("Empty url was passed", std::string_view("client"));
    return {};
  }
  std::size_t separator = url.find('?');
  if (separator == url.npos) {
    Engine::Logger::LogError("No url params found", std::string_view("client"));
    return {};
  }

  // Each parameter begins after "?" or "&", and ends before the next "&".
  Parameters parameters;
  // In "a?id=7&from=Ann" the separator moves from 1 to 6 and then to 15, the length, which ends
  // the loop.
  while (separator < url.size()) {
    const std::size_t end = std::min(url.find('&', separator + 1), url.size());
    // If the URL ends in "?" or "&", this is an empty text, which AddParameter ignores.
    AddParameter(parameters, url.substr(separator + 1, end - separator - 1));
    separator = end;
  }
  return parameters;
}

std::string AppendUrlParams(std::string_view input, const Parameters& urlParams) {
  std::string query;
  // The "&" goes before every parameter except the first.
  for (const auto& [key, value] : urlParams) query += (query.empty() ? "" : "&") + key + "=" + value;
  return std::string(input) + "?" + query;
}

}  // namespace Zendrik::Game::UrlHelpers
