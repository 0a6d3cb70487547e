// Encounters: on the road, a player meets somebody else, and each of them decides whether to attack or to greet. The
// player's own roll leads to an encounter, which then goes through these stages. The client follows them:
//
//   SearchOpponent         until another player is found who searches, too, or the server chooses a rival
//   WaitForPlayerReady     until the player's client shows the arena; if two players meet, until both clients do
//   MakingDecision         each has some time to decide, and may change their mind
//   MakingDecisionSpeedUp  both have decided, and only a few seconds are left
//   None                   the result is written, and the client makes the action "pvp", which pays the prize
//
// The player's opponent is one of these:
//
//   a rival           a made-up person, whom the server plays
//   a partner         another player. Both are in the same stage, and each is the other's opponent. If the partner's
//                     client doesn't show the arena, the server decides for them.
//   a former partner  a player who has closed the game during the encounter, and started it again. For them the
//                     encounter is over, and the server goes on in their place.
#include "LocalServer/Feature.h"
#include "LocalServer/Friends/ChatPace.h"
#include "LocalServer/Friends/Friendships.h"
#include "LocalServer/Friends/Profanity.h"
#include "LocalServer/Players/Mail.h"
#include "LocalServer/Pvp/Fighters.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Events/ClientEvents.h"
#include "Orvane.Local.Shared/Friends/UserFriendsSharedData.h"
#include "Orvane.Local.Shared/Messages/PvpMessages.h"
#include "Orvane.Local.Shared/Pvp/PvpCombatProcessor.h"
#include "Orvane.Local.Shared/Pvp/PvpData.h"
#include "Orvane.Local.Shared/Pvp/PvpDescriptions.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"

namespace LocalServer {
namespace {

using namespace Zendrik::Shared;
using Stage = PvpStateData::PvpState;

// How long the server searches for another player, in milliseconds. It is not long, because the searching player sees a
// dark screen meanwhile. But if another player will soon have an encounter, the search takes LongerSearchMs more.
constexpr std::int64_t SearchMs = 5'000;
constexpr std::int64_t LongerSearchMs = 3'000;
// A player will soon have an encounter if it is at most this many tiles ahead. Those who have done nothing for RestMs
// don't count: they may have put the phone away.
constexpr std::int64_t TilesAhead = 12;
constexpr std::int64_t RestMs = 30'000;

constexpr std::int64_t ReadyMs = 10'000;  // how long a player waits for the other's client to show the arena
constexpr std::int64_t DecisionMs = 30'000;
constexpr std::int64_t SpeedUpMs = 3'000;       // what is left when both have decided
constexpr std::int64_t GraceMs = 2'000;         // a decision that comes this much too late still counts
constexpr std::int64_t RivalsAnswerMs = 1'000;  // how soon a rival decides after the player has
constexpr std::int64_t BetweenEmotesMs = 500;
constexpr int GreetingsEmote = 4, AngryEmote = 5, ChickenEmote = 6;  // the numbers by which clients know the emotes

enum class Choice { Undecided, Attack, Greet };

// What the server stores about a player's encounter. All times are in milliseconds since 1970; 0 means that there is
// none.
struct Encounter {
  static constexpr const char* RecordName = "pvp";

  std::int64_t SearchEnd = 0;      // when the player meets a rival if the server has found no other player until then
  std::int64_t ReadyAt = 0;        // when the player's client has shown the arena
  std::int64_t Deadline = 0;       // when the time to decide is over
  std::int64_t PartnerId = 0;      // the opponent's public id, also if the opponent is a rival
  Choice Own = Choice::Undecided;  // what the player has decided

  // What the opponent will decide, if the server decides for them: always for a rival, and also for a player whose
  // client doesn't show the arena in time, or who has left. The server chooses this early, but it counts only from
  // PlayedAt on.
  Choice Played = Choice::Undecided;
  std::int64_t PlayedAt = 0;  // when the opponent decides this; 0 once they have
  std::int64_t EmoteAt = 0;   // when a rival shows their emote; 0 once they have
  int Emote = 0;              // 0 if the rival shows none

