#include "Orvane.Framework/Text/Secrets.h"

#include "Orvane.Framework/Text/Url.h"

namespace Framework {

std::string WithoutSecret(std::string text, std::string_view secret) {
  if (secret.size() < 8) return text;
  for (const std::string& form : {std::string(secret), EscapeForm(secret)}) {
    std::string rest;
    std::size_t end = 0;
    for (std::size_t at; (at = text.find(form, end)) != text.npos; end = at + form.size()) {
      rest.append(text, end, at - end).append("...");
    }
    text = rest.append(text, end);
  }
  return text;
}

}  // namespace Framework
