#include "Engine/Content/References.h"

#include <algorithm>

namespace Engine {

// Returns the nearest objects with this path. Looks at all objects of a level, and goes down to their children only if
// none of them was the right one.
std::vector<Object*> FindNearest(std::vector<Object*> level, std::string_view path) {
  // Only the first name of a path may be at any depth. For "Panel/Title", "Title" must be a child of "Panel".
  const std::size_t slash = path.find('/');
  const std::string_view firstName = path.substr(0, slash);

  std::vector<Object*> found;
  while (found.empty() && !level.empty()) {
    std::vector<Object*> nextLevel;
    for (Object* object : level) {
      if (object->Name() == firstName) {
        Object* const named = slash == path.npos ? object : object->FindChild(path.substr(slash + 1));
        if (named) found.push_back(named);
      }
      for (const auto& child : object->Children()) nextLevel.push_back(child.get());
    }
    level = std::move(nextLevel);
  }
  return found;
}

// Returns the object with this name that is nearest to the root, and for which `fits` returns true. Returns null if
// there is none.
Object* FindNearest(Object& root, std::string_view name, Framework::FunctionRef<bool(Object&)> fits) {
  std::vector<Object*> queue{&root};  // objects that are less deep come first
  for (std::size_t i = 0; i < queue.size(); ++i) {
    Object& object = *queue[i];
    if (object.Name() == name && fits(object)) return &object;
    for (const auto& child : object.Children()) queue.push_back(child.get());
  }
  return nullptr;
}

// Points a reference to the target. If the target is an object, but the reference needs a component, points it to the
// first component of the object that fits.
bool PointTo(const ReferenceType& type, void* reference, Entity& target) {
  if (type.Set(reference, target)) return true;
  const auto* const object = dynamic_cast<Object*>(&target);
  if (!object) return false;
  return std::ranges::any_of(object->Components(),
                             [&](const auto& component) { return type.Set(reference, *component); });
}

}  // namespace Engine
