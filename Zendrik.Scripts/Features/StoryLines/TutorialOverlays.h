#pragma once

#include "Engine/Interface/Rectangle.h"
#include "Engine/Rendering/Sprite.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"

// What the tutorial lays over the game: a shade, and a frame around what the player is to touch.
namespace Zendrik::Game {

struct TutorialFadeModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;

  static constexpr Members<&TutorialFadeModel::IsActive> DeclareFields;
};

class TutorialFadeViewModel final : public SingletonViewModel<TutorialFadeModel> {
  bool HideOnBackButton() const override { return false; }
};

struct TutorialFrameModel : ModelAsset {
  RectTransformReactivePropertyAsset Target;
  BooleanReactivePropertyAsset IsActive;
  SpriteReactivePropertyAsset MaskSprite;  // the shape of the frame
  Vector2ReactivePropertyAsset Shift, Margin;

  using Self = TutorialFrameModel;
  static constexpr Members<&Self::Target, &Self::IsActive, &Self::MaskSprite, &Self::Shift, &Self::Margin>
      DeclareFields;
};

// The view hears only of values that differ.
class TutorialFrameViewModel final : public SingletonViewModel<TutorialFrameModel> {
 public:
  void SetTarget(Engine::Rectangle* target);
  void SetMaskSprite(Engine::Sprite* sprite);
  void SetShift(Engine::Vector2 shift);
  void SetMargin(Engine::Vector2 margin);

 private:
  bool HideOnBackButton() const override { return false; }
};

}  // namespace Zendrik::Game