  std::int64_t LastEmote = 0;    // when the player has last shown one
  std::int64_t LastRivalId = 0;  // whom the player has met last; this stays when the encounter is over

  using Self = Encounter;
  static constexpr Framework::Members<&Self::SearchEnd, &Self::ReadyAt, &Self::Deadline, &Self::PartnerId, &Self::Own,
                                      &Self::Played, &Self::PlayedAt, &Self::EmoteAt, &Self::Emote, &Self::LastEmote,
                                      &Self::LastRivalId>
      DeclareFields;
};

// Returns the part of the player's state that their client gets to see of the encounter. `State` has the stage and the
// time that is left. `Opponent` describes the opponent: name, looks, power and equipment.
PvpCombatClientData& ShownTo(const Player& player) {
  return player.State().ReadOnly().PvpCombat;
}

Stage StageOf(const Player& player) {
  return ShownTo(player).State.State();
}

// Returns whether it is time to attack or to greet. This also holds when the player has decided already.
bool IsDeciding(const Player& player) {
  return StageOf(player) == Stage::MakingDecision || StageOf(player) == Stage::MakingDecisionSpeedUp;
}

// Brings the player's encounter to this stage. The server then sends the new stage to the player's client by itself.
void EnterStage(Player& player, Stage stage) {
  ShownTo(player).State.StateData.SetValue(static_cast<int>(stage));
}

// Returns whether the player can meet other players. In the first encounters, the configuration wants them to meet a
// rival: then BotCombatId names the kind of encounter.
bool CanMeetPlayers(const Player& player) {
  return !player.State().PvpData().BotCombatId.Value();
}

// Returns whether this player will probably soon have an encounter in which they can meet another player.
bool NearsEncounter(const Player& player, std::int64_t now) {
  // A player who has sent nothing for a while has probably stopped rolling.
  IUser& user = player.State();
  const bool isResting = user.Time().Now() < now - RestMs;
  if (!CanMeetPlayers(player) || isResting) return false;

  const PvpData& pvp = user.PvpData();
  const bool willNextRollLeadToIt = pvp.IsPvpScheduled.Value();
  if (willNextRollLeadToIt) return true;

  // The road is divided into cycles of some tiles. In each cycle there is one encounter, at the tile "pvp_at_tile".
  // IsPvpCycleClosed says that the player has already had it.
  const std::int64_t tilesLeft =
      user.GetCounter("pvp_at_tile").Amount() - user.GetCounter("pvp_cycle_current_tile").Amount();
  return !pvp.IsPvpCycleClosed.Value() && tilesLeft <= TilesAhead;
}

class Encounters final : public Feature {
 public:
  // Tells the server which functions to call for which messages and actions.
  explicit Encounters(UserRoom& room) : Feature(room) {
    Answer(&Encounters::Ready);
    Answer(&Encounters::Decide);
    Answer(&Encounters::RelayEmote);
    Answer(&Encounters::RelayLine);
    AfterAction("pvp", &Encounters::OnPaid);
  }

  // Called after each message of the player. If it was a roll, it may have led to an encounter.
  void AfterMessage(Player& player, const UserMessage&) override {
    BeginIfAwaited(player);
    Advance(player);
  }
  // Goes on with the player's encounter at each tick, until it is over.
  std::int64_t OnPlayerTick(Player& player) override {
    Advance(player);
    const bool isOver = StageOf(player) == Stage::None;
    constexpr std::int64_t atNextTick = 0;
    return isOver ? NeverTs : atNextTick;
  }
  void OnReconnect(Player& player) override { Advance(player); }

