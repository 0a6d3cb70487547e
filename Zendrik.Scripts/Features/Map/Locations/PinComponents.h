#pragma once

#include <vector>

#include "Engine/Animation/Animation.h"
#include "Engine/Interface/Text.h"
#include "Orvane.DataBinding/Pointer/PointerHandlers.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.DataBinding/Tweens/Tween.h"
#include "Zendrik.Scripts/Interface/Screens/ViewComponent.h"

// The pins of the locations, as the scene of the map has them.
namespace Zendrik::Game {

// Also the states of a pin's group.
enum class GlobalMapLandingViewState { Passed, Current, Available, AvailableNew, Locked };

struct BasePinViewComponent : ViewComponent {
  Ref<Engine::Text> LandingNumText;
  Ref<DataBinding::EventSystemClickHandlerComponent> ClickHandlerComponent;
  Ref<Engine::Object> PinViewObject, CameraFocusPoint;

  Engine::Vector3 CameraFocusPosition() const { return CameraFocusPoint->Position(); }

  using Self = BasePinViewComponent;
  static constexpr Members<&Self::LandingNumText, &Self::ClickHandlerComponent, &Self::PinViewObject,
                           &Self::CameraFocusPoint>
      DeclareFields{};
};

// Stands on the pin of the current location.
struct CharacterPinViewComponent : BasePinViewComponent {
  Ref<Engine::Animation> CharacterPinAnimator;  // with the clip "Appear"

  using Self = CharacterPinViewComponent;
  static constexpr Framework::MembersAfter<BasePinViewComponent, &Self::CharacterPinAnimator> DeclareFields{};
};

struct LandingPinViewComponent : BasePinViewComponent {
  Ref<DataBinding::StateGroup> StateGroup;
  Ref<DataBinding::StateElementBase> PinAnimationState;  // 0 until it has begun to appear, then 1
  std::vector<Ref<DataBinding::TweenAnimation>> PinAnimations;
  std::string PinId;  // its path's, once it is bound

  using Self = LandingPinViewComponent;
  static constexpr Framework::MembersAfter<BasePinViewComponent, &Self::StateGroup, &Self::PinAnimationState,
                                           &Self::PinAnimations>
      DeclareFields{};
};

struct GlobalMapLandingPinsViewComponent : ViewComponent {
  Ref<CharacterPinViewComponent> CharacterPin;
  std::vector<Ref<LandingPinViewComponent>> LandingPins;  // in the order of the paths
  Engine::Curve LandingPinsAppearAnimationCurveInterval;  // seconds from one to the next

  using Self = GlobalMapLandingPinsViewComponent;
  static constexpr Members<&Self::CharacterPin, &Self::LandingPins, &Self::LandingPinsAppearAnimationCurveInterval>
      DeclareFields{};
};

}  // namespace Zendrik::Game
