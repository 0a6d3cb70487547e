// Encounters: on the road, a player meets somebody else, and each of them decides whether to attack or to greet. The
// player's own roll leads to an encounter, which then goes through these stages. The client follows them:
//
//   SearchOpponent         until another player is found who searches, too, or the server chooses a rival
//   WaitForPlayerReady     until the player's client shows the arena; if two players meet, until both clients do
//   MakingDecision         each has some time to decide, and may change their mind
//   MakingDecisionSpeedUp  both have decided, and only a few seconds are left
//   None                   the result is written, and the client makes the action "pvp", which pays the prize
//
// If two players meet, both are in the same stage. The server plays for rivals, and for a player whose client doesn't
// come.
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

// How long the server searches for another player, in milliseconds. It is not long, because the searching player waits
// in the dark. The search takes longer if somebody is about to have an encounter of their own.
constexpr std::int64_t SearchMs = 5'000;
constexpr std::int64_t LongerSearchMs = 3'000;
constexpr std::int64_t TilesAhead = 12;  // this close to their encounter, somebody is about to have it
constexpr std::int64_t RestMs = 30'000;  // unless they have done nothing for this long

constexpr std::int64_t ReadyMs = 10'000;  // how long a player waits for the other's client to show the arena
constexpr std::int64_t DecisionMs = 30'000;
constexpr std::int64_t SpeedUpMs = 3'000;       // what is left when both have decided
constexpr std::int64_t GraceMs = 2'000;         // a decision that comes this much too late still counts
constexpr std::int64_t RivalsAnswerMs = 1'000;  // how soon a rival decides after the player has
constexpr std::int64_t BetweenEmotesMs = 500;
constexpr int GreetingsEmote = 4, AngryEmote = 5, ChickenEmote = 6;

enum class Choice { Undecided, Attack, Greet };

// The record about a player's encounter. All times are in milliseconds since 1970; 0 means that there is none.
struct Encounter {
  static constexpr const char* RecordName = "pvp";

  std::int64_t SearchEnd = 0;
  std::int64_t ReadyAt = 0;    // when the player's client has shown the arena
  std::int64_t Deadline = 0;   // when the time to decide is over
  std::int64_t PartnerId = 0;  // whom the player has met: another player or a rival
  Choice Own = Choice::Undecided;

  // What the server plays for the other side: always for a rival, and for a player whose client hasn't come.
  Choice Played = Choice::Undecided;
  std::int64_t PlayedAt = 0;  // when the other side decides
  std::int64_t EmoteAt = 0;   // when a rival shows their emote
  int Emote = 0;              // 0 if the rival shows none

  std::int64_t LastEmote = 0;    // when the player has last shown one
  std::int64_t LastRivalId = 0;  // whom the player has met last; this stays when the encounter is over

  using Self = Encounter;
  static constexpr Framework::Members<&Self::SearchEnd, &Self::ReadyAt, &Self::Deadline, &Self::PartnerId, &Self::Own,
                                      &Self::Played, &Self::PlayedAt, &Self::EmoteAt, &Self::Emote, &Self::LastEmote,
                                      &Self::LastRivalId>
      DeclareFields;
};

// Returns what the player's client is shown of the encounter.
PvpCombatClientData& Shown(const Player& player) {
  return player.State().ReadOnly().PvpCombat;
}

Stage StageOf(const Player& player) {
  return Shown(player).State.State();
}

bool IsDeciding(const Player& player) {
  return StageOf(player) == Stage::MakingDecision || StageOf(player) == Stage::MakingDecisionSpeedUp;
}

void Enter(Player& player, Stage stage) {
  Shown(player).State.StateData.SetValue(static_cast<int>(stage));
}

// Returns false if the configuration wants the player to meet a rival, as in the first encounters.
bool CanMeetPlayers(const Player& player) {
  return !player.State().PvpData().BotCombatId.Value();
}