  // Called when the player has started the game. If they had closed it during an encounter, their client doesn't show
  // the arena any more. So the encounter ends for them, or begins again.
  void OnSignIn(Player& player) override {
    BeginIfAwaited(player);
    const bool hasEncounter = StageOf(player) != Stage::None;
    if (!hasEncounter) return;

    // If the opponent is another player who is still there, the encounter goes on for this other player.
    Player* const partner = PartnerOf(player);
    if (partner && partner->IsOnline()) return LeaveEncounter(player, *partner);

    if (CanBeginAgain(player)) {
      Clear(player);
      return BeginIfAwaited(player);  // begins the same encounter again, because it has no result yet
    }

    // All other encounters end now, by what has been decided so far. The result has to name an opponent, so choose one
    // if the player was still searching.
    if (StageOf(player) == Stage::SearchOpponent) MeetRival(player);
    EndForBoth(player);
  }

  // Called before the player's client is sent its state. Writes how many milliseconds are left to decide.
  void BeforePush(Player& player) override {
    const std::int64_t timeLeft = IsDeciding(player) ? player.Peek<Encounter>().Deadline - Room.Now() : 0;
    ShownTo(player).State.Timer.SetValue(std::max<std::int64_t>(timeLeft, 0));
  }

 private:
  // Returns whether the player's encounter begins again if they have closed the game during it. This is only possible
  // in the first encounters, in which the player always meets a rival, and only if the configuration allows it.
  static bool CanBeginAgain(const Player& player) {
    return !CanMeetPlayers(player) && CombatOf(player.State()).CanCancelBotCombat;
  }

  // Answers a client that shows the arena now. Once both clients show it, the time to decide begins.
  Reply Ready(Player& player, const ReadyForPvpRequest&) {
    const bool waitsForResult = player.State().PvpData().PvpAwaiting.Value() >= 0;  // it is -1 without an encounter
    if (!waitsForResult) return Replies::Error();

    const bool isOver = StageOf(player) == Stage::None;  // then the result is already on its way to the client
    const bool hasBeenReady = player.Peek<Encounter>().ReadyAt != 0;  // the client has told this before
    if (!isOver && !hasBeenReady) {
      player.Record<Encounter>().ReadyAt = Room.Now();
      Advance(player);
    }
    return Replies::Ok();
  }

  // Answers a player who has decided to attack or to greet.
  Reply Decide(Player& player, const PvpDecisionRequest& message) {
    if (!IsDeciding(player) || !message.Decision.Value()) return Replies::Error();
    const bool attacks = message.Decision.Value() == &PvpDecisionDescription::Enum().Attack;
    TakeDecision(player, attacks ? Choice::Attack : Choice::Greet, Room.Now());
    return Replies::Ok();
  }

  // Answers a player who shows an emote: passes it on to the other player. Rivals don't react to emotes.
  Reply RelayEmote(Player& player, const PvpEmoteRequest& message) {
    const int emote = message.EmoteIndex.Value();
    const bool isKnown = emote >= GreetingsEmote && emote <= ChickenEmote;
    if (!IsDeciding(player) || !isKnown) return Replies::Error();

    std::int64_t& lastEmote = player.Record<Encounter>().LastEmote;
    if (Room.Now() - lastEmote < BetweenEmotesMs) return Replies::Error();
    lastEmote = Room.Now();
    if (Player* const partner = PartnerOf(player)) partner->Tell(Events().PvpEmote, emote);
    return Replies::Ok();
  }

  // Answers a player who has written something during the encounter: shows it to both players.
  Reply RelayLine(Player& player, const SendPvpChatMessageRequest& message) {
    const std::string line = LineForOthers(message.Body.Value().value_or(""));
    if (!IsDeciding(player) || line.empty()) return Replies::Error();
    if (!player.Record<ChatPace>().TryAdd(Room.Now())) return Replies::Error();

    player.Tell(Events().ReceiveMyPvpChatMessage, line);
    if (Player* const partner = PartnerOf(player)) partner->Tell(Events().ReceiveEnemyPvpChatMessage, line);
    return Replies::Ok();
  }

  // Called when the player has got the prize of an encounter. Removes its result, which is no longer needed. Results
  // are numbered from 0, and the counter says how many have been paid.
  void OnPaid(Player& player) {
    const IUser& user = player.State();
    const std::int64_t lastPaid = user.GetCounter("pvp_applied_count").Amount() - 1;
    user.ReadOnly().PvpCombatResults.Events.Remove(lastPaid);
  }

