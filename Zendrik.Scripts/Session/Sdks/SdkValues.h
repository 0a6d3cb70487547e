#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <utility>
#include <variant>
#include <vector>

// What is handed to the SDKs of outside services. Each SDK is an interface in this folder and a service of the root. It
// is called on the main thread and answers there, whichever thread the service behind it uses.
namespace Zendrik::Game {

using TextMap = std::map<std::string, std::string>;
// In their own order.
using LinkParameters = std::vector<std::pair<std::string, std::string>>;
using SdkParameters = std::vector<std::pair<std::string, std::variant<std::string, std::int64_t>>>;

}  // namespace Zendrik::Game
