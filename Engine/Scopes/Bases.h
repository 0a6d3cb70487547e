#pragma once

#include <typeinfo>
#include <vector>

// Finds the base classes of a class at run time. The compiler stores them for dynamic_cast, so no class has to list
// them.
namespace Engine {

// Returns the class itself, then all its public bases, and their bases too. Each is in the list once.
std::vector<const std::type_info*> SelfAndBases(const std::type_info& type);
// Converts a pointer to an object into a pointer to one of its bases. `type` must be the exact class of the object.
// Returns null if this class has no such base, or inherits it twice.
void* AsBase(void* object, const std::type_info& type, const std::type_info& base);

}  // namespace Engine
