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

// The blinking button that stays on the HUD for as long as a new location waits for the player.
namespace Zendrik::Game {

class ButtonsInteractableController;
class FlaggedButton;
class GameStateMachineModel;
struct PathSceneProvider;
class ScenariosService;

class NewLocationWidgetViewModel : public WidgetViewModel<> {
 public:
  NewLocationWidgetViewModel(NewLocationModel& location, GameStateMachineModel& game, PathSceneProvider& scene,
                             ScenariosService& scenarios, ButtonsInteractableController& buttons);

  const Property<Ref<Engine::Sprite>>& LocationIcon() const { return _location.LocationIcon; }
  Shared::AndFlag Interactable{true};

  // The player asks for the way to the location.
  Trigger LocationRequested;
  // Refused while the board is busy, or is not where the player is.
  bool TryOpenLocation();

  // Has its view play the hide clip and hide it then. Without a view it is hidden at once.
  void Leave();
  Trigger CallLeave;

 private:
  NewLocationModel& _location;
  GameStateMachineModel& _game;
  PathSceneProvider& _scene;
  ScenariosService& _scenarios;
};

// Its animation has the clips "Show" and "Hide".
struct NewLocationWidgetUIComponent : ViewComponent {
  Ref<FlaggedButton> OpenLocationWindowButton;
  Ref<Engine::Animation> Animation;
  Ref<Engine::Image> LocationImage, LocationBlinkImage;
  Ref<DataBinding::TweenAnimation> BlinkTween;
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
  Awaiter<> PlayHide();

  Framework::Tasks _hide;
};

struct NewLocationWidgetViewFactory
    : ViewFactory<NewLocationWidgetUIComponent, NewLocationWidgetViewModel, NewLocationWidgetView> {};

struct NewLocationWidgetExecutor : BaseWidgetExecutor {
  NewLocationWidgetExecutor(IUIFeedbackContext& feedback, NewLocationWidgetViewModel& viewModel);
};

}  // namespace Zendrik::Game