  // Returns the other player who takes part in this player's encounter. Returns null if the opponent is a rival, or a
  // player who has left the encounter: then the other player's own record doesn't name this player any more.
  Player* PartnerOf(const Player& player) const {
    Player* const partner = Room.Find(player.Peek<Encounter>().PartnerId);  // null for a rival
    const bool takesPart = partner && partner->Peek<Encounter>().PartnerId == player.PublicId();
    return takesPart ? partner : nullptr;
  }

  // Returns a random generator for this purpose. During one encounter of the player, it always gives the same numbers,
  // because it depends on the number of the encounter's result.
  std::mt19937_64 LuckOf(const Player& player, std::string_view purpose) const {
    return Room.Luck(purpose, player.PublicId(), player.State().ReadOnly().PvpCombatResults.ServerIndex.Value());
  }

  // Begins an encounter if the player's last roll has led to one.
  void BeginIfAwaited(Player& player) {
    // Encounters are numbered. PvpAwaiting is the number of the one to which the last roll has led, or -1 if it has led
    // to none. All encounters below ServerIndex have a result, so they are over.
    const IUser& user = player.State();
    const std::int64_t firstWithoutResult = user.ReadOnly().PvpCombatResults.ServerIndex.Value();
    const bool isAwaited = user.PvpData().PvpAwaiting.Value() >= firstWithoutResult;
    const bool hasBegun = StageOf(player) != Stage::None;
    if (!isAwaited || hasBegun) return;

    ClearRecord(player);
    player.Record<Encounter>().SearchEnd = Room.Now() + SearchMs;
    EnterStage(player, Stage::SearchOpponent);
  }

  // Does what is due in the player's encounter by now. This is called at each tick and after each message of the
  // player. Search and BeginWhenReady can lead to the next stage, and then this function goes on with that one at once.
  void Advance(Player& player) {
    if (StageOf(player) == Stage::SearchOpponent) Search(player);
    if (StageOf(player) == Stage::WaitForPlayerReady) BeginWhenReady(player);
    if (!IsDeciding(player)) return;

    PlayOpponentOf(player);
    // The partner's opponent is this player. If their client hasn't shown the arena in time, the server plays them.
    if (Player* const partner = PartnerOf(player)) PlayOpponentOf(*partner);

    // The encounter ends when the time to decide is over. If somebody hasn't decided by then, it ends a little later,
    // because their decision may still be on its way to the server.
    const bool haveBothDecided = StageOf(player) == Stage::MakingDecisionSpeedUp;
    const std::int64_t end = player.Peek<Encounter>().Deadline + (haveBothDecided ? 0 : GraceMs);
    if (Room.Now() >= end) EndForBoth(player);
  }

  // If another player is searching, too, lets the two meet. If nobody was found in time, lets the player meet a rival.
  void Search(Player& player) {
    const std::vector<Player*> others = PlayersToMeet(player);
    if (others.empty()) return MeetRival(player);  // there is nobody to wait for

    // Somebody who is searching can still be in one of their first encounters, in which they only meet rivals.
    const auto isSearchingPlayers = [](const Player* other) {
      return StageOf(*other) == Stage::SearchOpponent && CanMeetPlayers(*other);
    };
    const auto found = std::ranges::find_if(others, isSearchingPlayers);
    if (found != others.end()) {
      MeetPlayer(player, **found);
      MeetPlayer(**found, player);
    } else if (Room.Now() >= SearchEndOf(player, others)) {
      MeetRival(player);
    }
  }

  // Returns when the server stops searching for another player. It searches a little longer if one of the others will
  // soon have an encounter.
  std::int64_t SearchEndOf(const Player& player, const std::vector<Player*>& others) const {
    const bool mayOneComeSoon =
        std::ranges::any_of(others, [&](const Player* other) { return NearsEncounter(*other, Room.Now()); });
    return player.Peek<Encounter>().SearchEnd + (mayOneComeSoon ? LongerSearchMs : 0);
  }

