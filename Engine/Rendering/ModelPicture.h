#pragma once

#include "Engine/Objects/Object.h"
#include "Engine/Rendering/Sprite.h"

// Takes a picture of a 3D model, so that screens can show the model like any other sprite. The model fills the whole
// picture.
//
//   "PineIcon": { "Sprite": { "Texture": { "ModelPicture": "Pine" } } }
//
// The picture is drawn once, when it is first needed. If a screen needs many, only a few are drawn in each frame. The
// components of the model don't run, so it must look right without them.
namespace Engine {

class Graphics;

class ModelPicture : public Texture {
 public:
  Ref<Object> Model;
  Vector3 From{0.5f, 0.45f, -1};  // the direction from the model to the camera
  float Zoom = 1;
  Vector2 Middle{0.5f,
                 0.5f};  // the part of the model that is in the middle of the picture: (0, 0) is its lower left corner

  ModelPicture() {
    Size = {256, 256};
    ShrinksSmoothly = true;
  }

  void OnLoaded() override;
  void Prepare() override;
  static constexpr Framework::Members<&ModelPicture::Model, &ModelPicture::From, &ModelPicture::Zoom,
                                      &ModelPicture::Middle, &Texture::Size>
      DeclareFields{};

  // Draws at most this many pictures that are needed but not drawn yet, and subtracts their number from `most`.
  static void DrawWaiting(Graphics& graphics, int& most);

 private:
  void Draw(Graphics& graphics);

  bool _isPrepared = false;
};

}  // namespace Engine
