#include "Engine/Content/References.h"

#include <algorithm>

namespace Engine {

// Looks through `level`, then through all children of its objects, and so on. Stops at the first level where something
// is found.
std::vector<Object*> FindNearest(std::vector<Object*> level, std::string_view path) {
  // Only the first name of a path may be at any depth. For "Panel/Title", "Title" must be a direct child of "Panel".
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

Object* FindNearest(Object& root, std::string_view name, Framework::FunctionRef<bool(Object&)> fits) {
  std::vector<Object*> queue{&root};  // objects that are less deep come first
  for (std::size_t i = 0; i < queue.size(); ++i) {
    Object& object = *queue[i];
    if (object.Name() == name && fits(object)) return &object;
    for (const auto& child : object.Children()) queue.push_back(child.get());
  }
  return nullptr;
}

// If the reference needs a component, `target` can also be the object that has it.
bool PointTo(const ReferenceType& type, void* reference, Entity& target) {
  if (type.Set(reference, target)) return true;
  const auto* const object = dynamic_cast<Object*>(&target);
  if (!object) return false;
  return std::ranges::any_of(object->Components(),
                             [&](const auto& component) { return type.Set(reference, *component); });
}

}  // namespace Engine
