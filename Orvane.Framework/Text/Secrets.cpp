#include "Orvane.Framework/Text/Secrets.h"

#include "Orvane.Framework/Text/Url.h"

namespace Framework {

std::string WithoutSecret(std::string text, std::string_view secret) {
  constexpr std::string_view mark = "...";
  if (secret.size() < 8) return text;
  for (const std::string& form : {std::string(secret), EscapeForm(secret)}) {
    for (std::size_t at = 0; (at = text.find(form, at)) != text.npos; at += mark.size()) {
      text.replace(at, form.size(), mark);
    }
  }
  return text;
}

}  // namespace Framework
