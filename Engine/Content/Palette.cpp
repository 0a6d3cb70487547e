#include "Engine/Content/Palette.h"

#include <charconv>
#include <cstdint>

#include "Engine/Content/Assets.h"

namespace Engine {
namespace {

const Register<Palette> paletteClasses;

// Returns nothing if there is anything else in the text.
std::optional<std::uint32_t> WholeNumber(std::string_view digits, int base) {
  const char* const endOfText = digits.data() + digits.size();
  std::uint32_t number = 0;
  const auto [endOfNumber, error] = std::from_chars(digits.data(), endOfText, number, base);
  if (error != std::errc() || endOfNumber != endOfText) return std::nullopt;
  return number;
}

// Reads a colour such as "FFC83D", or "FFC83D80" with an opacity.
std::optional<Color> FromHex(std::string_view digits) {
  const std::optional<std::uint32_t> number = WholeNumber(digits, 16);
  const bool hasOpacity = digits.size() == 8;
  if (!number || (digits.size() != 6 && !hasOpacity)) return std::nullopt;

  // Red, green, blue and opacity have 8 bits each. The opacity is in the lowest 8 bits, and is full if it is left out.
  const std::uint32_t parts = hasOpacity ? *number : *number << 8 | 0xFF;
  const auto part = [parts](int shift) { return static_cast<float>(parts >> shift & 0xFF) / 255; };
  return Color{.R = part(24), .G = part(16), .B = part(8), .A = part(0)};
}

}  // namespace

std::optional<Color> ParseColor(std::string_view text, Framework::FunctionRef<const Palette*(std::string_view)> find) {
  // "Gold 60%" is the colour "Gold" with another opacity.
  const std::size_t space = text.rfind(' ');
  const bool hasOpacity = space != text.npos && text.ends_with('%');
  if (hasOpacity) {
    const std::string_view digits = text.substr(space + 1, text.size() - space - 2);
    const std::optional<std::uint32_t> percent = WholeNumber(digits, 10);
    if (!percent) return std::nullopt;
    std::optional<Color> color = ParseColor(text.substr(0, space), find);
    if (color) color->A = static_cast<float>(*percent) / 100;
    return color;
  }

  if (text.starts_with('#')) return FromHex(text.substr(1));

  // "Forest/Leaf" is a colour of the palette "Forest".
  const std::size_t slash = text.find('/');
  const Palette* const palette = find(slash == text.npos ? "Palette" : text.substr(0, slash));
  if (!palette) return std::nullopt;
  // Without a slash, the whole text is the name of the colour.
  const std::string name(text.substr(slash + 1));
  const Color* const color = palette->Colors.Find(name);
  return color ? std::optional(*color) : std::nullopt;
}

std::optional<Color> ParseColor(std::string_view text) {
  return ParseColor(text, [](std::string_view key) {
    return Assets::Exists() ? dynamic_cast<const Palette*>(Assets::Current().LoadForGood(key)) : nullptr;
  });
}

}  // namespace Engine
