#pragma once

#include "Engine/Interface/Graphic.h"

namespace DataBinding {

// One sprite several times, spread evenly over the rectangle and clear of its edges: a row of pips.
//
//   "RepeatedImage": { "Sprite": "⭐", "SpriteSize": 48, "Repeats": [3, 1] }
class RepeatedImage : public Engine::Graphic {
 public:
  Engine::Sprite* Sprite() const { return _sprite.Get(); }
  void SetSprite(Engine::Ref<Engine::Sprite> sprite) { Change(_sprite, sprite); }
  Engine::Vector2 SpriteSize() const { return _spriteSize; }
  void SetSpriteSize(Engine::Vector2 size) { Change(_spriteSize, size); }
  Engine::IntVector2 Repeats() const { return _repeats; }
  void SetRepeats(Engine::IntVector2 repeats) { Change(_repeats, repeats); }
  // Throws for another axis than 0 and 1.
  void SetRepeats(int axis, int value);
  // Gives each copy the sprite's size.
  void SetNativeSize();

  static void DeclareFields(Framework::Fields<RepeatedImage> fields);

 private:
  template <class T>
  void Change(T& member, const T& value) {
    if (std::exchange(member, value) != value) SetVerticesDirty();
  }
  void PopulateMesh(Engine::Quads& quads) override;

  Engine::Ref<Engine::Sprite> _sprite;
  Engine::Vector2 _spriteSize;
  Engine::IntVector2 _repeats{1, 1};
};

}  // namespace DataBinding
