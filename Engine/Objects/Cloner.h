#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "Engine/Objects/Object.h"

namespace Engine {

// Copies an object with everything inside it, in two steps. The copied fields get the values that the original has at
// the second step, so the original may still be filled between the steps.
class Cloner {
 public:
  // First step: makes the objects and components, whose fields still have their default values.
  std::unique_ptr<Object> Clone(const Object& source);
  // Second step: copies the fields. A reference to something inside the original becomes one to the same thing inside
  // the copy. Parts of the copy that have been destroyed since are left out.
  void CopyFields();

 private:
  // An object or component that is copied (From), and its copy (To).
  struct Part {
    std::uint64_t Source;  // the instance id of From
    const Entity* From;
    Ref<Entity> To;
  };
  struct Filled {
    const Component* From;
    Ref<Component> To;
  };

  std::vector<Part> _parts;
  std::vector<Filled> _components;
};

}  // namespace Engine
