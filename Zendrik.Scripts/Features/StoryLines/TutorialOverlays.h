#pragma once

#include "Engine/Interface/Rectangle.h"
#include "Engine/Rendering/Sprite.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"
#include "Zendrik.Scripts/Interface/Screens/AvailableForPopupViewObserver.h"

// What the tutorial shows on top of the game: a shade, a frame around what the player has to touch, and a hand that
// points at it.
namespace Zendrik::Game {

struct TutorialFadeModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;

  static constexpr Members<&TutorialFadeModel::IsActive> DeclareFields;
};

// Darkens the screen.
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

// Each Set function does nothing if the value stays the same.
class TutorialFrameViewModel final : public SingletonViewModel<TutorialFrameModel>, public IAvailableForPopupView {
 public:
  void SetTarget(Engine::Rectangle* target);
  void SetMaskSprite(Engine::Sprite* sprite);
  // Moves the frame away from the middle of its target.
  void SetShift(Engine::Vector2 shift);
  // Sets how much larger than its target the frame is.
  void SetMargin(Engine::Vector2 margin);

 private:
  bool HideOnBackButton() const override { return false; }
};

// Says whether the tutorial's hand points at something from above or from below.
enum class FingerPositionType { UpDown, DownUp };

struct StoryLineFistModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive;
  RectTransformReactivePropertyAsset CursorRect;  // the tip of the finger points at its middle
  Int32ReactivePropertyAsset FingerState;

  using Self = StoryLineFistModel;
  static constexpr Members<&Self::IsActive, &Self::CursorRect, &Self::FingerState> DeclareFields;
};

// The hand with which the tutorial points at something. Before you move CursorRect, wait until the view has been
// loaded.
class StoryLineFistViewModel final : public SingletonViewModel<StoryLineFistModel>, public IAvailableForPopupView {
 public:
  Engine::Rectangle& CursorRect() const { return *Model().CursorRect.Value(); }

 private:
  bool HideOnBackButton() const override { return false; }
};

}  // namespace Zendrik::Game
