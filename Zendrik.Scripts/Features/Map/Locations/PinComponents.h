#pragma once

#include <vector>

#include "Engine/Animation/Animation.h"
#include "Engine/Interface/Text.h"
#include "Orvane.DataBinding/Pointer/PointerHandlers.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.DataBinding/Tweens/Tween.h"
#include "Zendrik.Scripts/Interface/Screens/ViewComponent.h"

// The components of the locations' pins in the scene of the map.
namespace Zendrik::Game {

// AvailableNew is the last location that the player can go to, if they haven't been there yet. Pins and windows have a
// look for each value, in this order.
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

// This pin stands at the same place as the pin of the current location.
struct CharacterPinViewComponent : BasePinViewComponent {
  Ref<Engine::Animation> CharacterPinAnimator;  // with the clip "Appear"

  using Self = CharacterPinViewComponent;
  static constexpr Framework::MembersAfter<BasePinViewComponent, &Self::CharacterPinAnimator> DeclareFields{};
};

struct LandingPinViewComponent : BasePinViewComponent {
  Ref<DataBinding::StateGroup> StateGroup;               // shows the location's GlobalMapLandingViewState
  Ref<DataBinding::StateElementBase> PinAnimationState;  // 0 before the pin begins to appear, then 1
  std::vector<Ref<DataBinding::TweenAnimation>> PinAnimations;
  std::string PinId;  // the id of the location; empty until the pins are shown

  using Self = LandingPinViewComponent;
  static constexpr Framework::MembersAfter<BasePinViewComponent, &Self::StateGroup, &Self::PinAnimationState,
                                           &Self::PinAnimations>
      DeclareFields{};
};

struct GlobalMapLandingPinsViewComponent : ViewComponent {
  Ref<CharacterPinViewComponent> CharacterPin;
  std::vector<Ref<LandingPinViewComponent>> LandingPins;  // in the order of the locations
  Engine::Curve LandingPinsAppearAnimationCurveInterval;  // how many seconds after one pin the next one appears

  using Self = GlobalMapLandingPinsViewComponent;
  static constexpr Members<&Self::CharacterPin, &Self::LandingPins, &Self::LandingPinsAppearAnimationCurveInterval>
      DeclareFields{};
};

}  // namespace Zendrik::Game
