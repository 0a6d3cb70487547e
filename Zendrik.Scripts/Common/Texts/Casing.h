#pragma once

#include <string>
#include <string_view>

// For names in ASCII.
namespace Zendrik::Game {

// "XMLParser" gives "xml_parser".
std::string CamelToSnakeCase(std::string_view text);
// "snake_case" gives "SnakeCase"; what is all in capitals stays so, and "MY_ID" gives "MYID".
std::string SnakeToCamelCase(std::string_view text);
std::string LowerFirstLetter(std::string text);

// -1 for what is no digit.
constexpr int CharToInt(char digit) {
  return digit >= '0' && digit <= '9' ? digit - '0' : -1;
}

}  // namespace Zendrik::Game
