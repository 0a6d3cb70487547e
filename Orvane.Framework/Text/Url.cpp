#include "Orvane.Framework/Text/Url.h"

#include <fmt/format.h>

namespace Framework {

namespace {

std::string Escape(std::string_view text, std::string_view space) {
  constexpr std::string_view plain = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_.~";
  std::string escaped;
  for (const char c : text) {
    if (plain.find(c) != plain.npos) {
      escaped += c;
    } else if (c == ' ') {
      escaped += space;
    } else {
      escaped += fmt::format("%{:02X}", static_cast<unsigned char>(c));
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
