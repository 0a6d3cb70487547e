#include "Zendrik.Scripts/Features/Map/Bases/BaseLabels.h"

#include "Engine/Text/Localize.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.DataBinding/Pointer/PointerHandlers.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Consts.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Base/BuilderViewDescription.h"
#include "Zendrik.Scripts/Features/Base/States/CompletedBuildersModel.h"
#include "Zendrik.Scripts/Features/Base/States/NextBuilderDescriptionContext.h"
#include "Zendrik.Scripts/Features/Map/Bases/BaseMarkers.h"
#include "Zendrik.Scripts/Features/Map/LockGlobalMapPinsUtility.h"
#include "Zendrik.Scripts/Features/Map/Scene/GlobalMapState.h"
#include "Zendrik.Scripts/Interface/Views/View.h"
#include "Zendrik.Scripts/Session/Input/InputService.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {

void GlobalMapBuilderWidgetComponent::DeclareFields(Framework::Fields<GlobalMapBuilderWidgetComponent> fields) {
  using Self = GlobalMapBuilderWidgetComponent;
  Members<&Self::Localize, &Self::StateGroup, &Self::LockedTooltipAnimation, &Self::ClickHandler>()(fields);
}

GlobalMapBuildersPinsViewModel::GlobalMapBuildersPinsViewModel(Shared::IUser& user, ZendrikStateMachine& states,
                                                               CompletedBuildersModel& completed,
                                                               NextBuilderDescriptionContext& nextBuilder,
                                                               InputService& input, LockGlobalMapPinsUtility& locks,
                                                               GlobalMapSceneProvider& scene)
    : _user(user),
      _states(states),
      _completed(completed),
      _nextBuilder(nextBuilder),
      _input(input),
      _locks(locks),
      _scene(scene) {
  int index = 0;
  for (const std::string_view id : Shared::Consts::Builders::BUILDERS) {
    _labels.push_back(std::make_unique<Label>(id, index));
    ++index;
  }
}

bool GlobalMapBuildersPinsViewModel::IsReached(const Label& label) const {
  return label.BuilderIndex < _user.GetCounter("total_builder_amount").Amount();
}

// Called when the player taps the name of a base: opens this base, or tells that the player hasn't reached it yet.
void GlobalMapBuildersPinsViewModel::ClickHandler(Label& label) {
  const GlobalMapCameraSystem& camera = _scene.Root()->CameraSystem();
  const bool isFlying = camera.IsCurrentProcess();
  const bool isForbiddenByLesson = _locks.IsLockBuilder(label.BuilderId);
  if (isFlying || isForbiddenByLesson) return;

  if (!IsReached(label)) {
    label.LockedAnimationTrigger.Call();
    return;
  }
  const Shared::BuilderDescription* const current = _user.CurrentBuilder().Value();
  const bool isCurrent = current && current->Id() == label.BuilderId;
  const bool isCutscene = camera.CameraScenarioType != GlobalMapCameraScenarioType::None;
  if (isCurrent) {
    label.SuccessClick.Call();  // a lesson may wait for this tap
    // After the flight to the next base, the map shows it for a moment. The player's choice ends this.
    _nextBuilder.SetManualContext();
    Forget(_states.SwitchToBuilder());
  } else if (!isCutscene) {  // during a cut-scene, only the current base can be opened
    Forget(SwitchToCompletedBuilder(label.BuilderId));
  }
}

Awaiter<> GlobalMapBuildersPinsViewModel::SwitchToCompletedBuilder(std::string builderId) {
  _completed.ClickedBuilderId.SetValue(std::move(builderId));  // this base is going to be opened
  _nextBuilder.SetManualContext();                             // the player has chosen to go there, not a story
  _input.SetActiveInput(false);
  const Awaiter<> opened = _states.SwitchToCompletedBuilder();

  // `co_await opened` would throw if the base can't be loaded, but the player must be able to press buttons again.
  if (!opened.IsCompleted()) co_await Framework::CancellableWait(opened.Waiters());
  _input.SetActiveInput(true);
  opened.GetResult();  // throws if the base couldn't be loaded
}

class GlobalMapBuilderWidgetView : public View<GlobalMapBuilderWidgetViewModel, GlobalMapBuilderWidgetComponent> {
 public:
  GlobalMapBuilderWidgetView(GlobalMapBuilderWidgetViewModel& label, GlobalMapBuilderWidgetComponent& component,
                             GlobalMapBuildersPinsViewModel& bases)
      : View(label, component), _bases(bases) {}

 private:
  // Shows the name of a base on the map. A tap on it opens the base, or a tooltip if the player hasn't reached the base
  // yet.
  void BindViewModel() override {
    namespace Clips = DataBinding::AnimationExtension;
    Instance().BuilderId = ViewModel().BuilderId;  // by this id, a lesson of the tutorial finds the label
    const bool isReached = _bases.IsReached(ViewModel());
    Instance().StateGroup->SetState(isReached);
    Clips::Reset(*Instance().LockedTooltipAnimation);
    Listen(Instance().ClickHandler->PointerClick, [this](auto&) { _bases.ClickHandler(ViewModel()); });
    Listen(ViewModel().LockedAnimationTrigger, [this] { Clips::PlayFromStart(*Instance().LockedTooltipAnimation); });
    StartTask(ShowName());
  }

  Awaiter<> ShowName() {
    const auto look =
        co_await ViewDescriptionManager::GetViewDescriptionOrPlain<BuilderViewDescription>(Instance().BuilderId);
    Instance().Localize->SetTerm(look->ShortName);
    ViewDescriptionManager::Release(look);
  }

  GlobalMapBuildersPinsViewModel& _bases;
};

class GlobalMapBuildersPinsController : public IStateActivatable<GlobalMapState> {
 public:
  // Called when the map opens. Shows the name of each base at its marker. In code, a base is a "builder".
  GlobalMapBuildersPinsController(GlobalMapBuildersPinsViewModel& viewModel, GlobalMapSceneProvider& scene)
      : _viewModel(viewModel) {
    for (std::size_t i = 0; i < viewModel.BuildersPins().size(); ++i) {
      const auto& label = viewModel.BuildersPins()[i];
      const auto& marker = scene.Root()->Holder->Pins.at(i);
      _views.push_back(MakeView<GlobalMapBuilderWidgetView>(*label, *marker->BuilderWidget, viewModel));
    }
    viewModel.IsReady.SetValueWithCallChanged(true);  // a lesson may wait for this
  }

  Awaiter<> StateActivateAsync(CancellationToken) override { return _viewModel.Activate(); }

  void StateDeactivate() override {
    _viewModel.Close();
    _viewModel.IsReady.SetValue(false);
    for (const auto& view : _views) view->Dispose();
  }

 private:
  GlobalMapBuildersPinsViewModel& _viewModel;
  std::vector<std::unique_ptr<ViewBase>> _views;
};

namespace {

const Register<GlobalMapBuilderWidgetComponent> classes;
const Services<CompletedBuildersModel, LockGlobalMapPinsUtility, GlobalMapBuildersPinsViewModel,
               GlobalMapBuildersPinsController>
    services;

}  // namespace
}  // namespace Zendrik::Game
