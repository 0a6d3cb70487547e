#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <utility>
#include <variant>
#include <vector>

// Types of the values that are passed to SDKs. An SDK is the library of an outside service, such as for crash reports.
// Each SDK has an interface in this folder.
namespace Zendrik::Game {

using TextMap = std::map<std::string, std::string>;
// Unlike a TextMap, these lists keep the order of their entries.
using LinkParameters = std::vector<std::pair<std::string, std::string>>;
using SdkParameters = std::vector<std::pair<std::string, std::variant<std::string, std::int64_t>>>;

}  // namespace Zendrik::Game