  // Returns all others who are online. Returns nobody if the player can only meet rivals.
  std::vector<Player*> PlayersToMeet(const Player& player) const {
    if (!CanMeetPlayers(player)) return {};
    std::vector<Player*> others = Room.Online();
    std::erase(others, &player);
    return others;
  }

  // Makes the player `other` the opponent of the first player, and describes them to the first player's client. Call
  // this function twice, so that each of the two is the other's opponent.
  void MeetPlayer(Player& player, Player& other) {
    player.Record<Encounter>().PartnerId = other.PublicId();
    DescribePlayer(other.State(), ShownTo(player).Opponent);
    EnterStage(player, Stage::WaitForPlayerReady);
  }

  // Chooses a rival as the player's opponent. Also chooses already whether the rival will attack or greet, and which
  // emote they will show.
  void MeetRival(Player& player) {
    IUser& user = player.State();
    std::mt19937_64 luck = LuckOf(player, "pvp rival");
    const PvpOpponentDescription& kind = ChooseOpponent(user, luck);
    const Rival& rival = ChooseRival(player, kind.Power->GetLong(user), luck);
    DescribeRival(rival, kind, user, ShownTo(player).Opponent);

    Encounter& encounter = player.Record<Encounter>();
    encounter.PartnerId = rival.PublicId;    // the opponent's id, although a rival isn't a player
    encounter.LastRivalId = rival.PublicId;  // so that the player meets somebody else next time
    // `Played` is what the opponent will decide, and `Emote` is the emote that they will show before.
    const bool attacks = static_cast<std::int64_t>(luck() % 100) < kind.AttackChance->GetLong(user);  // in percent
    encounter.Played = attacks ? Choice::Attack : Choice::Greet;
    encounter.Emote = ChooseEmote(kind, attacks, luck);
    EnterStage(player, Stage::WaitForPlayerReady);
  }

  // Returns a rival whom the player meets. This is neither the one whom they have met last, nor one of their friends,
  // for a friend wouldn't shoot. The rival has at most this power, unless all who are left are stronger. If nobody is
  // left, because all others are friends, returns one of about this power.
  static const Rival& ChooseRival(Player& player, std::int64_t power, std::mt19937_64& luck) {
    const auto& friends = FriendsOf(player).Friends;
    const std::int64_t lastId = player.Peek<Encounter>().LastRivalId;
    const Rival* const stranger = FindRivalUpTo(power, luck, [&](const Rival& rival) {
      return rival.PublicId != lastId && !friends.ContainsKey(rival.PublicId);
    });
    return stranger ? *stranger : RivalNear(power, luck, lastId);
  }

