#pragma once

#include "LocalServer/Players/UserRoom.h"
#include "Orvane.Local.Shared/Pvp/PvpCombatData.h"

// On the road, a player meets an opponent, and each of the two decides whether to attack or to greet. This is called an
// encounter. The opponent is one of these:
//
//   another player    Each of the two is the other's opponent, and both are in the same stage of the encounter.
//   a made-up player  The server plays them (MadeUpPlayers.h).
//   a leaver          A player who has closed the game during the encounter, and started it again. For them, the
//                     encounter is over. For their opponent it goes on, and the server plays the leaver.
namespace LocalServer {

// An encounter goes through these stages, which the player's client follows:
//
//   SearchOpponent         The server looks for an opponent.
//   WaitForPlayerReady     The clients load the arena, the place where the two meet.
//   MakingDecision         Both have some time to decide, and can change their minds.
//   MakingDecisionSpeedUp  Both have decided, and have only a few seconds left to change their minds.
//   None                   There is no encounter, or it has a result.
using Stage = Zendrik::Shared::PvpStateData::PvpState;

enum class Choice { Undecided, Attack, Greet };

// Stored for each player. All times are in milliseconds since 1970; 0 means that there is none.
struct Encounter {
  static constexpr const char* RecordName = "pvp";

  std::int64_t SearchEnd = 0;  // when the search for another player ends, and a made-up player becomes the opponent
  std::int64_t OpponentId = 0;
  std::int64_t ReadyAt = 0;  // when the player's client has begun to load the arena

  std::int64_t Deadline = 0;            // when the time to decide is over
  Choice Decision = Choice::Undecided;  // what the player has decided
  std::int64_t LastEmoteAt = 0;         // when the player has last shown an emote

  // What the server has planned for an opponent whom it plays: an emote and a decision, each with its time. When the
  // opponent does it, the time is set to 0.
  int PlannedEmote = 0;  // 0 for none
  std::int64_t PlannedEmoteAt = 0;
  Choice PlannedDecision = Choice::Undecided;
  std::int64_t PlannedDecisionAt = 0;

  std::int64_t LastRivalId = 0;  // the made-up player whom the player has met last; stays after the encounter

  // Some fields are stored under older names.
  static void DeclareFields(Framework::Fields<Encounter> fields) {
    fields("SearchEnd", &Encounter::SearchEnd);
    fields("ReadyAt", &Encounter::ReadyAt);
    fields("Deadline", &Encounter::Deadline);
    fields("PartnerId", &Encounter::OpponentId);
    fields("Own", &Encounter::Decision);
    fields("Played", &Encounter::PlannedDecision);
    fields("PlayedAt", &Encounter::PlannedDecisionAt);
    fields("EmoteAt", &Encounter::PlannedEmoteAt);
    fields("Emote", &Encounter::PlannedEmote);
    fields("LastEmote", &Encounter::LastEmoteAt);
    fields("LastRivalId", &Encounter::LastRivalId);
  }
};

// The numbers by which clients know the emotes.
constexpr int GreetingsEmote = 4, AngryEmote = 5, ChickenEmote = 6;

// What the player's client is told about the encounter. `State` has the stage and the time that is left to decide.
Zendrik::Shared::PvpCombatClientData& ShownTo(const Player& player);

Stage StageOf(const Player& player);
// The server sends the new stage to the player's client by itself.
void EnterStage(Player& player, Stage stage);

// In their first encounters, players only meet made-up players.
bool CanMeetPlayers(const Player& player);
// Returns null if the server plays the opponent: a made-up player, or a player who has left.
Player* HumanOpponentOf(UserRoom& room, const Player& player);
bool HasDecided(const Player& player);

// During one encounter of the player, the generator always gives the same numbers.
std::mt19937_64 LuckOf(const UserRoom& room, const Player& player, std::string_view purpose);

void ClearEncounter(Player& player);

}  // namespace LocalServer
