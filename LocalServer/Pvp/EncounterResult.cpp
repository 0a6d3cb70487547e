#include "LocalServer/Pvp/EncounterResult.h"

#include "LocalServer/Players/Mail.h"
#include "LocalServer/Pvp/Encounter.h"
#include "LocalServer/Pvp/Fighters.h"
#include "Orvane.Local.Shared/Pvp/PvpCombatProcessor.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace LocalServer {
namespace {

using namespace Zendrik::Shared;

// Somebody who hasn't decided counts as greeting.
void WriteDecision(Choice decision, UserPvpResultData& side) {
  const PvpDecisions& decisions = PvpDecisionDescription::Enum();
  side.Decision.SetValue(decision == Choice::Attack ? &decisions.Attack : &decisions.Greet);
}

void WritePlayer(Player& player, UserPvpResultData& side) {
  DescribePlayer(player.State(), side.UserInfo);
  side.CharacterData.SetPveData(player.State());  // health and damage
  WriteDecision(player.Peek<Encounter>().Decision, side);
}

// The server plays this opponent: a made-up player, or a real player who has left the encounter.
void WriteStrengthOfOpponent(UserRoom& room, Player& player, CombatCharacterData& values) {
  const std::int64_t opponentId = player.Peek<Encounter>().OpponentId;
  if (const MadeUpPlayer* const person = FindMadeUpPlayer(opponentId))
    return ArmMadeUpPlayer(*person, player.State(), values);  // scales the player's own health and damage

  // Somebody who has left fights with their own health and damage. If their file was lost meanwhile, they are as strong
  // as the player.
  Player* const leaver = room.Find(opponentId);
  values.SetPveData(leaver ? leaver->State() : player.State());
}

void WriteOpponentPlayedByServer(UserRoom& room, Player& player, UserPvpResultData& side) {
  side.UserInfo.Set(ShownTo(player).Opponent);  // the description that the player's client already has
  WriteDecision(player.Peek<Encounter>().PlannedDecision, side);
  WriteStrengthOfOpponent(room, player, side.CharacterData);
}

// The result says who the two are, but not who wins. Clients and server work this out from it.
void WriteResult(UserRoom& room, Player& player, PvpCombatResultData& result) {
  // The fight takes its random numbers from this seed, so it is the same everywhere.
  result.Seed.SetValue(static_cast<std::int64_t>(LuckOf(room, player, "pvp duel")()));
  WritePlayer(player, result.FirstUserData);
  Player* const opponent = HumanOpponentOf(room, player);
  if (opponent) {
    WritePlayer(*opponent, result.SecondUserData);
  } else {
    WriteOpponentPlayedByServer(room, player, result.SecondUserData);
  }
}

const MailBuilder& KindOfMail(Player& player, PvpCombatResultData& result) {
  // The result doesn't say who wins, so let the two fight here. The fight ends in the same way as at the client,
  // because Fight sets `random` to the seed in the result.
  RandomData random("duel");
  const std::optional<CombatResult> fight = PvpCombatProcessor::Fight(player.State(), result, random);
  const MailBuilders& kinds = MailBuilder::Enum();
  const bool haveBothGreeted = !fight;
  if (haveBothGreeted) return kinds.PvpDeal;
  const bool hasPlayerWon = fight->AlliesSurvived();  // the only ally is the player themselves
  return hasPlayerWon ? kinds.PvpWin : kinds.PvpLose;
}

// If the player is online, the game shows them the end anyway, so the mail is already marked as read.
void SendMailAboutResult(const UserRoom& room, Player& player, PvpCombatResultData& result) {
  const MailBuilder& kind = KindOfMail(player, result);
  const UserInfoData& opponent = result.GetEnemyData(player.PublicId()).UserInfo.UserInfo;
  MailWithUserData& mail = AddMailAbout(player, kind, room.Now(), opponent);
  mail.IsRead.SetValue(player.IsOnline());
}

// The player's client makes the action "pvp", which gives the player the prize, and then shows the result.
void EndFor(const UserRoom& room, Player& player, PvpCombatResultData& result) {
  ReadOnlyData& state = player.State().ReadOnly();
  LongData& nextIndex = state.PvpCombatResults.ServerIndex;  // results are numbered; this is the next number
  state.PvpCombatResults.Events.Add(nextIndex.Value()).Set(result);
  nextIndex.SetValue(nextIndex.Value() + 1);

  LongData& encountersSoFar = state.Statistics[UserStatisticDescription::Enum().CombatCount];
  encountersSoFar.SetValue(encountersSoFar.Value() + 1);
  ClearEncounter(player);
  SendMailAboutResult(room, player, result);
}

// The leaver had closed the game, but the encounter goes on for the opponent. So the server now plays the leaver.
void PlanForLeaver(const UserRoom& room, const Player& leaver, Player& opponent) {
  // The plan is stored with the opponent, because the leaver's own encounter ends now.
  Encounter& plan = opponent.Record<Encounter>();
  if (HasDecided(leaver)) {
    // The opponent's client was already told that the leaver has decided. So no time is planned for this.
    plan.PlannedDecision = leaver.Peek<Encounter>().Decision;
  } else {
    // The server decides for the leaver, who greets. The next tick tells the opponent's client that they have decided.
    plan.PlannedDecision = Choice::Greet;
    plan.PlannedDecisionAt = room.Now();
  }
}

}  // namespace

void EndEncounter(UserRoom& room, Player& player) {
  Player* const opponent = HumanOpponentOf(room, player);  // null if the server plays the opponent
  PvpCombatResultData result;  // describes both players, and each client finds its own by the player's id
  WriteResult(room, player, result);
  EndFor(room, player, result);  // also forgets who the opponent was
  if (opponent) EndFor(room, *opponent, result);
}

void LeaveEncounter(UserRoom& room, Player& player, Player& opponent) {
  PvpCombatResultData result;
  WriteResult(room, player, result);
  PlanForLeaver(room, player, opponent);
  EndFor(room, player, result);
}

}  // namespace LocalServer