  // Returns the number of the emote that a rival shows before they decide, or 0 for none. An "honest" rival shows what
  // they will do, a "bluffing" one shows the opposite, and a "silent" one shows nothing.
  static int ChooseEmote(const PvpOpponentDescription& kind, bool attacks, std::mt19937_64& luck) {
    // Some behaviours are more frequent: each stands in this list as often as its weight says, and one entry is drawn.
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

  // Begins the time to decide as soon as the player's client shows the arena. If they have met another player, both
  // clients have to show it. If the other client doesn't come in time, the encounter begins without it, and the server
  // decides for that player.
  void BeginWhenReady(Player& player) {
    const std::int64_t readyAt = player.Peek<Encounter>().ReadyAt;
    const bool isReady = readyAt != 0;
    if (!isReady) return;

    Player* const partner = PartnerOf(player);
    const bool isPartnerMissing = partner && partner->Peek<Encounter>().ReadyAt == 0;
    if (isPartnerMissing) {
      const bool canPartnerStillCome = Room.Now() < readyAt + ReadyMs;
      if (canPartnerStillCome) return;
      PlayMissingPartnerOf(player);
    }
    BeginDecision(player);
    if (partner) BeginDecision(*partner);
  }

  // From now on, the server plays the player's opponent, whose client hasn't shown the arena in time. Draws what this
  // opponent will decide. In the player's record, `Played` always stands for the decision of the opponent.
  void PlayMissingPartnerOf(Player& player) const {
    const bool attacks = LuckOf(player, "pvp absent")() % 2 != 0;
    player.Record<Encounter>().Played = attacks ? Choice::Attack : Choice::Greet;
  }

  // Begins the player's time to decide. If the server plays the opponent, plans when the opponent shows their emote and
  // when they decide: at random times, as a human would.
  void BeginDecision(Player& player) {
    std::mt19937_64 luck = LuckOf(player, "pvp times");
    Encounter& encounter = player.Record<Encounter>();
    encounter.Deadline = Room.Now() + DecisionMs;

    // The arena takes about five seconds to appear, and the player would miss what happens before.
    const bool showsEmote = encounter.Emote != 0;
    if (showsEmote) {
      const auto wait = 5'500 + static_cast<std::int64_t>(luck() % 1'500);  // 5.5 to 7 seconds
      encounter.EmoteAt = Room.Now() + wait;
    }
    const bool isPlayedByServer = encounter.Played != Choice::Undecided;
    if (isPlayedByServer) {
      const auto wait = 7'000 + static_cast<std::int64_t>(luck() % 3'000);  // 7 to 10 seconds
      encounter.PlayedAt = Room.Now() + wait;
    }
    EnterStage(player, Stage::MakingDecision);
  }

  // If the server plays the player's opponent, lets the opponent show their emote and decide when it is time.
  // BeginDecision has planned when. Both times are 0 if the opponent is a player who decides by themselves.
  void PlayOpponentOf(Player& player) {
    const auto isDue = [&](std::int64_t time) { return time != 0 && Room.Now() >= time; };
    if (isDue(player.Peek<Encounter>().EmoteAt)) {
      player.Record<Encounter>().EmoteAt = 0;  // so that it is shown only once
      player.Tell(Events().PvpEmote, player.Peek<Encounter>().Emote);
    }

    const std::int64_t decidedAt = player.Peek<Encounter>().PlayedAt;
    if (isDue(decidedAt)) {
      player.Record<Encounter>().PlayedAt = 0;  // from now on, HasOpponentDecided returns true
      DecideForOpponent(player, decidedAt);
    }
  }

  // Returns whether the player's opponent has decided. Call this only if the server plays the opponent. Until they have
  // decided, PlayedAt is the time at which they will.
  static bool HasOpponentDecided(const Player& player) { return player.Peek<Encounter>().PlayedAt == 0; }

  // Called when it is time for the opponent, whom the server plays, to decide. `Played` says what they decide.
  void DecideForOpponent(Player& player, std::int64_t time) {
    if (Player* const partner = PartnerOf(player)) {
      // The opponent is another player, whose client hadn't shown the arena in time. If it has come since then, and the
      // player has already decided by themselves, their own decision counts.
      const bool hasPartnerDecided = partner->Peek<Encounter>().Own != Choice::Undecided;
      if (!hasPartnerDecided) TakeDecision(*partner, player.Peek<Encounter>().Played, time);
      return;
    }

    // The opponent is a rival, or a player who has left. The player is told that the opponent has decided, but not
    // what.
    player.Tell(Events().PvpOpponentDecided);
    const bool hasPlayerDecided = player.Peek<Encounter>().Own != Choice::Undecided;
    if (hasPlayerDecided) SpeedUp(player, time);  // now both have decided
  }

  // Notes what the player has decided at this time. They can change their mind until the encounter ends, but the other
  // side only reacts to the first decision.
  void TakeDecision(Player& player, Choice choice, std::int64_t time) {
    Choice& own = player.Record<Encounter>().Own;
    const bool isFirst = own == Choice::Undecided;
    own = choice;
    if (isFirst) OnFirstDecision(player, time);
  }

