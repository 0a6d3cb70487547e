#pragma once

#include <string_view>
#include <vector>

#include "Engine/Classes/FieldTypes.h"
#include "Engine/Objects/Object.h"

// How the text of a reference names its target.
namespace Engine {

// Those that "Name" or "Name/Child/Child" names and that lie least deep in and below these objects.
std::vector<Object*> FindNearest(std::vector<Object*> level, std::string_view path);
// The nearest object of the name, the root itself included, for which the call holds.
Object* FindNearest(Object& root, std::string_view name, Framework::FunctionRef<bool(Object&)> fits);
// Points the reference at the entity or, where that is an object, at its first component that fits. False when nothing
// does.
bool PointTo(const ReferenceType& type, void* reference, Entity& target);

}  // namespace Engine
