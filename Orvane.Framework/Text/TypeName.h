#pragma once

#include <string>
#include <typeinfo>

namespace Framework {

// Without namespaces and outer classes: "Toast".
std::string TypeName(const std::type_info& type);
// With namespaces and outer classes: "Game::Screens::Toast".
std::string FullTypeName(const std::type_info& type);

}  // namespace Framework
