#include "Zendrik.Scripts/Features/Base/Cards/BuildingGroupQueue.h"

#include <algorithm>

#include "Zendrik.Scripts/Features/Base/Cards/BuildingCards.h"
#include "Zendrik.Scripts/Features/Base/Cards/BuildingModel.h"
#include "Zendrik.Scripts/Features/Base/Screen/BuilderScreen.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"

namespace Zendrik::Game {

namespace {

// Returns whether raiders have damaged one of these buildings. After the repair, returns false.
bool IsRaided(const BuildingGroupModel& group) {
  return std::ranges::any_of(group.BuildingInfos, &BuildingModel::IsDamaged);
}

}  // namespace

const Services<BuildingGroupQueue> services;

Awaiter<> BuildingGroupQueue::StateActivateAsync(CancellationToken) {
  // This event is raised when all cards have to appear or disappear at once.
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
  _running = std::make_shared<char>();  // exists until the operation ends; IfStillRunning watches it
  Execute(_operations.front());
}

// Usually, one group of cards appears or disappears after the other. This is called right before the screen shows or
// hides all cards at once, so no group waits for its turn any longer. A building that gets a card here doesn't show it
// yet: that is up to the screen.
void BuildingGroupQueue::Settle() {
  _running.reset();  // stops the first operation halfway; it is still in the queue, and is finished below
  const std::deque<Operation> operations = std::exchange(_operations, {});
  for (const Operation& operation : operations) {
    if (operation.Shows) {
      GiveCards(*operation.Group);
    } else {
      TakeCardsAway(*operation.Group);
    }
  }
}

// Gives each building of this group a card, on which the player can upgrade or repair it. The cards stay hidden until
// the screen shows them.
void BuildingGroupQueue::GiveCards(const BuildingGroupModel& group) {
  if (IsRaided(group)) {
    group.ShowDamageCards();
  } else {
    group.ShowCards();
  }
}

// From now on, other buildings can use these cards.
void BuildingGroupQueue::TakeCardsAway(const BuildingGroupModel& group) {
  group.HideCards();
}

// Returns a callback that calls `call`, unless the present operation is over by then, for example because the player
// has left the base.
Completion BuildingGroupQueue::IfStillRunning(Completion call) const {
  return [running = std::weak_ptr(_running), call] {
    if (!running.expired()) call();
  };
}

// An operation shows or hides a group of cards.
void BuildingGroupQueue::Execute(Operation operation) {
  // If the player leaves the base meanwhile, IfStillRunning prevents the call of OnExecuted.
  const Completion onExecuted = IfStillRunning([this, operation] { OnExecuted(operation); });
  if (operation.Shows) {
    ExecuteShow(operation, onExecuted);
  } else {
    ExecuteHide(operation, onExecuted);
  }
}

// Called when the cards of a group have appeared or disappeared on the screen.
void BuildingGroupQueue::OnExecuted(const Operation& operation) {
  const bool haveDisappeared = !operation.Shows;
  if (haveDisappeared) TakeCardsAway(*operation.Group);  // from now on, other buildings can use these cards

  _running.reset();
  _operations.pop_front();
  TryStart();  // the next group
}

void BuildingGroupQueue::ExecuteShow(const Operation& operation, const Completion& onShown) {
  _screen.SetDamagedBuilderBackgroundState(IsRaided(*operation.Group));
  GiveCards(*operation.Group);
  if (operation.Immediately) {
    _screen.ShowCards(/*useAnimation=*/false, onShown);
  } else {
    ShowWhenSceneRests(onShown);
  }
}

// Shows the cards of a group of buildings. Before that, waits until the scene has played everything, for example how a
// new part of a building appears.
void BuildingGroupQueue::ShowWhenSceneRests(const Completion& onShown) {
  // TryStart has created `_running`, which exists as long as it is this group's turn. The turn may end early, for
  // example if the player leaves the base.
  const auto isWaitOver = [root = Ref(_scene.Root()), running = std::weak_ptr(_running)] {
    const bool isCalledOff = running.expired() || !root;
    if (isCalledOff) return true;  // there is nothing to wait for, because `showCards` does nothing now
    return !root->Animations->NeedWait() && !root->WaitRewardProcess.IsWaitProcess();
  };
  const Completion showCards = IfStillRunning([=, this] { _screen.ShowCards(/*useAnimation=*/true, onShown); });

  // These steps begin when the cards have ended their present animations. Each step waits for the one before it,
  // whatever needWait says.
  SequenceScenario& steps = _screen.BuildingCards.CardsAnimation;
  steps.Enqueue<SkipFrameScenario>();  // the scene may still be given animations in this frame
  steps.Enqueue<CustomScenario>(isWaitOver, /*needWait=*/true);
  steps.Enqueue<ActionScenario>(showCards, /*needWait=*/true);
}

void BuildingGroupQueue::ExecuteHide(const Operation& operation, const Completion& onHidden) {
  if (operation.Immediately) {
    // The screen hides its cards only in one of the next frames. Take them away now, so that nobody sees them until
    // then.
    TakeCardsAway(*operation.Group);
    return _screen.HideCards(/*useAnimation=*/false, onHidden);
  }

  // Let the cards end their present animations first. If the player leaves the base meanwhile, `hideCards` does
  // nothing.
  const Completion hideCards = IfStillRunning([=, this] { _screen.HideCards(/*useAnimation=*/true, onHidden); });
  _screen.BuildingCards.CardsAnimation.Enqueue<ActionScenario>(hideCards, /*needWait=*/true);
}

}  // namespace Zendrik::Game
