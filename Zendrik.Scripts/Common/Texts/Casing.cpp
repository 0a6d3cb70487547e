#include "Zendrik.Scripts/Common/Texts/Casing.h"

namespace Zendrik::Game {
namespace {

bool IsUpperAt(std::string_view text, std::size_t at) {
  return at < text.size() && text[at] >= 'A' && text[at] <= 'Z';
}
bool IsLowerAt(std::string_view text, std::size_t at) {
  return at < text.size() && text[at] >= 'a' && text[at] <= 'z';
}
char UpperAt(std::string_view text, std::size_t at) {
  return IsLowerAt(text, at) ? static_cast<char>(text[at] - 'a' + 'A') : text[at];
}
char LowerAt(std::string_view text, std::size_t at) {
  return IsUpperAt(text, at) ? static_cast<char>(text[at] - 'A' + 'a') : text[at];
}

}  // namespace

std::string CamelToSnakeCase(std::string_view text) {
  std::string snake;
  for (std::size_t at = 0; at < text.size(); ++at) {
    snake += LowerAt(text, at);

    // A new word begins at a capital letter that has a small letter before or after it. In "XMLParser", this is the P,
    // but not the M or the L.
    const bool isNextUpper = IsUpperAt(text, at + 1);
    const bool hasLowerBeside = IsLowerAt(text, at) || IsLowerAt(text, at + 2);
    if (isNextUpper && hasLowerBeside) snake += '_';
  }
  return snake;
}

std::string SnakeToCamelCase(std::string_view text) {
  // A text in capitals keeps them: "MY_ID" gives "MYID".
  const bool isAllUpper = text.find_first_of("abcdefghijklmnopqrstuvwxyz") == text.npos;

  std::string camel;
  for (std::size_t at = 0; at < text.size(); ++at) {
    if (text[at] == '_') continue;

    // In other texts, the first letter of each word becomes a capital, and all others become small. A word like "iPad"
    // keeps its small first letter, unless the text begins with it: "my_iPad" gives "Myipad".
    const bool isFirstOfText = camel.empty();
    const bool isFirstOfWord = isFirstOfText || text[at - 1] == '_';
    const bool isLikeIPad = !IsUpperAt(text, at) && IsUpperAt(text, at + 1);
    const bool staysSmall = isLikeIPad && !isFirstOfText;
    const bool becomesCapital = isFirstOfWord && !staysSmall;
    camel += becomesCapital || isAllUpper ? UpperAt(text, at) : LowerAt(text, at);
  }
  return camel;
}

std::string LowerFirstLetter(std::string text) {
  if (!text.empty()) text[0] = LowerAt(text, 0);
  return text;
}

}  // namespace Zendrik::Game
