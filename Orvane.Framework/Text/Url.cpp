#include "Orvane.Framework/Text/Url.h"

#include <fmt/format.h>

namespace Framework {

namespace {

// Replaces each character that has a meaning in addresses by "%" and its number: "&" by "%26". A space becomes `space`.
std::string Escape(std::string_view text, std::string_view space) {
  constexpr std::string_view plain = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_.~";
  std::string escaped;
  for (const char character : text) {
    if (plain.find(character) != plain.npos) {
      escaped += character;
    } else if (character == ' ') {
      escaped += space;
    } else {
      escaped += fmt::format("%{:02X}", static_cast<unsigned char>(character));
    }
  }
  return escaped;
}

}  // namespace

std::string EscapeUrl(std::string_view text) {
  return Escape(text, "%20");
}
std::string EscapeForm(std::string_view text) {
  return Escape(text, "+");
}

}  // namespace Framework
