#pragma once

#include <deque>
#include <memory>

#include "Zendrik.Scripts/Features/Base/States/BuilderHooks.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"

namespace Zendrik::Game {

struct BuilderSceneProvider;
class BuilderScreenUIPresenter;
struct BuildingGroupModel;

// Shows and hides the cards of the base in groups. Each group waits until the group before it has appeared or
// disappeared, so that their animations never overlap.
//
// If a lesson shows or hides all cards at once, or if the base's screen is hidden, no group has to wait any longer: all
// cards appear or disappear without animations.
class BuildingGroupQueue final : public IWorkedBaseActivatable {
 public:
  BuildingGroupQueue(BuilderScreenUIPresenter& screen, BuilderSceneProvider& scene) : _screen(screen), _scene(scene) {}

  void Show(BuildingGroupModel& group, bool immediately) { Enqueue({&group, true, immediately}); }
  void Hide(BuildingGroupModel& group, bool immediately) { Enqueue({&group, false, immediately}); }

  Awaiter<> StateActivateAsync(CancellationToken) override;
  void StateDeactivate() override;

 private:
  struct Operation {
    BuildingGroupModel* Group;
    bool Shows, Immediately;
  };

  void Enqueue(Operation operation);
  void TryStart();
  void Execute(Operation operation);
  void OnExecuted(const Operation& operation);
  void ExecuteShow(const Operation& operation, const Completion& onShown);
  void ShowWhenSceneRests(const Completion& onShown);
  void ExecuteHide(const Operation& operation, const Completion& onHidden);
  void Settle();
  static void GiveCards(const BuildingGroupModel& group);
  static void TakeCardsAway(const BuildingGroupModel& group);
  Completion IfStillRunning(Completion call) const;

  BuilderScreenUIPresenter& _screen;
  BuilderSceneProvider& _scene;
  std::deque<Operation> _operations;
  std::shared_ptr<char> _running;  // exists while the first operation is carried out; IfStillRunning watches it
  Subscription _forced;
};

}  // namespace Zendrik::Game
