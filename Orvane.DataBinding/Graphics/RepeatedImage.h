#pragma once

#include "Engine/Interface/Graphic.h"

namespace DataBinding {

// Draws one sprite several times, such as three stars in a row:
//
//   "RepeatedImage": { "Sprite": "⭐", "SpriteSize": 48, "Repeats": [3, 1] }
//
// The copies are spread evenly over the rectangle: the centres of these three lie at 1/4, 2/4 and 3/4 of its width.
class RepeatedImage : public Engine::Graphic {
 public:
  Engine::Sprite* Sprite() const { return _sprite.Get(); }
  void SetSprite(Engine::Ref<Engine::Sprite> sprite) { Change(_sprite, sprite); }
  Engine::Vector2 SpriteSize() const { return _spriteSize; }
  void SetSpriteSize(Engine::Vector2 size) { Change(_spriteSize, size); }
  Engine::IntVector2 Repeats() const { return _repeats; }
  void SetRepeats(Engine::IntVector2 repeats) { Change(_repeats, repeats); }
  // For the copies in a row (axis 0) or in a column (axis 1).
  void SetRepeats(int axis, int value);
  // Draws the copies as large as the sprite itself is.
  void SetNativeSize();

  static void DeclareFields(Framework::Fields<RepeatedImage> fields);

 private:
  template <class T>
  void Change(T& member, const T& value) {
    const bool isChanged = member != value;
    member = value;
    if (isChanged) SetVerticesDirty();
  }
  void PopulateMesh(Engine::Quads& quads) override;

  Engine::Ref<Engine::Sprite> _sprite;
  Engine::Vector2 _spriteSize;
  Engine::IntVector2 _repeats{1, 1};
};

}  // namespace DataBinding
