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
// Two properties show only a part of it. "_ClippingHeightMinMax" cuts off all that is below the first or above the
// second of two heights in the world. "_Gleam" leaves only an upright stripe, for a gleam that runs over a thing: 0 is
// the left edge, and 1 the right one. Only the renderer's own PropertyBlock can set "_Gleam".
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
