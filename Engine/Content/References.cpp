#include "Engine/Content/References.h"

#include <algorithm>

namespace Engine {

std::vector<Object*> FindNamed(const std::vector<std::unique_ptr<Object>>& objects, std::string_view path) {
  const std::size_t slash = path.find('/');
  std::vector<Object*> found;
  for (const auto& object : objects) {
    if (object->Name() == path.substr(0, slash)) {
      Object* named = slash == path.npos ? object.get() : object->FindChild(path.substr(slash + 1));
      if (named) found.push_back(named);
    }
    std::ranges::copy(FindNamed(object->Children(), path), std::back_inserter(found));
  }
  return found;
}

bool PointTo(const ReferenceType& type, void* reference, Entity& target) {
  if (type.Set(reference, target)) return true;
  const auto* object = dynamic_cast<Object*>(&target);
  return object && std::ranges::any_of(object->Components(),
                                       [&](const auto& component) { return type.Set(reference, *component); });
}

}  // namespace Engine
