#include "Orvane.Framework/Text/Secrets.h"

#include "Orvane.Framework/Text/Url.h"

namespace Framework {
namespace {

// `secret` must not be empty.
std::string ReplaceByDots(std::string_view text, std::string_view secret) {
  std::string replaced;
  for (std::size_t at = text.find(secret); at != text.npos; at = text.find(secret)) {
    replaced.append(text.substr(0, at)).append("...");
    text.remove_prefix(at + secret.size());
  }
  return replaced.append(text);
}

}  // namespace

std::string WithoutSecret(std::string text, std::string_view secret) {
  constexpr std::size_t shortestSecret = 8;  // a shorter one could be part of any word
  if (secret.size() < shortestSecret) return text;
  text = ReplaceByDots(text, secret);
  return ReplaceByDots(text, EscapeForm(secret));  // the secret as it looks within an address
}

}  // namespace Framework