// Returns whether this player may soon have an encounter with another player.
bool NearsEncounter(const Player& player, std::int64_t now) {
  IUser& user = player.State();
  const bool isResting = user.Time().Now() < now - RestMs;
  if (!CanMeetPlayers(player) || isResting) return false;

  const PvpData& pvp = user.PvpData();
  if (pvp.IsPvpScheduled.Value()) return true;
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

  void AfterMessage(Player& player, const UserMessage&) override {
    BeginIfAwaited(player);
    Advance(player);
  }
  std::int64_t OnPlayerTick(Player& player) override {
    Advance(player);
    const bool isOver = StageOf(player) == Stage::None;
    return isOver ? NeverTs : 0;
  }
  void OnReconnect(Player& player) override { Advance(player); }

  // A client that has just started doesn't show the arena, so an encounter that is under way can't go on.
  void OnSignIn(Player& player) override {
    BeginIfAwaited(player);
    if (StageOf(player) == Stage::None) return;

    // The other player goes on alone.
    Player* const partner = PartnerOf(player);
    if (partner && partner->IsOnline()) return LeaveTo(*partner, player);

    // Some encounters with rivals can begin again from the start.
    if (!CanMeetPlayers(player) && CombatOf(player.State()).CanCancelBotCombat) {
      Clear(player);
      return BeginIfAwaited(player);
    }

    // All others end now, by what has been decided so far.
    if (StageOf(player) == Stage::SearchOpponent) MeetRival(player);
    Settle(player);
  }

  // Tells the client how much time is left to decide.
  void BeforePush(Player& player) override {
    const std::int64_t timeLeft = IsDeciding(player) ? player.Peek<Encounter>().Deadline - Room.Now() : 0;
    Shown(player).State.Timer.SetValue(std::max<std::int64_t>(timeLeft, 0));
  }

 private:
  // The player's client shows the arena.
  Reply Ready(Player& player, const ReadyForPvpRequest&) {
    const bool hasEncounter = player.State().PvpData().PvpAwaiting.Value() >= 0;
    if (!hasEncounter) return Replies::Error();

    const bool isNews = StageOf(player) != Stage::None && player.Peek<Encounter>().ReadyAt == 0;
    if (isNews) {
      player.Record<Encounter>().ReadyAt = Room.Now();
      Advance(player);
    }
    return Replies::Ok();
  }

  // The player attacks or greets.
  Reply Decide(Player& player, const PvpDecisionRequest& message) {
    if (!IsDeciding(player) || !message.Decision.Value()) return Replies::Error();
    const bool attacks = message.Decision.Value() == &PvpDecisionDescription::Enum().Attack;
    TakeDecision(player, attacks ? Choice::Attack : Choice::Greet, Room.Now());
    return Replies::Ok();
  }

  // Shows the player's emote to the other player.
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

  // Shows what the player has written to both players.
  Reply RelayLine(Player& player, const SendPvpChatMessageRequest& message) {
    const std::string line = LineForOthers(message.Body.Value().value_or(""));
    if (!IsDeciding(player) || line.empty()) return Replies::Error();
    if (!player.Record<ChatPace>().TryAdd(Room.Now())) return Replies::Error();

    player.Tell(Events().ReceiveMyPvpChatMessage, line);
    if (Player* const partner = PartnerOf(player)) partner->Tell(Events().ReceiveEnemyPvpChatMessage, line);
    return Replies::Ok();
  }

  // Called when the player has got the prize of an encounter. Its result is no longer needed.
  void OnPaid(Player& player) {
    const IUser& user = player.State();
    user.ReadOnly().PvpCombatResults.Events.Remove(user.GetCounter("pvp_applied_count").Amount() - 1);
  }

  // Returns the other player of the encounter. Returns null if it is a rival, or if the other no longer takes part.
  Player* PartnerOf(const Player& player) const {
    Player* const partner = Room.Find(player.Peek<Encounter>().PartnerId);
    const bool takesPart = partner && partner->Peek<Encounter>().PartnerId == player.PublicId();
    return takesPart ? partner : nullptr;
  }

  // Returns random numbers that are the same throughout an encounter.
  std::mt19937_64 LuckOf(const Player& player, std::string_view purpose) const {
    return Room.Luck(purpose, player.PublicId(), player.State().ReadOnly().PvpCombatResults.ServerIndex.Value());
  }

  // Begins an encounter if the player's last roll has led to one.
  void BeginIfAwaited(Player& player) {
    // The results of encounters are numbered. If the last roll has led to one, PvpAwaiting is the number of its result.
    const IUser& user = player.State();
    const std::int64_t nextResult = user.ReadOnly().PvpCombatResults.ServerIndex.Value();
    const bool isAwaited = user.PvpData().PvpAwaiting.Value() >= nextResult;
    if (StageOf(player) != Stage::None || !isAwaited) return;

    player.Record<Encounter>() = {.SearchEnd = Room.Now() + SearchMs,
                                  .LastRivalId = player.Peek<Encounter>().LastRivalId};
    Enter(player, Stage::SearchOpponent);
  }

  // Does what is due in the player's encounter. May go through several stages at once.
  void Advance(Player& player) {
    if (StageOf(player) == Stage::SearchOpponent) Search(player);
    if (StageOf(player) == Stage::WaitForPlayerReady) BeginWhenReady(player);
    if (!IsDeciding(player)) return;

    Play(player);
    if (Player* const partner = PartnerOf(player)) Play(*partner);
    const std::int64_t grace = StageOf(player) == Stage::MakingDecision ? GraceMs : 0;
    const bool isTimeOver = Room.Now() >= player.Peek<Encounter>().Deadline + grace;
    if (isTimeOver) Settle(player);
  }

  // Lets the player meet another player who searches, too. When the time for that is over, lets them meet a rival. That
  // is at once if nobody else is online.
  void Search(Player& player) {
    const std::int64_t searchEnd = player.Peek<Encounter>().SearchEnd;
    std::int64_t end = 0;
    for (Player* const other : Room.Online()) {
      if (other == &player || !CanMeetPlayers(player)) continue;
      const bool isSearching = StageOf(*other) == Stage::SearchOpponent && CanMeetPlayers(*other);
      if (isSearching) {
        MeetPlayer(player, *other);
        MeetPlayer(*other, player);
        return;
      }
      end = std::max(end, NearsEncounter(*other, Room.Now()) ? searchEnd + LongerSearchMs : searchEnd);
    }
    if (Room.Now() >= end) MeetRival(player);
  }

  void MeetPlayer(Player& player, Player& other) {
    player.Record<Encounter>().PartnerId = other.PublicId();
    DescribePlayer(other.State(), Shown(player).Opponent);
    Enter(player, Stage::WaitForPlayerReady);
  }

  // Chooses a rival, and decides already what they will do.
  void MeetRival(Player& player) {
    IUser& user = player.State();
    std::mt19937_64 luck = LuckOf(player, "pvp rival");
    const PvpOpponentDescription& kind = ChooseOpponent(user, luck);
    const Rival& rival = ChooseRival(player, kind.Power->GetLong(user), luck);
    DescribeRival(rival, kind, user, Shown(player).Opponent);

    Encounter& encounter = player.Record<Encounter>();
    encounter.PartnerId = encounter.LastRivalId = rival.PublicId;
    const bool attacks = static_cast<std::int64_t>(luck() % 100) < kind.AttackChance->GetLong(user);
    encounter.Played = attacks ? Choice::Attack : Choice::Greet;
    encounter.Emote = ChooseEmote(kind, attacks, luck);
    Enter(player, Stage::WaitForPlayerReady);
  }

  // Returns a rival of at most this power. If possible, it is not one of the player's friends, because the rival may
  // shoot.
  static const Rival& ChooseRival(Player& player, std::int64_t power, std::mt19937_64& luck) {
    const auto& friends = FriendsOf(player).Friends;
    const std::int64_t lastId = player.Peek<Encounter>().LastRivalId;
    const Rival* const stranger = FindRivalUpTo(power, luck, [&](const Rival& rival) {
      return rival.PublicId != lastId && !friends.ContainsKey(rival.PublicId);
    });
    return stranger ? *stranger : RivalNear(power, luck, lastId);
  }

  // Returns the emote that a rival shows, or 0 for none. An "honest" rival shows what they will do, and a "bluffing"
  // one the opposite.
  static int ChooseEmote(const PvpOpponentDescription& kind, bool attacks, std::mt19937_64& luck) {
    std::vector<std::string_view> behaviours;  // each as often as its weight says
    for (const auto& preset : kind.EmotionBehaviourPresets) {
      behaviours.insert(behaviours.end(), preset.Weight, preset.Value);
    }
    const std::string_view behaviour = behaviours.empty() ? "silent" : behaviours[luck() % behaviours.size()];
    const bool isHonest = behaviour == "honest";
    if (!isHonest && behaviour != "bluffing") return 0;

    const bool showsAttack = isHonest ? attacks : !attacks;
    if (!showsAttack) return GreetingsEmote;
    return luck() % 2 ? AngryEmote : ChickenEmote;
  }

  // Begins the time to decide when the player's client shows the arena. If the other is a player, waits for theirs,
  // too, but not for long: then the server decides for them.
  void BeginWhenReady(Player& player) {
    const std::int64_t readyAt = player.Peek<Encounter>().ReadyAt;
    if (readyAt == 0) return;

    Player* const partner = PartnerOf(player);
    const bool isPartnerMissing = partner && partner->Peek<Encounter>().ReadyAt == 0;
    if (isPartnerMissing) {
      if (Room.Now() < readyAt + ReadyMs) return;
      player.Record<Encounter>().Played = LuckOf(player, "pvp absent")() % 2 ? Choice::Attack : Choice::Greet;
    }
    BeginDecision(player);
    if (partner) BeginDecision(*partner);
  }

  // Begins the player's time to decide, and plans when the server acts for the other side.
  void BeginDecision(Player& player) {
    std::mt19937_64 luck = LuckOf(player, "pvp times");
    Encounter& encounter = player.Record<Encounter>();
    encounter.Deadline = Room.Now() + DecisionMs;

    // The arena takes about five seconds to appear, and nothing should happen before.
    if (encounter.Emote != 0) encounter.EmoteAt = Room.Now() + 5'500 + static_cast<std::int64_t>(luck() % 1'500);
    if (encounter.Played != Choice::Undecided) {
      encounter.PlayedAt = Room.Now() + 7'000 + static_cast<std::int64_t>(luck() % 3'000);
    }
    Enter(player, Stage::MakingDecision);
  }

  // Acts for the other side of the player's encounter if it is time.
  void Play(Player& player) {
    const Encounter& encounter = player.Peek<Encounter>();
    const bool isEmoteDue = encounter.EmoteAt != 0 && Room.Now() >= encounter.EmoteAt;
    if (isEmoteDue) {
      player.Record<Encounter>().EmoteAt = 0;
      player.Tell(Events().PvpEmote, encounter.Emote);
    }

    const std::int64_t decidedAt = encounter.PlayedAt;
    const bool isDecisionDue = decidedAt != 0 && Room.Now() >= decidedAt;
    if (!isDecisionDue) return;
    player.Record<Encounter>().PlayedAt = 0;
    if (Player* const partner = PartnerOf(player)) {
      const bool hasPartnerDecided = partner->Peek<Encounter>().Own != Choice::Undecided;
      if (!hasPartnerDecided) TakeDecision(*partner, encounter.Played, decidedAt);
    } else {
      player.Tell(Events().PvpOpponentDecided);
      const bool haveBothDecided = encounter.Own != Choice::Undecided;
      if (haveBothDecided) SpeedUp(player, decidedAt);
    }
  }

  // Notes what the player has decided at this time. When they decide for the first time, the other side is told, and if
  // both have decided now, the encounter ends soon. Until then, the player can still change their mind.
  void TakeDecision(Player& player, Choice choice, std::int64_t time) {
    Choice& own = player.Record<Encounter>().Own;
    const bool isFirst = own == Choice::Undecided;
    own = choice;
    if (!isFirst) return;

    if (Player* const partner = PartnerOf(player)) {
      partner->Tell(Events().PvpOpponentDecided);
      const bool haveBothDecided = partner->Peek<Encounter>().Own != Choice::Undecided;
      if (!haveBothDecided) return;
      SpeedUp(player, time);
      SpeedUp(*partner, time);
    } else {
      HurryRival(player.Record<Encounter>(), time);
      const bool hasRivalDecided = player.Peek<Encounter>().PlayedAt == 0;
      if (hasRivalDecided) SpeedUp(player, time);
    }
  }

  // Has a rival decide soon after the player, but not before showing their emote.
  static void HurryRival(Encounter& encounter, std::int64_t time) {
    if (encounter.EmoteAt != 0) encounter.EmoteAt = std::min(encounter.EmoteAt, time);
    if (encounter.PlayedAt != 0) encounter.PlayedAt = std::min(encounter.PlayedAt, time + RivalsAnswerMs);
  }

  static void SpeedUp(Player& player, std::int64_t time) {
    player.Record<Encounter>().Deadline = time + SpeedUpMs;
    Enter(player, Stage::MakingDecisionSpeedUp);
  }

  // Whoever hasn't decided greets.
  static void WriteDecision(Choice choice, UserPvpResultData& side) {
    const PvpDecisions& decisions = PvpDecisionDescription::Enum();
    side.Decision.SetValue(choice == Choice::Attack ? &decisions.Attack : &decisions.Greet);
  }

  static void WriteSide(Player& player, UserPvpResultData& side) {
    DescribePlayer(player.State(), side.UserInfo);
    side.CharacterData.SetPveData(player.State());
    WriteDecision(player.Peek<Encounter>().Own, side);
  }

  // Writes both sides of the encounter as they are now, from which the clients and the server work out who wins. The
  // partner is null if the player has met a rival.
  void WriteResult(Player& player, Player* partner, PvpCombatResultData& result) const {
    result.Seed.SetValue(static_cast<std::int64_t>(LuckOf(player, "pvp duel")()));
    WriteSide(player, result.FirstUserData);
    if (partner) return WriteSide(*partner, result.SecondUserData);

    const Encounter& encounter = player.Peek<Encounter>();
    result.SecondUserData.UserInfo.Set(Shown(player).Opponent);
    WriteDecision(encounter.Played, result.SecondUserData);
    if (const Rival* const rival = FindRival(encounter.PartnerId)) {
      ArmRival(*rival, player.State(), result.SecondUserData.CharacterData);
      return;
    }
    // The other is a player who no longer takes part. If their game is lost, they fight as the player's equal.
    Player* const formerPartner = Room.Find(encounter.PartnerId);
    result.SecondUserData.CharacterData.SetPveData((formerPartner ? *formerPartner : player).State());
  }

  // Ends the encounter for everybody who takes part.
  void Settle(Player& player) {
    Player* const partner = PartnerOf(player);
    PvpCombatResultData result;
    WriteResult(player, partner, result);
    End(player, result);
    if (partner) End(*partner, result);
  }

  // Ends the encounter for a player who has left it, by what both have decided so far. For the partner it goes on: they
  // keep their time and can still decide, while the server plays for the player who has left.
  void LeaveTo(Player& partner, Player& player) {
    PvpCombatResultData result;
    WriteResult(player, &partner, result);

    // If the player hasn't decided, the server greets for them at once, so that the partner needn't wait.
    Encounter& encounter = partner.Record<Encounter>();
    const Choice decided = player.Peek<Encounter>().Own;
    const bool hasDecided = decided != Choice::Undecided;
    encounter.Played = hasDecided ? decided : Choice::Greet;
    if (!hasDecided) encounter.PlayedAt = Room.Now();
    End(player, result);
  }

  // Ends the encounter for this player, and writes the result for their client.
  void End(Player& player, PvpCombatResultData& result) const {
    ReadOnlyData& state = player.State().ReadOnly();
    LongData& nextIndex = state.PvpCombatResults.ServerIndex;
    state.PvpCombatResults.Events.Add(nextIndex.Value()).Set(result);
    nextIndex.SetValue(nextIndex.Value() + 1);
    LongData& count = state.Statistics[UserStatisticDescription::Enum().CombatCount];
    count.SetValue(count.Value() + 1);
    Clear(player);
    SendNews(player, result);
  }

  // Sends the player a mail that tells how the encounter has ended. A player who is online sees that anyway, so for
  // them the mail counts as read.
  void SendNews(Player& player, PvpCombatResultData& result) const {
    RandomData random("duel");
    const std::optional<CombatResult> duel = PvpCombatProcessor::Fight(player.State(), result, random);
    const MailBuilders& kinds = MailBuilder::Enum();
    const MailBuilder* kind = &kinds.PvpDeal;                                  // nobody has attacked
    if (duel) kind = duel->AlliesSurvived() ? &kinds.PvpWin : &kinds.PvpLose;  // both can lose

    const UserInfoData& opponent = result.GetEnemyData(player.PublicId()).UserInfo.UserInfo;
    MailWithUserData& mail = AddMailAbout(player, *kind, Room.Now(), opponent);
    mail.IsRead.SetValue(player.IsOnline());
  }

  // Ends the player's encounter without a result. Only their last rival is remembered.
  static void Clear(Player& player) {
    PvpUserInfo& opponent = Shown(player).Opponent;
    opponent.UserInfo.Reset();
    opponent.CustomizeData.SetValue(std::nullopt);
    opponent.Counters.Clear();
    opponent.Stats.Clear();
    opponent.Equipments.Clear();
    player.Record<Encounter>() = {.LastRivalId = player.Peek<Encounter>().LastRivalId};
    Enter(player, Stage::None);
  }
};

const Joins<Encounters> services;

}  // namespace
}  // namespace LocalServer
