#include "LocalServer/Pvp/EncounterResult.h"

#include "LocalServer/Players/Mail.h"
#include "LocalServer/Pvp/Encounter.h"
#include "LocalServer/Pvp/Fighters.h"
#include "Orvane.Local.Shared/Pvp/PvpCombatProcessor.h"
#include "Orvane.Local.Shared/Pvp/PvpData.h"
#include "Orvane.Local.Shared/Pvp/PvpDescriptions.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace LocalServer {
namespace {

using namespace Zendrik::Shared;

// Writes what one of the two in an encounter has decided. Somebody who hasn't decided counts as greeting.
void WriteDecision(Choice decision, UserPvpResultData& side) {
  const PvpDecisions& decisions = PvpDecisionDescription::Enum();
  side.Decision.SetValue(decision == Choice::Attack ? &decisions.Attack : &decisions.Greet);
}

// Writes a player's side of the result: who they are, how strong they are, and what they have decided.
void WritePlayer(Player& player, UserPvpResultData& side) {
  DescribePlayer(player.State(), side.UserInfo);
  side.CharacterData.SetPveData(player.State());  // health and damage
  WriteDecision(player.Peek<Encounter>().Decision, side);
}

// Writes the health and damage of the player's opponent. Called if the server plays the opponent: a rival, who is a
// made-up player, or a real player who has left the encounter.
void WriteStrengthOfOpponent(UserRoom& room, Player& player, CombatCharacterData& values) {
  const std::int64_t opponentId = player.Peek<Encounter>().OpponentId;
  if (const Rival* const rival = FindRival(opponentId)) return ArmRival(*rival, player.State(), values);

  // The opponent is a real player who has left the encounter. They fight with their own health and damage, which
  // SetPveData writes. If their file was lost meanwhile, they are as strong as the player.
  Player* const leaver = room.Find(opponentId);
  values.SetPveData(leaver ? leaver->State() : player.State());
}

// Writes the opponent's side of the result. Called if the server plays the opponent: a rival, who is a made-up player,
// or a real player who has left the encounter.
void WriteOpponentPlayedByServer(UserRoom& room, Player& player, UserPvpResultData& side) {
  side.UserInfo.Set(ShownTo(player).Opponent);  // the description that the player's client already has
  WriteDecision(player.Peek<Encounter>().PlannedDecision, side);
  WriteStrengthOfOpponent(room, player, side.CharacterData);
}

// Writes the result of the player's encounter. For the player and for the opponent, the result says who they are, how
// strong they are, and whether they attack or greet. It doesn't say who wins: clients and server work this out from it.
void WriteResult(UserRoom& room, Player& player, PvpCombatResultData& result) {
  // The clients and the server let the two fight with random numbers from this seed. So all get the same fight.
  result.Seed.SetValue(static_cast<std::int64_t>(LuckOf(room, player, "pvp duel")()));
  WritePlayer(player, result.FirstUserData);
  Player* const opponent = HumanOpponentOf(room, player);
  if (opponent) {
    WritePlayer(*opponent, result.SecondUserData);
  } else {
    WriteOpponentPlayedByServer(room, player, result.SecondUserData);
  }
}

// Returns the kind of mail that tells the player how their encounter has ended. There is one for a fight that the
// player has won, and one for a fight that they have lost. The third one says that both have greeted, so there was no
// fight.
const MailBuilder& KindOfMail(Player& player, PvpCombatResultData& result) {
  // The result doesn't say who wins. So let the two fight here, as the client will. The fight ends in the same way
  // there, because Fight sets `random` to the seed in the result.
  RandomData random("duel");
  const std::optional<CombatResult> fight = PvpCombatProcessor::Fight(player.State(), result, random);
  const MailBuilders& kinds = MailBuilder::Enum();
  const bool haveBothGreeted = !fight;
  if (haveBothGreeted) return kinds.PvpDeal;
  const bool hasPlayerWon = fight->AlliesSurvived();  // the only ally is the player themselves
  return hasPlayerWon ? kinds.PvpWin : kinds.PvpLose;
}

// Sends the player a mail that tells how the encounter has ended. If the player is online, the game shows them the end
// anyway, so the mail is already marked as read.
void SendMailAboutResult(const UserRoom& room, Player& player, PvpCombatResultData& result) {
  const MailBuilder& kind = KindOfMail(player, result);
  const UserInfoData& opponent = result.GetEnemyData(player.PublicId()).UserInfo.UserInfo;
  MailWithUserData& mail = AddMailAbout(player, kind, room.Now(), opponent);
  mail.IsRead.SetValue(player.IsOnline());
}

// Ends the encounter for this player, and writes the result into their state. The player's client shows the result, and
// then makes the action "pvp", which gives the player the prize.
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

// Called when a player, the leaver, leaves the encounter, which goes on for the opponent. Plans what the leaver does
// there: if they have already decided, their decision stays. Otherwise they greet.
void PlanForLeaver(const UserRoom& room, const Player& leaver, Player& opponent) {
  // The plan is stored with the opponent, because the leaver's own encounter ends now.
  Encounter& plan = opponent.Record<Encounter>();
  if (HasDecided(leaver)) {
    // The opponent's client was already told that the leaver has decided. So no time is planned for this.
    plan.PlannedDecision = leaver.Peek<Encounter>().Decision;
  } else {
    // The leaver decides now, and the next tick tells the opponent's client that they have decided.
    plan.PlannedDecision = Choice::Greet;
    plan.PlannedDecisionAt = room.Now();
  }
}

}  // namespace

// Ends the encounter for the player, and also for their opponent if this is another player. Both get the same result.
void EndEncounter(UserRoom& room, Player& player) {
  Player* const opponent = HumanOpponentOf(room, player);  // null if the server plays the opponent
  PvpCombatResultData result;
  WriteResult(room, player, result);
  EndFor(room, player, result);  // also forgets who the opponent was
  if (opponent) EndFor(room, *opponent, result);
}

// Called when the player has closed the game during an encounter with another player, the opponent. Ends the encounter
// only for the player, by what both have decided so far. The opponent keeps their time to decide.
void LeaveEncounter(UserRoom& room, Player& player, Player& opponent) {
  PvpCombatResultData result;
  WriteResult(room, player, result);
  PlanForLeaver(room, player, opponent);
  EndFor(room, player, result);
}

}  // namespace LocalServer
