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

std::string ToText(const std::u32string& characters) {
  std::string text;
  for (const char32_t c : characters) Framework::AppendCharacter(text, c);
  return text;
}

// Each character is replaced with exactly one, so that a word has the same position in both texts.
std::u32string ToUpper(std::u32string text) {
  static const std::locale unicode("C.UTF-8");
  for (char32_t& c : text) c = static_cast<char32_t>(std::toupper(static_cast<wchar_t>(c), unicode));
  return text;
}

// `upper` is the text in upper case, and the word must be in upper case, too.
std::u32string MaskWord(const std::u32string& text, const std::u32string& upper, const std::u32string& word) {
  std::u32string masked;
  std::size_t end = 0;  // of the word's last occurrence
  for (std::size_t found = upper.find(word); found != upper.npos; found = upper.find(word, end)) {
    masked.append(text, end, found - end);
    masked.append(U"****");
    end = found + word.size();
  }
  masked.append(text, end);
  return masked;
}

}  // namespace

// Returns the first bad word, or nothing. If `replace` is true, returns the text with all bad words masked instead.
std::optional<std::string> ProfanityValidator::Process(std::string_view input, bool replace) const {
  std::u32string text = ToCharacters(input);
  std::u32string upper = ToUpper(text);
  for (const std::string& rule : _rulesProvider.Rules()) {
    const std::u32string word = ToUpper(ToCharacters(rule));
    const bool isBlank = std::ranges::all_of(word, Framework::IsWhiteSpace);  // an empty line in the list of words
    if (isBlank || upper.find(word) == upper.npos) continue;

    if (!replace) return rule;
    text = MaskWord(text, upper, word);
    upper = ToUpper(text);
  }
  if (!replace) return std::nullopt;
  return ToText(text);
}

}  // namespace Zendrik::Shared
