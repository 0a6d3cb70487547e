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

// The names of the bases on the map. A tap on a name takes the player to their current base, or shows a finished one.
// In code, a base is a "builder".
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
  Ref<Engine::Animation> LockedTooltipAnimation;  // tells that the player hasn't reached this base yet
  Ref<DataBinding::EventSystemClickHandlerComponent> ClickHandler;
  std::string BuilderId;  // the id of the base; empty until the labels are shown

  static void DeclareFields(Framework::Fields<GlobalMapBuilderWidgetComponent> fields);
};

struct GlobalMapBuilderWidgetViewModel : ViewModel<> {
  GlobalMapBuilderWidgetViewModel(std::string_view builderId, int index) : BuilderId(builderId), BuilderIndex(index) {}

  const std::string BuilderId;
  const int BuilderIndex;
  // Called when the player taps this base while it is still locked.
  Trigger LockedAnimationTrigger;
  // Called when the player taps the current base. A lesson may wait for this tap.
  Trigger SuccessClick;
};

class GlobalMapBuildersPinsViewModel : public ViewModel<> {
 public:
  using Label = GlobalMapBuilderWidgetViewModel;

  GlobalMapBuildersPinsViewModel(Shared::IUser& user, ZendrikStateMachine& states, CompletedBuildersModel& completed,
                                 NextBuilderDescriptionContext& nextBuilder, InputService& input,
                                 LockGlobalMapPinsUtility& locks, GlobalMapSceneProvider& scene);

  Property<bool> IsReady;  // true while the labels can be seen and tapped
  const std::vector<std::unique_ptr<Label>>& BuildersPins() const { return _labels; }

  bool IsReached(const Label& label) const;
  // Called when the player taps the name of a base.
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
