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
  const ActionDescription& action = user.Metadata().Actions.Get(id);
  return action.Check(user).IsRight() ? &action : nullptr;
}

}  // namespace

const ActionDescription* RandomMoves::Choose(IUser& user) {
  const auto& actions = user.Metadata().Actions;
  if (const ChanceCardData* card = user.TryGetActiveChance()) return &PlayCard(user, *card);
  for (const auto& [description, boss] : user.CurrentPath().Bosses) {
    if (boss.Active.Value()) return &actions.Get(description.GrabAction);
  }
  const ForkTileDescription* fork = user.GetCurrentTile().AsFork();
  if (fork && user.GetCounter("path_direction").Amount() < 0) {
    return &actions.Get(fork->Variants[Below(fork->Variants.size())].SelectAction);
  }
  if (user.GetCounter("step").Amount() > 0) return &actions.Get("make_step");
  if (const ActionDescription* start = ChangePath(user)) return start;
  return Roll(user);
}

const ActionDescription& RandomMoves::PlayCard(IUser& user, const ChanceCardData& card) {
  const auto& actions = user.Metadata().Actions;
  if (const auto* choice = dynamic_cast<const ChoiceChanceCardData*>(&card)) {
    const auto& options = choice->Description.Options;
    const bool hasSaidYes = choice->SelectedOption.Value() != 0;
    if (!hasSaidYes && !OneIn(4)) return actions.Get(options[Below(options.size())].SelectAction);
  } else if (const auto* cumulative = dynamic_cast<const CumulativeChoiceChanceCardData*>(&card)) {
    const int picked = cumulative->GetChoicesMadeAmount();
    const bool hasLost = std::exchange(_lastPickLoses, false);
    const bool canPick = !hasLost && picked < cumulative->Description.MaxChoicesAmount->GetLong(user);
    if (canPick && (picked == 0 || !OneIn(3))) {
      _lastPickLoses = picked >= cumulative->PositiveChoices.Value();
      return actions.Get(cumulative->Description.ChoiceAction);
    }
  }
  return actions.Get(card.Description.GrabAction);
}

// A new path tempts soon, an old one seldom.
const ActionDescription* RandomMoves::ChangePath(IUser& user) {
  const auto& paths = user.Metadata().Paths.Enum();
  const PathDescription& path = paths[static_cast<int>(Below(static_cast<std::size_t>(paths.Count())))];
  return user.Paths()[path].IsNew.Value() || OneIn(100) ? IfPossible(user, path.StartAction) : nullptr;
}

const ActionDescription* RandomMoves::Roll(IUser& user) {
  if (_bets == Bets::Any && OneIn(10)) {
    if (const ActionDescription* bet = IfPossible(user, BetActions[Below(BetActions.size())])) return bet;
  }
  if (const ActionDescription* roll = IfPossible(user, "dice_roll")) return roll;
  return user.GetCounter("rate").Amount() > 1 ? IfPossible(user, BetActions.front()) : nullptr;
}

}  // namespace Zendrik::LocalGame
