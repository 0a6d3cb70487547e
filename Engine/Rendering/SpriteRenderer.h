#pragma once

#include "Engine/Rendering/Renderer.h"

// Shows pictures and texts in the world. These three show dice that face the camera, a gem that lies on the ground, and
// a text:
//
//   { "SpriteRenderer": { "Sprite": "🎲", "Size": [0.8, 0.8], "FacesCamera": true } }
//   { "rotation": [90, 0, 0], "SpriteRenderer": "💎" }
//   { "scale": [0.01, 0.01, 0.01], "Canvas": { "Mode": "WorldSpace" }, "Rectangle": "300x80", "Billboard": {},
//     "Text": { "Text": "+5", "Outline": 4 } }
namespace Engine {

class Sprite;

// Shows a sprite in the world. It stands upright, can be seen from both sides, and no light changes its colours.
//
// Two properties can hide a part of the sprite. "_ClippingHeightMinMax" contains two heights in the world: what is
// below the first or above the second can't be seen. With "_Gleam", only an upright stripe of the sprite can be seen,
// as if a gleam ran over it: at 0 the stripe is at the left edge, and at 1 at the right one. "_Gleam" must be set in
// the PropertyBlock, and has no effect in a material.
class SpriteRenderer : public Renderer {
 public:
  Ref<Engine::Sprite> Sprite;
  Vector2 Size{1, 1};  // the sprite is as large as fits into this without being stretched; (0, 0) means its own size
  bool FacesCamera = false;

  void Draw(RenderQueue& queue, const Matrix& toWorld) const override;
  static void DeclareFields(Framework::Fields<SpriteRenderer> fields);
};

// Turns its object towards the main camera in each frame.
struct Billboard : Component {
  void LateUpdate() override;
};

}  // namespace Engine
