#pragma once

#include "Orvane.Local.Shared/Flags/Flags.h"
#include "Zendrik.Scripts/Features/Board/Locations/NewLocationModel.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"
#include "Zendrik.Scripts/Interface/Widgets/GenericWidget.h"

namespace Engine {
class Animation;
}
namespace DataBinding {
class TweenAnimation;
}

// The blinking button that is shown on the board as long as there is a new location. It opens the map.
namespace Zendrik::Game {

class ButtonsInteractableController;
class FlaggedButton;
struct PathSceneProvider;
class ScenariosService;
class InterfaceParticles;
class IWayOverGlobalMap;
class ZendrikStateMachine;

class NewLocationWidgetViewModel : public WidgetViewModel<> {
 public:
  NewLocationWidgetViewModel(NewLocationModel& location, ZendrikStateMachine& states, PathSceneProvider& scene,
                             ScenariosService& scenarios, ButtonsInteractableController& buttons,
                             IWayOverGlobalMap& map);

  const Property<Ref<Engine::Sprite>>& LocationIcon() const { return _location.LocationIcon; }
  Shared::AndFlag Interactable{true};

  // Opens the map, whose camera then flies to the new location.
  bool TryOpenGlobalMap();

  // CallLeave tells the button's view to play the clip "Hide".
  void Leave();
  Trigger CallLeave;

 private:
  NewLocationModel& _location;
  ZendrikStateMachine& _states;
  PathSceneProvider& _scene;
  ScenariosService& _scenarios;
  IWayOverGlobalMap& _map;
};

// `Animation` has the clips "Show" and "Hide".
struct NewLocationWidgetUIComponent : ViewComponent {
  Ref<FlaggedButton> OpenLocationWindowButton;
  Ref<Engine::Animation> Animation;
  Ref<Engine::Image> LocationImage, LocationBlinkImage;
  Ref<DataBinding::TweenAnimation> BlinkTween;
  Ref<InterfaceParticles> BlinkParticles;
  float BlinkDelay = 0;  // seconds between two blinks

  Engine::Signal<> OnHideAlmostEnded;
  void HideWidgetAnimationEvent() { OnHideAlmostEnded.Raise(); }

  static void DeclareFields(Framework::Fields<NewLocationWidgetUIComponent> fields);
  static void DeclareMethods(Engine::Methods<NewLocationWidgetUIComponent> methods);
};

class NewLocationWidgetView : public ActivationView<NewLocationWidgetViewModel, NewLocationWidgetUIComponent> {
 public:
  using ActivationView::ActivationView;

 private:
  void BindViewModel() override;
  void UnbindViewModel() override { _hide.Stop(); }
  void Activate() override;
  void Deactivate() override;
  void Blink();
  Awaiter<> PlayHide();

  Framework::Tasks _hide;
};

struct NewLocationWidgetViewFactory
    : ViewFactory<NewLocationWidgetUIComponent, NewLocationWidgetViewModel, NewLocationWidgetView> {};

struct NewLocationWidgetExecutor : BaseWidgetExecutor {
  NewLocationWidgetExecutor(IUIFeedbackContext& feedback, NewLocationWidgetViewModel& viewModel);
};

}  // namespace Zendrik::Game
