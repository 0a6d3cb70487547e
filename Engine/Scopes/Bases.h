#pragma once

#include <typeinfo>
#include <vector>

// What the compiler has written down about the bases of a class, so that no class has to list them again.
namespace Engine {

// The class, then each of its public bases once, direct or not.
std::vector<const std::type_info*> SelfAndBases(const std::type_info& type);
// An object of exactly that class as one of its bases; null when the base is none, or is there twice.
void* AsBase(void* object, const std::type_info& type, const std::type_info& base);

}  // namespace Engine
