#pragma once

#include <string>
#include <string_view>

// For names in ASCII.
namespace Zendrik::Game {

// "XMLParser" gives "xml_parser".
std::string CamelToSnakeCase(std::string_view text);

}  // namespace Zendrik::Game
