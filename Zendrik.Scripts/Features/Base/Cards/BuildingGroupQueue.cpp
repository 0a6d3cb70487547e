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

// Returns a function that calls `call`, but only while the queue is still showing or hiding the same group of cards as
// now. Afterwards, the function does nothing.
Completion BuildingGroupQueue::WhileRunning(Completion call) const {
  return [running = std::weak_ptr(_running), call] {
    if (!running.expired()) call();
  };
}

// Shows or hides the cards of a group. When they have appeared or disappeared, calls OnExecuted, unless the operation
// has been called off by then.
void BuildingGroupQueue::Execute(Operation operation) {
  const Completion onExecuted = WhileRunning([this, operation] { OnExecuted(operation); });
  if (operation.Shows) {
    ExecuteShow(operation, onExecuted);
  } else {
    ExecuteHide(operation, onExecuted);
  }
}

// Called when the cards of a group have appeared or disappeared. Then it is the next group's turn.
void BuildingGroupQueue::OnExecuted(const Operation& operation) {
  const bool haveDisappeared = !operation.Shows;
  if (haveDisappeared) GiveOrTakeCards(operation);  // from now on, other buildings can use these cards

  _running.reset();
  _operations.pop_front();
  TryStart();
}

// Gives the buildings of a group their cards, and shows these cards. Then calls `onShown`.
void BuildingGroupQueue::ExecuteShow(const Operation& operation, const Completion& onShown) {
  _screen.SetDamagedBuilderBackgroundState(IsRaided(*operation.Group));
  GiveOrTakeCards(operation);
  if (operation.Immediately) {
    _screen.ShowCards(/*useAnimation=*/false, onShown);
  } else {
    ShowWhenSceneRests(onShown);
  }
}

// Waits until neither the cards nor the scene are playing an animation. Then shows the cards, and calls `onShown`.
void BuildingGroupQueue::ShowWhenSceneRests(const Completion& onShown) {
  const auto isWaitOver = [root = Ref(_scene.Root()), running = std::weak_ptr(_running)] {
    // Don't wait if these cards don't have to be shown any more, for example because the player has left the base.
    const bool isCalledOff = running.expired() || !root;
    if (isCalledOff) return true;
    const bool isScenePlaying = root->Animations->NeedWait() || root->WaitRewardProcess.IsWaitProcess();
    return !isScenePlaying;
  };
  const Completion showCards = WhileRunning([=, this] { _screen.ShowCards(/*useAnimation=*/true, onShown); });

  // CardsAnimation carries out these steps when the present animations of the cards are over.
  SequenceScenario& steps = _screen.BuildingCards.CardsAnimation;
  steps.Enqueue<SkipFrameScenario>();  // the scene may still be given animations in this frame
  steps.Enqueue<CustomScenario>(isWaitOver, /*needWait=*/true);
  steps.Enqueue<ActionScenario>(showCards, /*needWait=*/true);
}

// Hides the cards of a group, and then calls `onHidden`.
void BuildingGroupQueue::ExecuteHide(const Operation& operation, const Completion& onHidden) {
  if (operation.Immediately) {
    GiveOrTakeCards(operation);  // hides the cards now, while HideCards only does its work in one of the next frames
    return _screen.HideCards(/*useAnimation=*/false, onHidden);
  }

  // Let the cards end their present animations first.
  const Completion hideCards = WhileRunning([=, this] { _screen.HideCards(/*useAnimation=*/true, onHidden); });
  _screen.BuildingCards.CardsAnimation.Enqueue<ActionScenario>(hideCards, /*needWait=*/true);
}

}  // namespace Zendrik::Game
