#pragma once

#include "Engine/Rendering/Renderer.h"

// Pictures and words in the world:
//
//   { "SpriteRenderer": { "Sprite": "🎲", "Size": [0.8, 0.8], "FacesCamera": true } }
//   { "rotation": [90, 0, 0], "SpriteRenderer": "💎" }                                     lies on the ground
//   { "scale": [0.01, 0.01, 0.01], "Canvas": { "Mode": "WorldSpace" }, "Rectangle": "300x80", "Billboard": {},
//     "Text": { "Text": "+5", "Outline": 4 } }
namespace Engine {

class Sprite;

// Stands upright like a Quad, unlit, and is seen from both sides. With the vector "_ClippingHeightMinMax" in its
// material or its own values, it shows only between those two heights of the world; with the number "_Gleam" in its
// own, only a stripe around that share of its width.
class SpriteRenderer : public Renderer {
 public:
  Ref<Engine::Sprite> Sprite;
  Vector2 Size{1, 1};  // the sprite keeps its proportions within it; zero stands for the sprite's own size
  bool FacesCamera = false;

  void Draw(RenderQueue& queue, const Matrix& toWorld) const override;
  static void DeclareFields(Framework::Fields<SpriteRenderer> fields);
};

// Keeps its object turned like the main camera.
struct Billboard : Component {
  void LateUpdate() override;
};

}  // namespace Engine
