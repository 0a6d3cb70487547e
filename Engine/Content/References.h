#pragma once

#include <string_view>
#include <vector>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Objects/Object.h"

// Finds the objects to which references in the content lead, such as "#Panel/Title".
namespace Engine {

// Finds the objects with this name, or with a path such as "Panel/Title", among the objects in `level` and everything
// inside them. Returns only those that are least deep: objects further down are looked at only if nothing was found
// above.
std::vector<Object*> FindNearest(std::vector<Object*> level, std::string_view path);
// If there are several such objects, returns the one that is nearest to the root, which may be the root itself. Returns
// null if there is none.
Object* FindNearest(Object& root, std::string_view name, Framework::FunctionRef<bool(Object&)> fits);
// If `target` is an object, but the reference needs a component, it refers to the first component of the object that
// fits. Returns false if nothing fits.
bool PointTo(const ReferenceType& type, void* reference, Entity& target);

}  // namespace Engine
