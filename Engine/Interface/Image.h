#pragma once

#include "Engine/Objects/Component.h"
#include "Engine/Rendering/Sprite.h"

namespace Engine {

// The place of an object in the interface: a share of its parent's area, given by two corners, and a size beyond it.
struct Rectangle : Component {
  Vector2 AnchorMin{0.5f, 0.5f};
  Vector2 AnchorMax{0.5f, 0.5f};
  Vector2 Size{100, 100};

  static void DeclareFields(Framework::Fields<Rectangle> fields);
};

// Shows a sprite.
class Image : public Component {
 public:
  Engine::Sprite* Sprite() const { return _sprite.Get(); }
  void SetSprite(Ref<Engine::Sprite> sprite);

  void OnEnabled() override { SetAllDirty(); }

  static void DeclareFields(Framework::Fields<Image> fields);

 protected:
  // Called whenever all of it has to be drawn anew.
  virtual void SetAllDirty() {}

 private:
  Ref<Engine::Sprite> _sprite;
};

}  // namespace Engine
