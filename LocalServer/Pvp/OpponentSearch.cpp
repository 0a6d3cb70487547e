#include "LocalServer/Pvp/OpponentSearch.h"

#include "LocalServer/Friends/Friendships.h"
#include "LocalServer/Pvp/Encounter.h"
#include "LocalServer/Pvp/Fighters.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Friends/UserFriendsSharedData.h"
#include "Orvane.Local.Shared/Pvp/PvpData.h"
#include "Orvane.Local.Shared/Pvp/PvpDescriptions.h"
#include "Orvane.Local.Shared/Time/TimeData.h"

namespace LocalServer {
namespace {

using namespace Zendrik::Shared;

// How long the server searches for another player, in milliseconds. It is not long, because the player may already see
// a dark screen meanwhile. But if another player will soon have an encounter, the search takes LongerSearchMs more.
constexpr std::int64_t SearchMs = 5'000;
constexpr std::int64_t LongerSearchMs = 3'000;
// A player will soon have an encounter if it is at most this many tiles ahead. Those who have done nothing for RestMs
// don't count: they may have put the phone away.
constexpr std::int64_t TilesAhead = 12;
constexpr std::int64_t RestMs = 30'000;

// In their first encounters, players only meet made-up players.
std::vector<Player*> PlayersToMeet(const UserRoom& room, const Player& player) {
  if (!CanMeetPlayers(player)) return {};
  std::vector<Player*> others = room.Online();
  std::erase(others, &player);
  return others;
}

Player* FindSearching(const std::vector<Player*>& players) {
  for (Player* const player : players) {
    const bool needsOpponent = StageOf(*player) == Stage::SearchOpponent;
    if (needsOpponent && CanMeetPlayers(*player)) return player;
  }
  return nullptr;
}

// Returns whether this player will probably soon have an encounter in which they can meet another player. Whoever looks
// for an opponent then waits a little longer.
bool NearsEncounter(const Player& player, std::int64_t now) {
  // A player who has sent nothing for a while has probably stopped rolling.
  IUser& user = player.State();
  const bool isResting = user.Time().Now() < now - RestMs;
  if (!CanMeetPlayers(player) || isResting) return false;

  const PvpData& pvp = user.PvpData();
  const bool willNextRollLeadToIt = pvp.IsPvpScheduled.Value();
  if (willNextRollLeadToIt) return true;

  // On each section of the road, one tile has an encounter. Both counters count the tiles from the beginning of the
  // section. Until the player has had the encounter, its tile is still ahead of them.
  const std::int64_t encountersTile = user.GetCounter("pvp_at_tile").Amount();
  const std::int64_t playersTile = user.GetCounter("pvp_cycle_current_tile").Amount();
  const bool hasHadEncounter = pvp.IsPvpCycleClosed.Value();
  return !hasHadEncounter && encountersTile - playersTile <= TilesAhead;
}

std::int64_t SearchEndOf(const UserRoom& room, const Player& player, const std::vector<Player*>& others) {
  const bool mayOneComeSoon =
      std::ranges::any_of(others, [&](const Player* other) { return NearsEncounter(*other, room.Now()); });
  return player.Peek<Encounter>().SearchEnd + (mayOneComeSoon ? LongerSearchMs : 0);
}

// This is called for each of the two players, because each is the other's opponent.
void MeetPlayer(Player& player, const Player& opponent) {
  player.Record<Encounter>().OpponentId = opponent.PublicId();
  DescribePlayer(opponent.State(), ShownTo(player).Opponent);
  EnterStage(player, Stage::WaitForPlayerReady);
}

// The player's friends are avoided, because a friend wouldn't shoot.
const MadeUpPlayer& ChooseMadeUpPlayer(const Player& player, std::int64_t power, std::mt19937_64& luck) {
  const auto& friends = FriendsOf(player).Friends;
  const std::int64_t lastMetId = player.Peek<Encounter>().LastRivalId;
  // Look for somebody who isn't stronger than `power`. If all strangers are, this is the weakest of them.
  const MadeUpPlayer* const stranger = FindMadeUpPlayerUpTo(power, luck, [&](const MadeUpPlayer& person) {
    return person.PublicId != lastMetId && !friends.ContainsKey(person.PublicId);
  });
  if (stranger) return *stranger;
  return MadeUpPlayerNear(power, luck, lastMetId);  // there is no stranger left, so choose a friend
}

// An "honest" made-up player shows by the emote what they will do, a "bluffing" one shows the opposite, and a "silent"
// one shows no emote: 0.
int ChooseEmote(const PvpOpponentDescription& kind, bool attacks, std::mt19937_64& luck) {
  // One entry of this list is drawn, in which each behaviour stands as often as its weight says.
  std::vector<std::string_view> behaviours;
  for (const auto& preset : kind.EmotionBehaviourPresets) {
    behaviours.insert(behaviours.end(), preset.Weight, preset.Value);
  }
  const std::string_view behaviour = behaviours.empty() ? "silent" : behaviours[luck() % behaviours.size()];
  const bool isHonest = behaviour == "honest";
  const bool isSilent = !isHonest && behaviour != "bluffing";
  if (isSilent) return 0;

  const bool showsAttack = isHonest ? attacks : !attacks;
  if (!showsAttack) return GreetingsEmote;
  return luck() % 2 ? AngryEmote : ChickenEmote;  // both announce an attack
}

void PlanDecisionAndEmote(const PvpOpponentDescription& kind, IUser& player, std::mt19937_64& luck,
                          Encounter& encounter) {
  const std::int64_t percentWhoAttack = kind.AttackChance->GetLong(player);
  const bool attacks = static_cast<std::int64_t>(luck() % 100) < percentWhoAttack;
  encounter.PlannedDecision = attacks ? Choice::Attack : Choice::Greet;
  encounter.PlannedEmote = ChooseEmote(kind, attacks, luck);
}

}  // namespace

void BeginSearch(const UserRoom& room, Player& player) {
  const std::int64_t lastRivalId = player.Peek<Encounter>().LastRivalId;
  player.Record<Encounter>() = {.SearchEnd = room.Now() + SearchMs, .LastRivalId = lastRivalId};
  EnterStage(player, Stage::SearchOpponent);
}

// Called again and again. If no other player is found in time, the player meets a made-up player.
void ContinueSearch(UserRoom& room, Player& player) {
  const std::vector<Player*> others = PlayersToMeet(room, player);
  if (others.empty()) return MeetMadeUpPlayer(room, player);  // there is nobody to wait for

  if (Player* const opponent = FindSearching(others)) {
    MeetPlayer(player, *opponent);
    MeetPlayer(*opponent, player);
    return;
  }
  const bool isSearchOver = room.Now() >= SearchEndOf(room, player, others);
  if (isSearchOver) MeetMadeUpPlayer(room, player);
}

void MeetMadeUpPlayer(const UserRoom& room, Player& player) {
  IUser& user = player.State();
  std::mt19937_64 luck = LuckOf(room, player, "pvp rival");
  const PvpOpponentDescription& kind = ChooseOpponent(user, luck);
  const MadeUpPlayer& person = ChooseMadeUpPlayer(player, kind.Power->GetLong(user), luck);
  DescribeMadeUpPlayer(person, kind, user, ShownTo(player).Opponent);

  Encounter& encounter = player.Record<Encounter>();
  encounter.OpponentId = person.PublicId;
  encounter.LastRivalId = person.PublicId;  // so that the player meets somebody else next time
  PlanDecisionAndEmote(kind, user, luck, encounter);
  EnterStage(player, Stage::WaitForPlayerReady);
}

}  // namespace LocalServer
