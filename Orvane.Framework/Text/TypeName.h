#pragma once

#include <string>
#include <typeinfo>

namespace Framework {

// Returns the name of a class as messages show it, without its namespaces and outer classes: "Toast".
std::string TypeName(const std::type_info& type);
// Returns the name of a class with its namespaces and outer classes: "Game::Screens::Toast".
std::string FullTypeName(const std::type_info& type);

}  // namespace Framework
