#include "Zendrik.Scripts/Features/Base/Cards/BuildingGroupQueue.h"

#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Zendrik.Scripts/Features/Base/Cards/BuildingCards.h"
#include "Zendrik.Scripts/Features/Base/Cards/BuildingModel.h"
#include "Zendrik.Scripts/Features/Base/Screen/BuilderScreen.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"

namespace Zendrik::Game {

const Services<BuildingGroupQueue> services;

Awaiter<> BuildingGroupQueue::StateActivateAsync(CancellationToken) {
  _forced = _screen.OnForceChangeCardsState.Listen(On<&BuildingGroupQueue::Settle>(this));
  co_return;
}

void BuildingGroupQueue::StateDeactivate() {
  _forced = {};
  _running.reset();
  _operations.clear();
}

void BuildingGroupQueue::Enqueue(Operation operation) {
  _operations.push_back(operation);
  TryStart();
}

void BuildingGroupQueue::TryStart() {
  if (_running || _operations.empty()) return;
  _running = std::make_shared<char>();
  Execute(_operations.front());
}

void BuildingGroupQueue::Settle() {
  _running.reset();
  for (const Operation& operation : std::exchange(_operations, {})) Apply(operation);
}

void BuildingGroupQueue::Apply(const Operation& operation) const {
  const BuildingGroupModel& group = *operation.Group;
  !operation.Shows ? group.HideCards() : IsRaided(group) ? group.ShowDamageCards() : group.ShowCards();
}

bool BuildingGroupQueue::IsRaided(const BuildingGroupModel& group) const {
  const auto broken = Shared::HasBrokeBuilding(_user);
  return broken && broken->Builder == _scene.Root()->BuilderDescription && broken->Group == group.BuildingIndex + 1;
}

Completion BuildingGroupQueue::WhileRunning(Completion call) const {
  return [running = std::weak_ptr(_running), call] {
    if (!running.expired()) call();
  };
}

void BuildingGroupQueue::Execute(Operation operation) {
  const Completion complete = WhileRunning([this, operation] {
    if (!operation.Shows) Apply(operation);
    _running.reset();
    _operations.pop_front();
    TryStart();
  });
  if (operation.Shows) _screen.SetDamagedBuilderBackgroundState(IsRaided(*operation.Group));
  if (operation.Shows || operation.Immediately) Apply(operation);
  if (operation.Immediately) {
    return operation.Shows ? _screen.ShowCards(false, complete) : _screen.HideCards(false, complete);
  }

  SequenceScenario& animation = _screen.BuildingCards.CardsAnimation;
  if (!operation.Shows) {
    return animation.Enqueue<ActionScenario>(WhileRunning([=, this] { _screen.HideCards(true, complete); }), true);
  }
  // New cards wait for whatever the scene has to show.
  animation.Enqueue<SkipFrameScenario>();
  animation.Enqueue<CustomScenario>(
      [root = Ref(_scene.Root()), running = std::weak_ptr(_running)] {
        return running.expired() || !root || !(root->Animations->NeedWait() || root->WaitRewardProcess.IsWaitProcess());
      },
      true);
  animation.Enqueue<ActionScenario>(WhileRunning([=, this] { _screen.ShowCards(true, complete); }), true);
}

}  // namespace Zendrik::Game