  // Called when the player has decided for the first time. Tells this to the other side. If both sides have decided
  // now, only a few seconds are left.
  void OnFirstDecision(Player& player, std::int64_t time) {
    if (Player* const partner = PartnerOf(player)) {
      partner->Tell(Events().PvpOpponentDecided);
      const bool haveBothDecided = partner->Peek<Encounter>().Own != Choice::Undecided;
      if (!haveBothDecided) return;
      SpeedUp(player, time);
      SpeedUp(*partner, time);
      return;
    }

    // The server plays the opponent. If the opponent hasn't decided yet, HurryOpponent makes them decide soon, and then
    // DecideForOpponent calls SpeedUp.
    HurryOpponent(player.Record<Encounter>(), time);
    if (HasOpponentDecided(player)) SpeedUp(player, time);
  }

  // Called when the player has decided at this time. An opponent whom the server plays then shows their emote at once,
  // and decides a second later, unless they were going to do so even sooner.
  static void HurryOpponent(Encounter& encounter, std::int64_t time) {
    if (encounter.EmoteAt != 0) encounter.EmoteAt = std::min(encounter.EmoteAt, time);
    if (encounter.PlayedAt != 0) encounter.PlayedAt = std::min(encounter.PlayedAt, time + RivalsAnswerMs);
  }

  // Called for each player when both sides have decided at this time. Leaves them only a few seconds to change their
  // mind.
  static void SpeedUp(Player& player, std::int64_t time) {
    player.Record<Encounter>().Deadline = time + SpeedUpMs;
    EnterStage(player, Stage::MakingDecisionSpeedUp);
  }

  // Writes what one side of the encounter has decided. Somebody who hasn't decided counts as greeting.
  static void WriteDecision(Choice choice, UserPvpResultData& side) {
    const PvpDecisions& decisions = PvpDecisionDescription::Enum();
    side.Decision.SetValue(choice == Choice::Attack ? &decisions.Attack : &decisions.Greet);
  }

  // Writes a player's side of the result: who they are, how strong they are, and what they have decided.
  static void WriteSide(Player& player, UserPvpResultData& side) {
    DescribePlayer(player.State(), side.UserInfo);
    side.CharacterData.SetPveData(player.State());  // health and damage
    WriteDecision(player.Peek<Encounter>().Own, side);
  }

  // Writes the result of the encounter: who the two sides are, how strong they are, and what they have decided by now.
  // It doesn't say who wins: clients and server work this out from the result. `partner` is null if the server plays
  // the opponent.
  void WriteResult(Player& player, Player* partner, PvpCombatResultData& result) const {
    // From the same seed, the clients and the server draw the same duel.
    result.Seed.SetValue(static_cast<std::int64_t>(LuckOf(player, "pvp duel")()));
    WriteSide(player, result.FirstUserData);
    if (partner) {
      WriteSide(*partner, result.SecondUserData);
    } else {
      WriteOpponentsSide(player, result.SecondUserData);
    }
  }

  // Writes the opponent's side of the result if the server plays the opponent: a rival, or a player who has left.
  void WriteOpponentsSide(Player& player, UserPvpResultData& side) const {
    const Encounter& encounter = player.Peek<Encounter>();
    side.UserInfo.Set(ShownTo(player).Opponent);  // the description that the player's client already has
    WriteDecision(encounter.Played, side);        // what the server has decided for the opponent

    // Write the opponent's health and damage.
    if (const Rival* const rival = FindRival(encounter.PartnerId)) {
      ArmRival(*rival, player.State(), side.CharacterData);
      return;
    }
    // The opponent is a player who has left. If their file is lost, they are as strong as this player.
    Player* const formerPartner = Room.Find(encounter.PartnerId);
    const Player& asStrongAs = formerPartner ? *formerPartner : player;
    side.CharacterData.SetPveData(asStrongAs.State());
  }

  // Ends the encounter for the player, and for the other player if they have met one. Both get the same result, which
  // names both sides, and from which each client works out who has won.
  void EndForBoth(Player& player) {
    Player* const partner = PartnerOf(player);
    PvpCombatResultData result;
    WriteResult(player, partner, result);
    EndFor(player, result);
    if (partner) EndFor(*partner, result);
  }

