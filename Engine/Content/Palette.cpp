#include "Engine/Content/Palette.h"

#include <charconv>
#include <cstdint>

#include "Engine/Content/Assets.h"

namespace Engine {
namespace {

const Register<Palette> paletteClasses;

std::optional<std::uint32_t> WholeNumber(std::string_view digits, int base) {
  std::uint32_t number = 0;
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number, base);
  return error == std::errc() && end == digits.data() + digits.size() ? std::optional(number) : std::nullopt;
}

std::optional<Color> FromHex(std::string_view digits) {
  const std::optional<std::uint32_t> number = WholeNumber(digits, 16);
  if (!number || (digits.size() != 6 && digits.size() != 8)) return std::nullopt;
  const std::uint32_t all = digits.size() == 6 ? *number << 8 | 0xFF : *number;
  const auto part = [all](int shift) { return static_cast<float>(all >> shift & 0xFF) / 255; };
  return Color{part(24), part(16), part(8), part(0)};
}

}  // namespace

std::optional<Color> ParseColor(std::string_view text, Framework::FunctionRef<const Palette*(std::string_view)> find) {
  if (const std::size_t space = text.rfind(' '); space != text.npos && text.ends_with('%')) {
    const std::optional<std::uint32_t> percent = WholeNumber(text.substr(space + 1, text.size() - space - 2), 10);
    std::optional<Color> color = percent ? ParseColor(text.substr(0, space), find) : std::nullopt;
    if (color) color->A = static_cast<float>(*percent) / 100;
    return color;
  }
  if (text.starts_with('#')) return FromHex(text.substr(1));
  const std::size_t slash = text.find('/');
  const Palette* palette = find(slash == text.npos ? "Palette" : text.substr(0, slash));
  const Color* color = palette ? palette->Colors.Find(std::string(text.substr(slash + 1))) : nullptr;
  return color ? std::optional(*color) : std::nullopt;
}

std::optional<Color> ParseColor(std::string_view text) {
  return ParseColor(text, [](std::string_view key) {
    return Assets::Exists() ? dynamic_cast<const Palette*>(Assets::Current().LoadForGood(key)) : nullptr;
  });
}

}  // namespace Engine
