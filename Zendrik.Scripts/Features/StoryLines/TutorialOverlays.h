#pragma once

#include "Engine/Interface/Rectangle.h"
#include "Engine/Rendering/Sprite.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"
#include "Zendrik.Scripts/Interface/Screens/AvailableForPopupViewObserver.h"

// What the tutorial lays over the game: a shade, a frame around what the player is to touch, and a hand that points.
namespace Zendrik::Game {

struct TutorialFadeModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;

  static constexpr Members<&TutorialFadeModel::IsActive> DeclareFields;
};

class TutorialFadeViewModel final : public SingletonViewModel<TutorialFadeModel>, public IAvailableForPopupView {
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
class TutorialFrameViewModel final : public SingletonViewModel<TutorialFrameModel>, public IAvailableForPopupView {
 public:
  void SetTarget(Engine::Rectangle* target);
  void SetMaskSprite(Engine::Sprite* sprite);
  void SetShift(Engine::Vector2 shift);
  void SetMargin(Engine::Vector2 margin);

 private:
  bool HideOnBackButton() const override { return false; }
};

// From above, and from below.
enum class FingerPositionType { UpDown, DownUp };

struct StoryLineFistModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  RectTransformReactivePropertyAsset CursorRect;  // the tip of the finger is at its middle
  Int32ReactivePropertyAsset FingerState;

  using Self = StoryLineFistModel;
  static constexpr Members<&Self::IsActive, &Self::CursorRect, &Self::FingerState> DeclareFields;
};

// It is placed once it has its view.
class StoryLineFistViewModel final : public SingletonViewModel<StoryLineFistModel>, public IAvailableForPopupView {
 public:
  Engine::Rectangle& CursorRect() const { return *Model().CursorRect.Value(); }

 private:
  bool HideOnBackButton() const override { return false; }
};

}  // namespace Zendrik::Game
