#pragma once

#include <deque>
#include <memory>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderHooks.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"

namespace Zendrik::Game {

struct BuilderSceneProvider;
class BuilderScreenUIPresenter;
struct BuildingGroupModel;

// Shows and hides groups of cards one after the other, so that their clips never overlap. When the screen is hidden or
// its cards are forced, the groups that wait take or give back their cards at once, and nothing is played.
class BuildingGroupQueue final : public IWorkedBaseActivatable {
 public:
  BuildingGroupQueue(Shared::IUser& user, BuilderScreenUIPresenter& screen, BuilderSceneProvider& scene)
      : _user(user), _screen(screen), _scene(scene) {}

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
  void Settle();
  // Hands the cards out, or takes them back.
  void Apply(const Operation& operation) const;
  bool IsRaided(const BuildingGroupModel& group) const;
  // The call, for as long as the present operation runs.
  Completion WhileRunning(Completion call) const;

  Shared::IUser& _user;
  BuilderScreenUIPresenter& _screen;
  BuilderSceneProvider& _scene;
  std::deque<Operation> _operations;
  std::shared_ptr<char> _running;  // there while the first of them is carried out
  Subscription _forced;
};

}  // namespace Zendrik::Game
