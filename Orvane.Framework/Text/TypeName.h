#pragma once

#include <string>
#include <typeinfo>

namespace Framework {

// The name of a class without its namespaces and outer classes, as texts for people name it.
std::string TypeName(const std::type_info& type);
// The name with all of them: "Game::Screens::Toast".
std::string FullTypeName(const std::type_info& type);

}  // namespace Framework
