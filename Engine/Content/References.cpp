#include "Engine/Content/References.h"

#include <algorithm>

namespace Engine {

std::vector<Object*> FindNearest(std::vector<Object*> level, std::string_view path) {
  const std::size_t slash = path.find('/');
  std::vector<Object*> found;
  while (found.empty() && !level.empty()) {
    std::vector<Object*> below;
    for (Object* object : level) {
      if (object->Name() == path.substr(0, slash)) {
        Object* named = slash == path.npos ? object : object->FindChild(path.substr(slash + 1));
        if (named) found.push_back(named);
      }
      for (const auto& child : object->Children()) below.push_back(child.get());
    }
    level = std::move(below);
  }
  return found;
}

Object* FindNearest(Object& root, std::string_view name, Framework::FunctionRef<bool(Object&)> fits) {
  std::vector<Object*> queue{&root};
  for (std::size_t i = 0; i < queue.size(); ++i) {
    Object& object = *queue[i];
    if (object.Name() == name && fits(object)) return &object;
    for (const auto& child : object.Children()) queue.push_back(child.get());
  }
  return nullptr;
}

bool PointTo(const ReferenceType& type, void* reference, Entity& target) {
  if (type.Set(reference, target)) return true;
  const auto* object = dynamic_cast<Object*>(&target);
  return object && std::ranges::any_of(object->Components(),
                                       [&](const auto& component) { return type.Set(reference, *component); });
}

}  // namespace Engine
