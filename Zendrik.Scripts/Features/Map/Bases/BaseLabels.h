#pragma once

#include "Zendrik.Scripts/Interface/Screens/ViewComponent.h"
#include "Zendrik.Scripts/Interface/Views/ViewModel.h"

namespace Engine {
class Animation;
class Localize;
}  // namespace Engine
namespace DataBinding {
class EventSystemClickHandlerComponent;
class StateGroup;
}  // namespace DataBinding
namespace Zendrik::Shared {
class IUser;
}

// The names on the markers of the bases. A tap leads to the current base, or shows a finished one.
namespace Zendrik::Game {

struct CompletedBuildersModel;
struct GlobalMapSceneProvider;
class InputService;
class LockGlobalMapPinsUtility;
class NextBuilderDescriptionContext;
class ZendrikStateMachine;

struct GlobalMapBuilderWidgetComponent : ViewComponent {
  enum class State { Locked, Available };

  Ref<Engine::Localize> Localize;
  Ref<DataBinding::StateGroup> StateGroup;
  Ref<Engine::Animation> LockedTooltipAnimation;
  Ref<DataBinding::EventSystemClickHandlerComponent> ClickHandler;
  std::string BuilderId;  // once it is bound

  static void DeclareFields(Framework::Fields<GlobalMapBuilderWidgetComponent> fields);
};

struct GlobalMapBuilderWidgetViewModel : ViewModel<> {
  GlobalMapBuilderWidgetViewModel(std::string_view builderId, int index) : BuilderId(builderId), BuilderIndex(index) {}

  const std::string BuilderId;
  const int BuilderIndex;
  Trigger LockedAnimationTrigger;
  // That of the current base was tapped.
  Trigger SuccessClick;
};

// A service of the session.
class GlobalMapBuildersPinsViewModel : public ViewModel<> {
 public:
  using Label = GlobalMapBuilderWidgetViewModel;

  GlobalMapBuildersPinsViewModel(Shared::IUser& user, ZendrikStateMachine& states, CompletedBuildersModel& completed,
                                 NextBuilderDescriptionContext& nextBuilder, InputService& input,
                                 LockGlobalMapPinsUtility& locks, GlobalMapSceneProvider& scene);

  // The labels have their views.
  Property<bool> IsReady;
  const std::vector<std::unique_ptr<Label>>& BuildersPins() const { return _labels; }

  bool IsReached(const Label& label) const;
  void ClickHandler(Label& label);

 private:
  Awaiter<> SwitchToCompletedBuilder(std::string builderId);

  Shared::IUser& _user;
  ZendrikStateMachine& _states;
  CompletedBuildersModel& _completed;
  NextBuilderDescriptionContext& _nextBuilder;
  InputService& _input;
  LockGlobalMapPinsUtility& _locks;
  GlobalMapSceneProvider& _scene;
  std::vector<std::unique_ptr<Label>> _labels;
};

}  // namespace Zendrik::Game
