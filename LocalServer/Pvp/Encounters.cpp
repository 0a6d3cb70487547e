// Leads the players through their encounters (Encounter.h): begins an encounter when a player's roll has led to one,
// and goes on from stage to stage as the time passes and the players decide.
#include "LocalServer/Feature.h"
#include "LocalServer/Friends/ChatPace.h"
#include "LocalServer/Friends/Profanity.h"
#include "LocalServer/Pvp/Encounter.h"
#include "LocalServer/Pvp/EncounterResult.h"
#include "LocalServer/Pvp/OpponentSearch.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Events/ClientEvents.h"
#include "Orvane.Local.Shared/Messages/PvpMessages.h"
#include "Orvane.Local.Shared/Pvp/PvpCombatProcessor.h"
#include "Orvane.Local.Shared/Pvp/PvpData.h"
#include "Orvane.Local.Shared/Pvp/PvpDescriptions.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace LocalServer {
namespace {

using namespace Zendrik::Shared;

constexpr std::int64_t ReadyMs = 10'000;  // how long a player who is ready waits for the opponent's client
constexpr std::int64_t DecisionMs = 30'000;
constexpr std::int64_t SpeedUpMs = 3'000;              // what is left when both have decided
constexpr std::int64_t GraceMs = 2'000;                // a decision that comes this much too late still counts
constexpr std::int64_t MadeUpPlayersAnswerMs = 1'000;  // how soon a made-up player decides after the player has
constexpr std::int64_t BetweenEmotesMs = 500;

bool CanDecide(const Player& player) {
  return StageOf(player) == Stage::MakingDecision || StageOf(player) == Stage::MakingDecisionSpeedUp;
}

class Encounters final : public Feature {
 public:
  // In an encounter, two players meet on the road, and each of them decides whether to attack or to greet.
  explicit Encounters(UserRoom& room) : Feature(room) {
    OnMessage(&Encounters::Ready);
    OnMessage(&Encounters::Decide);
    OnMessage(&Encounters::RelayEmote);
    OnMessage(&Encounters::RelayLine);
    AfterAction("pvp", &Encounters::RemoveResult);  // this action gives a player the prize
  }

  // A roll may have led to an encounter.
  void AfterMessage(Player& player, const UserMessage&) override {
    BeginIfRolled(player);
    Continue(player);
  }
  std::int64_t OnPlayerTick(Player& player) override {
    Continue(player);
    const bool isOver = StageOf(player) == Stage::None;
    constexpr std::int64_t atNextTick = 0;
    return isOver ? NeverTs : atNextTick;
  }
  void OnReconnect(Player& player) override { Continue(player); }

  // If the player had closed the game during an encounter, it can't go on, because the client no longer shows the
  // arena, where the two meet.
  void OnSignIn(Player& player) override {
    BeginIfRolled(player);  // an encounter that hasn't begun yet is handled like one that was interrupted
    const bool wasInterrupted = StageOf(player) != Stage::None;
    if (wasInterrupted) EndOrBeginAgain(player);
  }

  // The client is sent how many milliseconds are left to decide.
  void BeforePush(Player& player) override {
    const std::int64_t timeLeft = CanDecide(player) ? player.Peek<Encounter>().Deadline - Room.Now() : 0;
    ShownTo(player).State.Timer.SetValue(std::max<std::int64_t>(timeLeft, 0));
  }

 private:
  // The player's last roll may have led to an encounter.
  void BeginIfRolled(Player& player) {
    const bool hasBegun = StageOf(player) != Stage::None;
    if (!hasBegun && WaitsForResult(player)) BeginSearch(Room, player);
  }

  static bool WaitsForResult(const Player& player) {
    // Encounters are numbered from 0. The roll has set PvpAwaiting to the encounter's number. If there are 3 results,
    // for example, they are those of the encounters 0 to 2, and the encounter 3 has none.
    const IUser& user = player.State();
    const std::int64_t encounter = user.PvpData().PvpAwaiting.Value();  // -1 if the roll has led to none
    const std::int64_t results = user.ReadOnly().PvpCombatResults.ServerIndex.Value();
    return encounter >= results;
  }

