#pragma once

#include <string>
#include <utility>

#include "Engine/Objects/Entity.h"

namespace Engine {

// Authored data that belongs to no object: looks, settings, the steps of a story. All who refer to a loaded asset see
// the same one; it is destroyed by whoever owns it.
class DataAsset : public Entity {
 public:
  const std::string& Name() const override { return _name; }
  void SetName(std::string name) { _name = std::move(name); }

  // Called once its stored fields have been read, or copied from another asset.
  virtual void OnLoaded() {}

 private:
  std::string _name;
};

}  // namespace Engine
