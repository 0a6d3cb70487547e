#pragma once

#include <string_view>
#include <vector>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Objects/Object.h"

// These functions find the object that a reference in the content names.
namespace Engine {

// Finds the objects with this name or path, such as "Panel/Title", among the objects in `level` and everything inside
// them. Returns only the uppermost ones: if an object in `level` has this name, the objects inside it aren't searched
// any more.
std::vector<Object*> FindNearest(std::vector<Object*> level, std::string_view path);
// Returns the object with this name that is nearest to the root, and for which `fits` returns true. This may be the
// root itself. Returns null if there is none.
Object* FindNearest(Object& root, std::string_view name, Framework::FunctionRef<bool(Object&)> fits);
// Points the reference to this entity. If it is an object, but the reference needs a component, takes the first one
// that fits. Returns false if nothing fits.
bool PointTo(const ReferenceType& type, void* reference, Entity& target);

}  // namespace Engine