  // Ends the encounter only for this player, who has closed the game. Their result is what both have decided so far.
  // For the partner the encounter goes on: they keep their time and can still decide, while the server plays for the
  // player who has left.
  void LeaveEncounter(Player& player, Player& partner) {
    PvpCombatResultData result;
    WriteResult(player, &partner, result);

    // For the partner, this player is the opponent, whom the server plays from now on. `Played` is what the opponent
    // decides: what the player has decided already, or otherwise to greet.
    Encounter& partnersEncounter = partner.Record<Encounter>();
    const Choice decided = player.Peek<Encounter>().Own;
    const bool hasDecided = decided != Choice::Undecided;
    partnersEncounter.Played = hasDecided ? decided : Choice::Greet;
    // At the next tick, PlayOpponentOf tells the partner that there is a decision. If the player had decided before,
    // the partner was told then.
    if (!hasDecided) partnersEncounter.PlayedAt = Room.Now();
    EndFor(player, result);
  }

  // Ends the encounter for this player, and writes the result into their state. Their client shows it, and then makes
  // the action "pvp", which pays the prize.
  void EndFor(Player& player, PvpCombatResultData& result) const {
    ReadOnlyData& state = player.State().ReadOnly();
    LongData& nextIndex = state.PvpCombatResults.ServerIndex;  // results are numbered; this is the next number
    state.PvpCombatResults.Events.Add(nextIndex.Value()).Set(result);
    nextIndex.SetValue(nextIndex.Value() + 1);

    LongData& encountersSoFar = state.Statistics[UserStatisticDescription::Enum().CombatCount];
    encountersSoFar.SetValue(encountersSoFar.Value() + 1);
    Clear(player);
    SendNews(player, result);
  }

  // Sends the player a mail that tells how the encounter has ended. A player who is online sees that anyway, so for
  // them the mail counts as read.
  void SendNews(Player& player, PvpCombatResultData& result) const {
    const MailBuilder& kind = KindOfNews(player, result);
    const UserInfoData& opponent = result.GetEnemyData(player.PublicId()).UserInfo.UserInfo;
    MailWithUserData& mail = AddMailAbout(player, kind, Room.Now(), opponent);
    mail.IsRead.SetValue(player.IsOnline());
  }

  // Returns the kind of mail for this result: the player has won or lost the fight, or there was none, because both
  // have greeted.
  static const MailBuilder& KindOfNews(Player& player, PvpCombatResultData& result) {
    // The fight isn't in the result, so work it out, as the client will. Both draw the same random numbers: Fight
    // begins with the seed from the result, whatever `random` holds before.
    RandomData random("duel");
    const std::optional<CombatResult> fight = PvpCombatProcessor::Fight(player.State(), result, random);
    const MailBuilders& kinds = MailBuilder::Enum();
    if (!fight) return kinds.PvpDeal;
    return fight->AlliesSurvived() ? kinds.PvpWin : kinds.PvpLose;
  }

  // Forgets the player's encounter, so that a new one can begin.
  static void Clear(Player& player) {
    // Clear what the player's client is shown of the opponent.
    PvpUserInfo& opponent = ShownTo(player).Opponent;
    opponent.UserInfo.Reset();
    opponent.CustomizeData.SetValue(std::nullopt);
    opponent.Counters.Clear();
    opponent.Stats.Clear();
    opponent.Equipments.Clear();

    ClearRecord(player);
    EnterStage(player, Stage::None);
  }

  // Clears what the server stores about the player's encounter. Only the last rival is remembered, so that the player
  // meets somebody else next time.
  static void ClearRecord(Player& player) {
    const std::int64_t lastRivalId = player.Peek<Encounter>().LastRivalId;
    player.Record<Encounter>() = {.LastRivalId = lastRivalId};
  }
};

const Joins<Encounters> services;

}  // namespace
}  // namespace LocalServer
