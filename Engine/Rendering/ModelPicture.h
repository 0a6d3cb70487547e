#pragma once

#include "Engine/Objects/Object.h"
#include "Engine/Rendering/Sprite.h"

// A picture of a template, which fills it: screens show the world's own models as they show any other sprite.
//
//   "PineIcon": { "Sprite": { "Texture": { "ModelPicture": "Pine" } } }
//
// It is drawn once, in one of the first frames after it was loaded, so that it costs no more than a file would. The
// template is not brought to life: what moves it or makes it up has to be authored.
namespace Engine {

class Graphics;

class ModelPicture : public Texture {
 public:
  Ref<Object> Model;
  Vector3 From{0.5f, 0.45f, -1};  // the side from which it is seen
  float Zoom = 1;
  Vector2 Middle{0.5f, 0.5f};  // what the zoom keeps in the middle, in shares of the whole from its lower left

  ModelPicture() {
    Size = {256, 256};
    ShrinksSmoothly = true;
  }

  void OnLoaded() override;
  static constexpr Framework::Members<&ModelPicture::Model, &ModelPicture::From, &ModelPicture::Zoom,
                                      &ModelPicture::Middle, &Texture::Size>
      DeclareFields{};

  // Some of those that wait for it.
  static void DrawAll(Graphics& graphics);

 private:
  void Draw(Graphics& graphics);
};

}  // namespace Engine
