#include "Orvane.Local.Shared/Names/ProfanityValidator.h"

#include <algorithm>
#include <locale>

#include "Orvane.Framework/Text/Utf8.h"

namespace Zendrik::Shared {
namespace {

std::u32string ToCharacters(std::string_view input) {
  const std::string text = Framework::DecodeUtf8(input);
  std::u32string characters;
  for (std::string_view rest = text; !rest.empty();) characters += Framework::TakeCharacter(rest);
  return characters;
}

// Every character becomes one other, so that places in both texts are the same.
std::u32string ToUpper(std::u32string text) {
  static const std::locale unicode("C.UTF-8");
  for (char32_t& c : text) c = static_cast<char32_t>(std::toupper(static_cast<wchar_t>(c), unicode));
  return text;
}

}  // namespace

std::optional<std::string> ProfanityValidator::Process(std::string_view input, bool replace) const {
  std::u32string text = ToCharacters(input);
  std::u32string upper = ToUpper(text);
  for (const std::string& rule : _rulesProvider.Rules()) {
    const std::u32string word = ToUpper(ToCharacters(rule));
    if (std::ranges::all_of(word, Framework::IsWhiteSpace)) continue;
    std::size_t found = upper.find(word);
    if (found == upper.npos) continue;
    if (!replace) return rule;

    std::u32string masked;
    std::size_t end = 0;
    for (; found != upper.npos; found = upper.find(word, end)) {
      masked.append(text, end, found - end).append(U"****");
      end = found + word.size();
    }
    text = masked.append(text, end);
    upper = ToUpper(text);
  }
  if (!replace) return std::nullopt;
  std::string result;
  for (const char32_t c : text) Framework::AppendCharacter(result, c);
  return result;
}

}  // namespace Zendrik::Shared
