#pragma once

#include <string>
#include <string_view>

// Changes between the ways to write names, such as "snake_case" and "CamelCase". Only for names in ASCII.
namespace Zendrik::Game {

// Returns "xml_parser" for "XMLParser".
std::string CamelToSnakeCase(std::string_view text);
// Returns "SnakeCase" for "snake_case". A name in capitals keeps them: "MY_ID" gives "MYID".
std::string SnakeToCamelCase(std::string_view text);
std::string LowerFirstLetter(std::string text);

constexpr int CharToInt(char digit) {
  return digit >= '0' && digit <= '9' ? digit - '0' : -1;
}

}  // namespace Zendrik::Game