  // The player had closed the game during this encounter, and has now started it again.
  void EndOrBeginAgain(Player& player) {
    // If the opponent is another player who is still there, the encounter only ends for this player.
    Player* const opponent = HumanOpponentOf(Room, player);
    if (opponent && opponent->IsOnline()) return LeaveEncounter(Room, player, *opponent);

    if (CanBeginAgain(player)) {  // only the player's first encounters can
      ClearEncounter(player);
      BeginIfRolled(player);  // the roll that has led to the encounter still counts
      return;
    }

    // The result has to name an opponent. If the player was still searching, choose a made-up player.
    if (StageOf(player) == Stage::SearchOpponent) MeetMadeUpPlayer(Room, player);
    EndEncounter(Room, player);
  }

  // Only the first encounters can begin again. In these, the player always meets a made-up player.
  static bool CanBeginAgain(const Player& player) {
    return !CanMeetPlayers(player) && CombatOf(player.State()).CanCancelBotCombat;
  }

  // Called at each tick and message. If one stage ends, the next line goes on with the next stage at once.
  void Continue(Player& player) {
    if (StageOf(player) == Stage::SearchOpponent) ContinueSearch(Room, player);
    if (StageOf(player) == Stage::WaitForPlayerReady) ContinueWaiting(player);
    if (CanDecide(player)) ContinueDeciding(player);
  }

  // The stage WaitForPlayerReady.

  // The client begins to load the arena, where the player meets their opponent.
  Reply Ready(Player& player, const ReadyForPvpRequest&) {
    // PvpAwaiting is the number of the player's encounter until they have got its prize, and -1 if there is none.
    const bool hasEncounter = player.State().PvpData().PvpAwaiting.Value() >= 0;
    if (!hasEncounter) return Replies::Error();

    const bool wasReadyBefore = player.Peek<Encounter>().ReadyAt != 0;
    const bool isTooLate = StageOf(player) == Stage::None;  // the encounter has ended while the client was loading
    if (isTooLate || wasReadyBefore) return Replies::Ok();

    player.Record<Encounter>().ReadyAt = Room.Now();
    Continue(player);  // begins the time to decide, unless the opponent's client is still loading
    return Replies::Ok();
  }

  // The time to decide begins when both clients have begun to load the arena, or when the player has waited long enough
  // for the opponent's client.
  void ContinueWaiting(Player& player) {
    const std::int64_t readyAt = player.Peek<Encounter>().ReadyAt;
    const bool isReady = readyAt != 0;
    if (!isReady) return;

    Player* const opponent = HumanOpponentOf(Room, player);  // null if the server plays the opponent
    const bool isOpponentMissing = opponent && opponent->Peek<Encounter>().ReadyAt == 0;
    const bool canWaitLonger = Room.Now() < readyAt + ReadyMs;
    if (isOpponentMissing && canWaitLonger) return;

    if (isOpponentMissing) PlanForMissingOpponent(player);  // the server will decide for the opponent
    BeginDeciding(player);
    if (opponent) BeginDeciding(*opponent);
  }

  // The opponent's client wasn't ready in time, so the server will decide for this opponent.
  void PlanForMissingOpponent(Player& player) const {
    const bool attacks = LuckOf(Room, player, "pvp absent")() % 2 != 0;
    player.Record<Encounter>().PlannedDecision = attacks ? Choice::Attack : Choice::Greet;
  }

  // The stages MakingDecision and MakingDecisionSpeedUp.

  void BeginDeciding(Player& player) {
    player.Record<Encounter>().Deadline = Room.Now() + DecisionMs;
    PlanTimes(player);
    EnterStage(player, Stage::MakingDecision);
  }

