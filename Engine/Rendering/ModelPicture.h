#pragma once

#include "Engine/Objects/Object.h"
#include "Engine/Rendering/Sprite.h"

// A picture of a template, which fills it: screens show the world's own models as they show any other sprite.
//
//   "PineIcon": { "Sprite": { "Texture": { "ModelPicture": "Pine" } } }
//
// It is drawn once, when it is first to be shown; a screen that brings many fills in a few a frame. The template is not
// brought to life: what moves it or makes it up has to be authored.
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
  void Prepare() override;
  static constexpr Framework::Members<&ModelPicture::Model, &ModelPicture::From, &ModelPicture::Zoom,
                                      &ModelPicture::Middle, &Texture::Size>
      DeclareFields{};

  // As many of those that are to be shown.
  static void DrawWaiting(Graphics& graphics, int& most);

 private:
  void Draw(Graphics& graphics);

  bool _isPrepared = false;
};

}  // namespace Engine
