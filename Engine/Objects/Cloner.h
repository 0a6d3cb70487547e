#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "Engine/Objects/Object.h"

namespace Engine {

// Copies a tree in two steps, for a source whose fields are filled in between.
class Cloner {
 public:
  // The same objects with the same components, whose fields are as their constructors leave them.
  std::unique_ptr<Object> Clone(const Object& source);
  // Gives what is left of the copy the stored fields of its source. References into the source's tree point into the
  // copy.
  void CopyFields();

 private:
  struct Part {
    std::uint64_t Source;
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
