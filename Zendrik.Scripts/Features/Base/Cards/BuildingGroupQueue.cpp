#include "Zendrik.Scripts/Features/Base/Cards/BuildingGroupQueue.h"

#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Zendrik.Scripts/Features/Base/Cards/BuildingCards.h"
#include "Zendrik.Scripts/Features/Base/Cards/BuildingModel.h"
#include "Zendrik.Scripts/Features/Base/Screen/BuilderScreen.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"

namespace Zendrik::Game {

const Services<BuildingGroupQueue> services;

// Called when the player enters the base. From now on, Settle is called whenever all cards are forced to appear or to
// disappear.
Awaiter<> BuildingGroupQueue::StateActivateAsync(CancellationToken) {
  _forced = _screen.OnForceChangeCardsState.Listen(On<&BuildingGroupQueue::Settle>(this));
  co_return;
}

// Called when the player leaves the base: forgets all groups of cards that were going to be shown or hidden.
void BuildingGroupQueue::StateDeactivate() {
  _forced = {};
  _running.reset();
  _operations.clear();
}

void BuildingGroupQueue::Enqueue(Operation operation) {
  _operations.push_back(operation);
  TryStart();
}

// Begins to show or hide the group of cards that has waited longest, unless another group is just being shown or
// hidden.
void BuildingGroupQueue::TryStart() {
  if (_running || _operations.empty()) return;
  _running = std::make_shared<char>();  // exists until the operation ends; WhileRunning watches it
  Execute(_operations.front());
}

// Called when all cards are forced to appear or to disappear, for example by a lesson. Ends the running operation, and
// carries out all waiting ones without animations.
void BuildingGroupQueue::Settle() {
  _running.reset();
  const std::deque<Operation> waiting = std::exchange(_operations, {});
  for (const Operation& operation : waiting) GiveOrTakeCards(operation);
}

// Gives each building of a group a card, or takes the cards away. The buildings of a raided stage get cards for their
// repair. This plays no animation.
void BuildingGroupQueue::GiveOrTakeCards(const Operation& operation) const {
  const BuildingGroupModel& group = *operation.Group;
  if (!operation.Shows) {
    group.HideCards();
  } else if (IsRaided(group)) {
    group.ShowDamageCards();
  } else {
    group.ShowCards();
  }
}

// Returns whether this group of buildings belongs to the stage of the base that raiders have damaged, and that still
// has to be repaired.
bool BuildingGroupQueue::IsRaided(const BuildingGroupModel& group) const {
  const auto broken = Shared::HasBrokeBuilding(_user);
  if (!broken || broken->Builder != _scene.Root()->BuilderDescription) return false;
  const int stageInRules = group.BuildingIndex + 1;  // the rules count the stages from 1
  return broken->Group == stageInRules;
}

// Returns a function that calls `call`. But if the operation that is running now has ended by then, the function does
// nothing.
Completion BuildingGroupQueue::WhileRunning(Completion call) const {
  return [running = std::weak_ptr(_running), call] {
    if (!running.expired()) call();
  };
}

// Shows or hides the cards of a group. When their animation has ended, starts the next operation in the queue.
void BuildingGroupQueue::Execute(Operation operation) {
  // `complete` is called when the cards have appeared or disappeared. If the operation has been called off by then, it
  // does nothing.
  const Completion complete = WhileRunning([this, operation] {
    // Cards that disappear had to belong to their buildings until now, so that they could be seen. Cards that appear
    // already have theirs, by ExecuteShow.
    if (!operation.Shows) GiveOrTakeCards(operation);

    _running.reset();
    _operations.pop_front();
    TryStart();
  });
  if (operation.Shows) {
    ExecuteShow(operation, complete);
  } else {
    ExecuteHide(operation, complete);
  }
}

// Gives the buildings of a group their cards, and shows these cards.
void BuildingGroupQueue::ExecuteShow(const Operation& operation, const Completion& complete) {
  _screen.SetDamagedBuilderBackgroundState(IsRaided(*operation.Group));
  GiveOrTakeCards(operation);
  if (operation.Immediately) {
    _screen.ShowCards(/*useAnimation=*/false, complete);
  } else {
    ShowWhenSceneRests(complete);
  }
}

// Shows the cards as soon as the scene has nothing more to play.
void BuildingGroupQueue::ShowWhenSceneRests(const Completion& complete) {
  // CardsAnimation plays all animations of the cards one after the other, so the wait for the scene is put in there. If
  // this operation is called off, the wait has to end too, or it would hold up all later animations of the cards.
  const auto isWaitOver = [root = Ref(_scene.Root()), running = std::weak_ptr(_running)] {
    const bool isCalledOff = running.expired() || !root;  // `_running` exists only until the operation ends
    return isCalledOff || !(root->Animations->NeedWait() || root->WaitRewardProcess.IsWaitProcess());
  };
  const Completion showCards = WhileRunning([=, this] { _screen.ShowCards(/*useAnimation=*/true, complete); });
  SequenceScenario& animation = _screen.BuildingCards.CardsAnimation;
  animation.Enqueue<SkipFrameScenario>();  // the upgrade that leads to new cards may still add to the scene's queue
  animation.Enqueue<CustomScenario>(isWaitOver, /*needWait=*/true);
  animation.Enqueue<ActionScenario>(showCards, /*needWait=*/true);
}

// Hides the cards of a group, after the animations that the cards are playing now. `complete` then takes the cards away
// from their buildings.
void BuildingGroupQueue::ExecuteHide(const Operation& operation, const Completion& complete) {
  if (operation.Immediately) {
    GiveOrTakeCards(operation);  // nobody should see these cards any more, not even until `complete` is called
    return _screen.HideCards(/*useAnimation=*/false, complete);
  }
  const Completion hideCards = WhileRunning([=, this] { _screen.HideCards(/*useAnimation=*/true, complete); });
  _screen.BuildingCards.CardsAnimation.Enqueue<ActionScenario>(hideCards, /*needWait=*/true);
}

}  // namespace Zendrik::Game
