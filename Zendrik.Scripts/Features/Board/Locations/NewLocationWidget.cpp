#include "Zendrik.Scripts/Features/Board/Locations/NewLocationWidget.h"

#include "Engine/Interface/Image.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.DataBinding/Tweens/Tween.h"
#include "Zendrik.Scripts/Features/Board/Locations/IWayOverGlobalMap.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Interface/Components/FlaggedButton.h"
#include "Zendrik.Scripts/Interface/Effects/InterfaceParticles.h"
#include "Zendrik.Scripts/Interface/Hud/ButtonsInteractableController.h"
#include "Zendrik.Scripts/Session/States/ZendrikStateMachine.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {
namespace {

const Register<NewLocationWidgetUIComponent> classes;
const Services<NewLocationModel, NewLocationWidgetViewModel, NewLocationWidgetViewFactory> services;

// Hides the button for the new location when WidgetsManager wants to show another small panel.
class NewLocationWidgetStrategy : public WidgetGenericExecutorStrategy<NewLocationWidgetViewModel> {
 public:
  using WidgetGenericExecutorStrategy::WidgetGenericExecutorStrategy;

  Awaiter<> OnStopExecuting(BaseWidgetExecutor& executor, CancellationToken token) override {
    ViewModel.Leave();
    return WidgetGenericExecutorStrategy::OnStopExecuting(executor, std::move(token));
  }
};

}  // namespace

NewLocationWidgetExecutor::NewLocationWidgetExecutor(IUIFeedbackContext& feedback,
                                                     NewLocationWidgetViewModel& viewModel)
    : BaseWidgetExecutor(WidgetPriority::NewLocation,
                         std::make_unique<NewLocationWidgetStrategy>(feedback, viewModel)) {}

NewLocationWidgetViewModel::NewLocationWidgetViewModel(NewLocationModel& location, ZendrikStateMachine& states,
                                                       PathSceneProvider& scene, ScenariosService& scenarios,
                                                       ButtonsInteractableController& buttons, IWayOverGlobalMap& map)
    : _location(location), _states(states), _scene(scene), _scenarios(scenarios), _map(map) {
  buttons.Add(ButtonGroup::PathTopPanel, Interactable);
}

// The player has tapped the button that shows a new location. Opens the map, unless the board is busy.
bool NewLocationWidgetViewModel::TryOpenGlobalMap() {
  const bool isOnBoard = _states.StateMachineModel().IsIn<PathState>();
  if (!isOnBoard || _scenarios.NeedWait()) return false;
  const bool hasToChooseWay = _scene.Root()->IsMakingDecision;
  if (hasToChooseWay) return false;

  _map.RequestLandingCutscene();  // on the map, the camera will fly to the new location (the "landing")
  Forget(_states.SwitchToGlobalMap());
  return true;
}

void NewLocationWidgetViewModel::Leave() {
  if (!IsShown().Value()) return;
  const bool hasView = IsAttached.Value();
  if (hasView) {
    CallLeave.Call();  // the view plays the clip "Hide", and then closes the button
  } else {
    Close();
  }
}

void NewLocationWidgetUIComponent::DeclareFields(Framework::Fields<NewLocationWidgetUIComponent> fields) {
  using Self = NewLocationWidgetUIComponent;
  Members<&Self::OpenLocationWindowButton, &Self::Animation, &Self::LocationImage, &Self::LocationBlinkImage,
          &Self::BlinkTween, &Self::BlinkParticles, &Self::BlinkDelay>()(fields);
}

void NewLocationWidgetUIComponent::DeclareMethods(Engine::Methods<NewLocationWidgetUIComponent> methods) {
  methods("HideWidgetAnimationEvent", &NewLocationWidgetUIComponent::HideWidgetAnimationEvent);
}

void NewLocationWidgetView::BindViewModel() {
  NewLocationWidgetUIComponent& view = Instance();
  Follow(ViewModel().LocationIcon(), view.LocationImage);
  Follow(ViewModel().LocationIcon(), view.LocationBlinkImage);
  view.OpenLocationWindowButton->Interactable.AddUniqueFlag(ViewModel().Interactable);
  OnClick(view.OpenLocationWindowButton->Button, [this] { ViewModel().TryOpenGlobalMap(); });

  view.BlinkTween->EndDelay = view.BlinkDelay;
  Listen(view.BlinkTween->Complete, [this] { Blink(); });

  Listen(ViewModel().CallLeave, [this] { _hide.Start(PlayHide()); });

  // The clip "Hide" tells when the button has nearly disappeared: the next panel on the board may come up then.
  Keep(view.OnHideAlmostEnded.Listen(On<&IWidgetViewModel::HideAlmostEnded>(&ViewModel())));

  // The view model may have been opened while this view was still being loaded.
  if (ViewModel().IsShown().Value()) Activate();
}

void NewLocationWidgetView::Activate() {
  _hide.Stop();
  ActivationView::Activate();
  DataBinding::AnimationExtension::PlayFromStart(*Instance().Animation, "Show");
  Blink();
}

void NewLocationWidgetView::Blink() {
  Instance().BlinkTween->Play();
  Instance().BlinkParticles->Play();
}

void NewLocationWidgetView::Deactivate() {
  _hide.Stop();
  if (Root()) Instance().BlinkTween->Stop();
  ActivationView::Deactivate();
}

Awaiter<> NewLocationWidgetView::PlayHide() {
  co_await DataBinding::AnimationExtension::PlayFromStartAsync(Instance().Animation, "Hide");
  if (!IsDisposed()) DeactivateViewModel();
}

}  // namespace Zendrik::Game