  // If the server plays the opponent, they show their emote and decide at random times, as a human would.
  void PlanTimes(Player& player) const {
    std::mt19937_64 luck = LuckOf(Room, player, "pvp times");
    Encounter& encounter = player.Record<Encounter>();
    const bool hasEmote = encounter.PlannedEmote != 0;
    if (hasEmote) {
      // The arena takes about five seconds to appear, and the player would miss an emote before.
      const auto wait = 5'500 + static_cast<std::int64_t>(luck() % 1'500);  // 5.5 to 7 seconds
      encounter.PlannedEmoteAt = Room.Now() + wait;
    }
    const bool hasDecision = encounter.PlannedDecision != Choice::Undecided;
    if (hasDecision) {
      const auto wait = 7'000 + static_cast<std::int64_t>(luck() % 3'000);  // 7 to 10 seconds
      encounter.PlannedDecisionAt = Room.Now() + wait;
    }
  }

  void ContinueDeciding(Player& player) {
    // Players decide by messages (Decide). The server only acts for a made-up player, for somebody who has left, and
    // for a player whose client loads too slowly. This can be either of the two.
    ActForOpponentOf(player);
    Player* const opponent = HumanOpponentOf(Room, player);
    if (opponent) ActForOpponentOf(*opponent);  // the opponent's opponent is the player

    // When both have decided, EndSoon sets a new deadline, until which they can change their minds. If somebody hasn't
    // decided at the deadline, wait a little longer, because their decision may still be on its way to the server.
    const bool haveBothDecided = StageOf(player) == Stage::MakingDecisionSpeedUp;
    const std::int64_t end = player.Peek<Encounter>().Deadline + (haveBothDecided ? 0 : GraceMs);
    if (Room.Now() >= end) EndEncounter(Room, player);
  }

  // The server has planned what the opponent does, unless this is a player who acts by themselves.
  void ActForOpponentOf(Player& player) {
    const auto isDue = [&](std::int64_t time) { return time != 0 && Room.Now() >= time; };
    if (isDue(player.Peek<Encounter>().PlannedEmoteAt)) {
      player.Record<Encounter>().PlannedEmoteAt = 0;  // so that it is shown only once
      player.Tell(Events().PvpEmote, player.Peek<Encounter>().PlannedEmote);
    }

    const std::int64_t decisionAt = player.Peek<Encounter>().PlannedDecisionAt;
    if (isDue(decisionAt)) {
      player.Record<Encounter>().PlannedDecisionAt = 0;  // so that the opponent decides only once
      DecideForOpponentOf(player, decisionAt);
    }
  }

  // PlannedDecision in the player's record is what the server has planned for the opponent.
  void DecideForOpponentOf(Player& player, std::int64_t time) {
    Player* const opponent = HumanOpponentOf(Room, player);
    if (opponent) {
      // The opponent is another player, whose client has loaded too slowly. So the server decides for them, unless they
      // have decided by themselves at the last moment.
      const Choice planned = player.Peek<Encounter>().PlannedDecision;
      if (!HasDecided(*opponent)) TakeDecision(*opponent, planned, time);
    } else {
      // The opponent is a made-up player, or has left. Tell the player's client that the opponent has decided, but not
      // what: the decision stays in PlannedDecision until the encounter ends.
      player.Tell(Events().PvpOpponentDecided);
      if (HasDecided(player)) EndSoon(player, time);
    }
  }

  Reply Decide(Player& player, const PvpDecisionRequest& message) {
    if (!CanDecide(player) || !message.Decision.Value()) return Replies::Error();
    const bool attacks = message.Decision.Value() == &PvpDecisionDescription::Enum().Attack;
    TakeDecision(player, attacks ? Choice::Attack : Choice::Greet, Room.Now());
    return Replies::Ok();
  }

  // When both have decided, the encounter ends soon.
  void TakeDecision(Player& player, Choice decision, std::int64_t time) {
    const bool hasChangedMind = HasDecided(player);
    player.Record<Encounter>().Decision = decision;
    if (hasChangedMind) return;  // all that follows was done after the first decision

    Player* const opponent = HumanOpponentOf(Room, player);
    if (opponent) {
      opponent->Tell(Events().PvpOpponentDecided);  // the opponent's client isn't told what the player has decided
      if (HasDecided(*opponent)) {
        EndSoon(player, time);
        EndSoon(*opponent, time);
      }
    } else {
      // The server plays the opponent. ActForOpponentOf sets the time of their decision to 0 when they decide.
      const bool hasOpponentDecided = player.Peek<Encounter>().PlannedDecisionAt == 0;
      if (hasOpponentDecided) {
        EndSoon(player, time);
      } else {
        HurryOpponentOf(player, time);  // so that the player needn't wait long
      }
    }
  }

  // The player has decided at this time. So that they needn't wait, the opponent shows the planned emote at once, and
  // decides at most a second later.
  static void HurryOpponentOf(Player& player, std::int64_t time) {
    Encounter& encounter = player.Record<Encounter>();
    const bool isEmotePlanned = encounter.PlannedEmoteAt != 0;
    if (isEmotePlanned) encounter.PlannedEmoteAt = std::min(encounter.PlannedEmoteAt, time);
    encounter.PlannedDecisionAt = std::min(encounter.PlannedDecisionAt, time + MadeUpPlayersAnswerMs);
  }

  // Both have decided, the second of them at this time. The player can change their mind for three more seconds.
  static void EndSoon(Player& player, std::int64_t time) {
    player.Record<Encounter>().Deadline = time + SpeedUpMs;
    EnterStage(player, Stage::MakingDecisionSpeedUp);
  }

  // The two can show each other emotes as long as they can decide whether to attack or to greet (CanDecide). Made-up
  // players don't react to them.
  Reply RelayEmote(Player& player, const PvpEmoteRequest& message) {
    const int emote = message.EmoteIndex.Value();
    const bool isKnown = emote >= GreetingsEmote && emote <= ChickenEmote;
    if (!CanDecide(player) || !isKnown) return Replies::Error();

    std::int64_t& lastEmoteAt = player.Record<Encounter>().LastEmoteAt;
    const bool isTooSoon = Room.Now() - lastEmoteAt < BetweenEmotesMs;
    if (isTooSoon) return Replies::Error();
    lastEmoteAt = Room.Now();
    if (Player* const opponent = HumanOpponentOf(Room, player)) opponent->Tell(Events().PvpEmote, emote);
    return Replies::Ok();
  }

  // The two can write to each other as long as they can decide whether to attack or to greet.
  Reply RelayLine(Player& player, const SendPvpChatMessageRequest& message) {
    const std::string line = LineForOthers(message.Body.Value().value_or(""));  // with stars in place of bad words
    if (!CanDecide(player) || line.empty()) return Replies::Error();
    const bool writesTooFast = !player.Record<ChatPace>().TryAdd(Room.Now());
    if (writesTooFast) return Replies::Error();

    player.Tell(Events().ReceiveMyPvpChatMessage, line);     // the player, too, only sees the line now
    Player* const opponent = HumanOpponentOf(Room, player);  // null for a made-up player, who doesn't read
    if (opponent) opponent->Tell(Events().ReceiveEnemyPvpChatMessage, line);
    return Replies::Ok();
  }

  // After the encounter.

  // The player has got the prize of an encounter, so its result is no longer needed. Results are numbered from 0, and
  // the counter below says how many prizes the player has got.
  void RemoveResult(Player& player) {
    const IUser& user = player.State();
    const std::int64_t lastPaid = user.GetCounter("pvp_applied_count").Amount() - 1;
    user.ReadOnly().PvpCombatResults.Events.Remove(lastPaid);
  }
};

const Joins<Encounters> services;

}  // namespace
}  // namespace LocalServer
