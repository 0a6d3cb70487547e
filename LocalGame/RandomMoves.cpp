#include "LocalGame/RandomMoves.h"

#include <array>

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Bosses/BossDescription.h"
#include "Orvane.Local.Shared/ChanceCards/ChanceCardData.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::LocalGame {

using namespace Shared;

namespace {

constexpr std::array BetActions{"set_rate_1", "set_rate_2", "set_rate_3", "set_rate_5", "set_rate_10"};

const ActionDescription* IfPossible(IUser& user, std::string_view id) {
  const ActionDescription* const action = user.Metadata().Actions.TryGet(id);
  return action && action->Check(user).IsRight() ? action : nullptr;
}

// The boss whose screen waits to be closed.
const BossDescription* FindActiveBoss(IUser& user) {
  for (const auto& [description, boss] : user.CurrentPath().Bosses) {
    if (boss.Active.Value()) return &description;
  }
  return nullptr;
}

}  // namespace

// This only chooses what the player does next. The caller then makes the action.
const ActionDescription* RandomMoves::Choose(IUser& user) {
  const auto& actions = user.Metadata().Actions;

  // If a step has led to a card, a boss or a fork, that comes first: the player can't go on before it is done.
  if (const ChanceCardData* card = user.TryGetActiveChance()) return &PlayCard(user, *card);
  if (const BossDescription* boss = FindActiveBoss(user)) return &actions.Get(boss->GrabAction);
  const ForkTileDescription* fork = user.GetCurrentTile().AsFork();
  const bool hasChosenWay = user.GetCounter("path_direction").Amount() >= 0;
  if (fork && !hasChosenWay) return &actions.Get(fork->Variants[DrawBelow(fork->Variants.size())].SelectAction);

  const bool hasStepsLeft = user.GetCounter("step").Amount() > 0;
  if (hasStepsLeft) return &actions.Get("make_step");
  if (const ActionDescription* startOtherPath = ChangePath(user)) return startOtherPath;
  return Roll(user);
}

const ActionDescription& RandomMoves::PlayCard(IUser& user, const ChanceCardData& card) {
  const auto& actions = user.Metadata().Actions;
  const ActionDescription& endCard = actions.Get(card.Description.GrabAction);

  // A card that asks yes or no. After a "no", which is option 0, it may be asked again.
  if (const auto* choice = dynamic_cast<const ChoiceChanceCardData*>(&card)) {
    const auto& options = choice->Description.Options;
    const bool hasSaidYes = choice->SelectedOption.Value() != 0;
    if (hasSaidYes || OneIn(4)) return endCard;
    return actions.Get(options[DrawBelow(options.size())].SelectAction);
  }

  // A card from which the player picks several prizes, until one pick loses all of them.
  if (const auto* cumulative = dynamic_cast<const CumulativeChoiceChanceCardData*>(&card)) {
    // After a pick that loses all prizes, the card can only be ended. The pick has also set `picked` back to 0.
    const bool hasLost = _lastPickLoses;
    _lastPickLoses = false;
    const int picked = cumulative->GetChoicesMadeAmount();
    const bool canPick = !hasLost && picked < cumulative->Description.MaxChoicesAmount->GetLong(user);
    if (!canPick) return endCard;
    const bool stopsEarly = picked > 0 && OneIn(3);
    if (stopsEarly) return endCard;

    _lastPickLoses = picked >= cumulative->PositiveChoices.Value();  // after this many prizes, the next pick loses
    return actions.Get(cumulative->Description.ChoiceAction);
  }
  return endCard;
}

// Returns null if the player stays on the present path.
const ActionDescription* RandomMoves::ChangePath(IUser& user) {
  const auto& paths = user.Metadata().Paths.Enum();
  const PathDescription& path = paths[static_cast<int>(DrawBelow(static_cast<std::size_t>(paths.Count())))];
  const bool isNew = user.Paths()[path].IsNew.Value();
  if (!isNew && !OneIn(100)) return nullptr;
  return IfPossible(user, path.StartAction);
}

// Returns null if there isn't enough energy even for the lowest bet.
const ActionDescription* RandomMoves::Roll(IUser& user) {
  const bool changesBet = _bets == Bets::Any && OneIn(10);
  if (changesBet) {
    const ActionDescription* const bet = IfPossible(user, BetActions[DrawBelow(BetActions.size())]);
    if (bet) return bet;
  }
  if (const ActionDescription* roll = IfPossible(user, "dice_roll")) return roll;

  // The player may have too little energy for this bet, but enough for the lowest one.
  const bool isLowestBet = user.GetCounter("rate").Amount() <= 1;
  return isLowestBet ? nullptr : IfPossible(user, BetActions.front());
}

}  // namespace Zendrik::LocalGame
