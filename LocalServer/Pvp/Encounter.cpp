#include "LocalServer/Pvp/Encounter.h"

#include "Orvane.Local.Shared/Pvp/PvpData.h"
#include "Orvane.Local.Shared/Pvp/PvpDescriptions.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace LocalServer {

using namespace Zendrik::Shared;

PvpCombatClientData& ShownTo(const Player& player) {
  return player.State().ReadOnly().PvpCombat;
}

Stage StageOf(const Player& player) {
  return ShownTo(player).State.State();
}

void EnterStage(Player& player, Stage stage) {
  ShownTo(player).State.StateData.SetValue(static_cast<int>(stage));
}

bool CanMeetPlayers(const Player& player) {
  const bool mustMeetRival = player.State().PvpData().BotCombatId.Value();  // a made-up player
  return !mustMeetRival;
}

Player* HumanOpponentOf(UserRoom& room, const Player& player) {
  Player* const opponent = room.Find(player.Peek<Encounter>().OpponentId);  // null for a rival: a made-up player
  if (!opponent) return nullptr;
  // An opponent who has left the encounter no longer has this player's id as their OpponentId.
  const bool hasLeft = opponent->Peek<Encounter>().OpponentId != player.PublicId();
  return hasLeft ? nullptr : opponent;
}

bool HasDecided(const Player& player) {
  return player.Peek<Encounter>().Decision != Choice::Undecided;
}

// During one encounter, this always gives the same numbers, because the encounter has no result yet.
std::mt19937_64 LuckOf(const UserRoom& room, const Player& player, std::string_view purpose) {
  const std::int64_t resultsSoFar = player.State().ReadOnly().PvpCombatResults.ServerIndex.Value();
  return room.Luck(purpose, player.PublicId(), resultsSoFar);
}

void ClearEncounter(Player& player) {
  // This description of the opponent is sent to the player's client.
  PvpUserInfo& opponent = ShownTo(player).Opponent;
  opponent.UserInfo.Reset();
  opponent.CustomizeData.SetValue(std::nullopt);
  opponent.Counters.Clear();
  opponent.Stats.Clear();
  opponent.Equipments.Clear();

  // Clear what the server has stored, except the last rival, so that the player meets another one next time.
  const std::int64_t lastRivalId = player.Peek<Encounter>().LastRivalId;
  player.Record<Encounter>() = {.LastRivalId = lastRivalId};
  EnterStage(player, Stage::None);
}

}  // namespace LocalServer
