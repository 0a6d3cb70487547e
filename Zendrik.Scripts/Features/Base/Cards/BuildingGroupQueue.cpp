#include "Zendrik.Scripts/Features/Base/Cards/BuildingGroupQueue.h"

#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Zendrik.Scripts/Features/Base/Cards/BuildingCards.h"
#include "Zendrik.Scripts/Features/Base/Cards/BuildingModel.h"
#include "Zendrik.Scripts/Features/Base/Screen/BuilderScreen.h"
#include "Zendrik.Scripts/Features/Base/States/BuilderStates.h"

namespace Zendrik::Game {

const Services<BuildingGroupQueue> services;

// Called when the player enters the base. From now on, when all cards have to appear or disappear at once, Settle
// empties the queue.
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

// Called when all cards on the screen are shown or hidden at once, for example by a lesson. Empties the queue: each
// group of buildings in it gets or loses its cards now, without an animation.
void BuildingGroupQueue::Settle() {
  _running.reset();  // the group that was just being shown or hidden doesn't go on
  const std::deque<Operation> operations = std::exchange(_operations, {});
  for (const Operation& operation : operations) {
    if (operation.Shows) {
      GiveCards(*operation.Group);
    } else {
      TakeCardsAway(*operation.Group);
    }
  }
}

// The cards of a base appear in groups. This gives each building of a group a card, with which the player can upgrade
// it. If raiders have damaged these buildings, the player can repair them instead. The cards stay hidden until the
// screen shows them.
void BuildingGroupQueue::GiveCards(const BuildingGroupModel& group) const {
  if (IsRaided(group)) {
    group.ShowDamageCards();
  } else {
    group.ShowCards();
  }
}

// Takes the cards of a group of buildings away, so that other buildings can use these cards.
void BuildingGroupQueue::TakeCardsAway(const BuildingGroupModel& group) {
  group.HideCards();
}

// Returns whether these buildings belong to the stage that raiders have damaged. After the repair, returns false.
bool BuildingGroupQueue::IsRaided(const BuildingGroupModel& group) const {
  const auto broken = Shared::HasBrokeBuilding(_user);
  if (!broken || broken->Builder != _scene.Root()->BuilderDescription) return false;
  const int stageInRules = group.BuildingIndex + 1;  // the rules count the stages from 1
  return broken->Group == stageInRules;
}

// Returns a callback that calls `call`, unless the present operation is over by then, for example because the player
// has left the base.
Completion BuildingGroupQueue::WhileRunning(Completion call) const {
  return [running = std::weak_ptr(_running), call] {
    if (!running.expired()) call();
  };
}

// The cards of a base appear and disappear in groups, one group after the other. This begins to show or hide one group.
// OnExecuted is called when the cards of this group have appeared or disappeared.
void BuildingGroupQueue::Execute(Operation operation) {
  // If the player leaves the base meanwhile, WhileRunning prevents the call of OnExecuted.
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
  if (haveDisappeared) TakeCardsAway(*operation.Group);

  _running.reset();
  _operations.pop_front();
  TryStart();
}

// Gives the buildings of a group their cards, and shows these cards. Then calls `onShown`.
void BuildingGroupQueue::ExecuteShow(const Operation& operation, const Completion& onShown) {
  _screen.SetDamagedBuilderBackgroundState(IsRaided(*operation.Group));
  GiveCards(*operation.Group);
  if (operation.Immediately) {
    _screen.ShowCards(/*useAnimation=*/false, onShown);
  } else {
    ShowWhenSceneRests(onShown);
  }
}

// Shows the cards with an animation, and then calls `onShown`. Before that, waits until the scene of the base has
// played everything, for example until a new part of a building has appeared.
void BuildingGroupQueue::ShowWhenSceneRests(const Completion& onShown) {
  // `_running` exists as long as it is this group's turn. Afterwards, the callback from WhileRunning does nothing.
  const auto isWaitOver = [root = Ref(_scene.Root()), running = std::weak_ptr(_running)] {
    const bool isCalledOff = running.expired() || !root;  // for example, the player has left the base
    if (isCalledOff) return true;                         // there is nothing to wait for, and `showCards` does nothing
    return !root->Animations->NeedWait() && !root->WaitRewardProcess.IsWaitProcess();
  };
  const Completion showCards = WhileRunning([=, this] { _screen.ShowCards(/*useAnimation=*/true, onShown); });

  // These steps begin when the cards have ended their present animations.
  SequenceScenario& steps = _screen.BuildingCards.CardsAnimation;
  steps.Enqueue<SkipFrameScenario>();  // the scene may still be given animations in this frame
  steps.Enqueue<CustomScenario>(isWaitOver, /*needWait=*/true);
  steps.Enqueue<ActionScenario>(showCards, /*needWait=*/true);
}

// Hides the cards of a group, and then calls `onHidden`.
void BuildingGroupQueue::ExecuteHide(const Operation& operation, const Completion& onHidden) {
  if (operation.Immediately) {
    // The screen hides its cards only in one of the next frames. Take them away now, so that nobody sees them until
    // then.
    TakeCardsAway(*operation.Group);
    return _screen.HideCards(/*useAnimation=*/false, onHidden);
  }

  // Let the cards end their present animations first. If the player leaves the base meanwhile, `hideCards` does
  // nothing.
  const Completion hideCards = WhileRunning([=, this] { _screen.HideCards(/*useAnimation=*/true, onHidden); });
  _screen.BuildingCards.CardsAnimation.Enqueue<ActionScenario>(hideCards, /*needWait=*/true);
}

}  // namespace Zendrik::Game
