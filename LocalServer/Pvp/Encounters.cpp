// Encounters on the road. A player's own roll begins one; it goes through the states that their client follows:
//
//   SearchOpponent         until another searcher is there, or a rival steps in
//   WaitForPlayerReady     until the client has its arena, and both clients where two players meet
//   MakingDecision         each may change their mind
//   MakingDecisionSpeedUp  both have decided
//   None                   settled: the result is written, and the action "pvp" pays it
//
// Two players who meet go through these together. Each change has its time by the server's clock, whenever it is
// noticed.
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

// The search goes on for a player who may have an encounter of their own with the next rolls, but not for long: whoever
// searches is in the dark some four seconds after their roll.
constexpr std::int64_t SearchMs = 5'000, SearchOnMs = 3'000, TilesAhead = 12, RestMs = 30'000;
constexpr std::int64_t ReadyMs = 10'000, DecisionMs = 30'000, SpeedUpMs = 3'000;
constexpr std::int64_t GraceMs = 2'000;   // for a decision that is on its way
constexpr std::int64_t AnswerMs = 1'000;  // of a rival whom the player is waiting for
constexpr std::int64_t BetweenEmotesMs = 500;
constexpr int GreetingsEmote = 4, AngryEmote = 5, ChickenEmote = 6;

enum class Choice { Undecided, Attack, Greet };

// One player's side of it. A time of 0 is none.
struct Encounter {
  static constexpr const char* RecordName = "pvp";

  std::int64_t SearchEnd = 0, ReadyAt = 0;
  std::int64_t Deadline = 0;
  std::int64_t PartnerId = 0;  // a player's or a rival's
  Choice Own = Choice::Undecided;
  // What the server plays in the other's place: a rival, or a partner who has not come.
  Choice Played = Choice::Undecided;
  std::int64_t PlayedAt = 0, EmoteAt = 0;
  int Emote = 0;
  std::int64_t LastEmote = 0;
  std::int64_t LastRivalId = 0;  // outlasts the encounter

  using Self = Encounter;
  static constexpr Framework::Members<&Self::SearchEnd, &Self::ReadyAt, &Self::Deadline, &Self::PartnerId, &Self::Own,
                                      &Self::Played, &Self::PlayedAt, &Self::EmoteAt, &Self::Emote, &Self::LastEmote,
                                      &Self::LastRivalId>
      DeclareFields;
};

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

bool MeetsPlayers(const Player& player) {
  return !player.State().PvpData().BotCombatId.Value();
}

bool NearsEncounter(const Player& player, std::int64_t now) {
  IUser& user = player.State();
  const PvpData& pvp = user.PvpData();
  if (!MeetsPlayers(player) || user.Time().Now() < now - RestMs) return false;
  if (pvp.IsPvpScheduled.Value()) return true;
  const std::int64_t tiles =
      user.GetCounter("pvp_at_tile").Amount() - user.GetCounter("pvp_cycle_current_tile").Amount();
  return !pvp.IsPvpCycleClosed.Value() && tiles <= TilesAhead;
}

class Encounters final : public Feature {
 public:
  explicit Encounters(UserRoom& room) : Feature(room) {
    Answer(&Encounters::Ready);
    Answer(&Encounters::Decide);
    Answer(&Encounters::RelayEmote);
    Answer(&Encounters::RelayLine);
    AfterAction("pvp", &Encounters::OnPaid);
  }

  void AfterMessage(Player& player, const UserMessage&) override {
    BeginAwaited(player);
    Advance(player);
  }
  std::int64_t OnPlayerTick(Player& player) override {
    Advance(player);
    return StageOf(player) == Stage::None ? NeverTs : 0;
  }
  void OnReconnect(Player& player) override { Advance(player); }

  // A client that has just started is in no arena, and goes back there only where its rival begins anew.
  void OnSignIn(Player& player) override {
    BeginAwaited(player);
    if (StageOf(player) == Stage::None) return;
    if (Player* const partner = PartnerOf(player); partner && partner->IsOnline()) return LeaveTo(*partner, player);
    if (!MeetsPlayers(player) && CombatOf(player.State()).CanCancelBotCombat) {
      Clear(player);
      return BeginAwaited(player);
    }
    if (StageOf(player) == Stage::SearchOpponent) MeetRival(player);
    Settle(player);
  }

  // The timer is a duration.
  void BeforePush(Player& player) override {
    const std::int64_t left = IsDeciding(player) ? player.Peek<Encounter>().Deadline - Room.Now() : 0;
    Shown(player).State.Timer.SetValue(std::max<std::int64_t>(left, 0));
  }

 private:
  Reply Ready(Player& player, const ReadyForPvpRequest&) {
    if (player.State().PvpData().PvpAwaiting.Value() < 0) return Replies::Error();
    if (StageOf(player) != Stage::None && player.Peek<Encounter>().ReadyAt == 0) {
      player.Record<Encounter>().ReadyAt = Room.Now();
      Advance(player);
    }
    return Replies::Ok();
  }

  // It counts until the encounter is settled, and that waits for a player who is away, unless their partner is there.
  Reply Decide(Player& player, const PvpDecisionRequest& message) {
    if (!IsDeciding(player) || !message.Decision.Value()) return Replies::Error();
    const bool attacks = message.Decision.Value() == &PvpDecisionDescription::Enum().Attack;
    TakeDecision(player, attacks ? Choice::Attack : Choice::Greet, Room.Now());
    return Replies::Ok();
  }

  Reply RelayEmote(Player& player, const PvpEmoteRequest& message) {
    const int emote = message.EmoteIndex.Value();
    if (!IsDeciding(player) || emote < GreetingsEmote || emote > ChickenEmote) return Replies::Error();
    const std::int64_t last = std::exchange(player.Record<Encounter>().LastEmote, Room.Now());
    if (Room.Now() - last < BetweenEmotesMs) return Replies::Error();
    if (Player* const partner = PartnerOf(player)) partner->Tell(Events().PvpEmote, emote);
    return Replies::Ok();
  }

  Reply RelayLine(Player& player, const SendPvpChatMessageRequest& message) {
    const std::string line = LineForOthers(message.Body.Value().value_or(""));
    if (!IsDeciding(player) || line.empty()) return Replies::Error();
    if (!player.Record<ChatPace>().TryAdd(Room.Now())) return Replies::Error();
    player.Tell(Events().ReceiveMyPvpChatMessage, line);
    if (Player* const partner = PartnerOf(player)) partner->Tell(Events().ReceiveEnemyPvpChatMessage, line);
    return Replies::Ok();
  }

  void OnPaid(Player& player) {
    const IUser& user = player.State();
    user.ReadOnly().PvpCombatResults.Events.Remove(user.GetCounter("pvp_applied_count").Amount() - 1);
  }

  // Null against a rival, and where the other has begun their game anew.
  Player* PartnerOf(const Player& player) const {
    Player* const partner = Room.Find(player.Peek<Encounter>().PartnerId);
    return partner && partner->Peek<Encounter>().PartnerId == player.PublicId() ? partner : nullptr;
  }

  std::mt19937_64 LuckOf(const Player& player, std::string_view purpose) const {
    return Room.Luck(purpose, player.PublicId(), player.State().ReadOnly().PvpCombatResults.ServerIndex.Value());
  }

  void BeginAwaited(Player& player) {
    const IUser& user = player.State();
    if (StageOf(player) != Stage::None ||
        user.PvpData().PvpAwaiting.Value() < user.ReadOnly().PvpCombatResults.ServerIndex.Value()) {
      return;
    }
    player.Record<Encounter>() = {.SearchEnd = Room.Now() + SearchMs,
                                  .LastRivalId = player.Peek<Encounter>().LastRivalId};
    Enter(player, Stage::SearchOpponent);
  }

  void Advance(Player& player) {
    if (StageOf(player) == Stage::SearchOpponent) Search(player);
    if (StageOf(player) == Stage::WaitForPlayerReady) BeginWhenReady(player);
    if (!IsDeciding(player)) return;
    Play(player);
    if (Player* const partner = PartnerOf(player)) Play(*partner);
    const std::int64_t grace = StageOf(player) == Stage::MakingDecision ? GraceMs : 0;
    if (Room.Now() >= player.Peek<Encounter>().Deadline + grace) Settle(player);
  }

  void Search(Player& player) {
    const Encounter& encounter = player.Peek<Encounter>();
    std::int64_t end = 0;
    for (Player* const other : Room.Online()) {
      if (other == &player || !MeetsPlayers(player)) continue;
      if (StageOf(*other) == Stage::SearchOpponent && MeetsPlayers(*other)) {
        MeetPlayer(player, *other);
        return MeetPlayer(*other, player);
      }
      end = std::max(end, encounter.SearchEnd + (NearsEncounter(*other, Room.Now()) ? SearchOnMs : 0));
    }
    if (Room.Now() >= end) MeetRival(player);
  }

  void MeetPlayer(Player& player, Player& other) {
    player.Record<Encounter>().PartnerId = other.PublicId();
    DescribePlayer(other.State(), Shown(player).Opponent);
    Enter(player, Stage::WaitForPlayerReady);
  }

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

  // Who isn't a friend, if there is such a one: they may shoot.
  static const Rival& ChooseRival(Player& player, std::int64_t power, std::mt19937_64& luck) {
    const auto& friends = FriendsOf(player).Friends;
    const std::int64_t lastId = player.Peek<Encounter>().LastRivalId;
    const Rival* const stranger = FindRivalUpTo(power, luck, [&](const Rival& rival) {
      return rival.PublicId != lastId && !friends.ContainsKey(rival.PublicId);
    });
    return stranger ? *stranger : RivalNear(power, luck, lastId);
  }

  // An "honest" rival shows what they mean to do, a "bluffing" one the opposite. 0 for none.
  static int ChooseEmote(const PvpOpponentDescription& kind, bool attacks, std::mt19937_64& luck) {
    std::vector<std::string_view> manners;
    for (const auto& preset : kind.EmotionBehaviourPresets) manners.insert(manners.end(), preset.Weight, preset.Value);
    const std::string_view manner = manners.empty() ? "silent" : manners[luck() % manners.size()];
    if (manner != "honest" && manner != "bluffing") return 0;
    if (attacks != (manner == "honest")) return GreetingsEmote;
    return luck() % 2 ? AngryEmote : ChickenEmote;
  }

  void BeginWhenReady(Player& player) {
    const std::int64_t readyAt = player.Peek<Encounter>().ReadyAt;
    if (readyAt == 0) return;
    Player* const partner = PartnerOf(player);
    if (partner && partner->Peek<Encounter>().ReadyAt == 0) {
      if (Room.Now() < readyAt + ReadyMs) return;
      player.Record<Encounter>().Played = LuckOf(player, "pvp absent")() % 2 ? Choice::Attack : Choice::Greet;
    }
    for (Player* const side : {&player, partner}) {
      if (!side) continue;
      // The arena takes some five seconds to show itself.
      std::mt19937_64 luck = LuckOf(*side, "pvp times");
      Encounter& encounter = side->Record<Encounter>();
      encounter.Deadline = Room.Now() + DecisionMs;
      if (encounter.Emote != 0) encounter.EmoteAt = Room.Now() + 5'500 + static_cast<std::int64_t>(luck() % 1'500);
      if (encounter.Played != Choice::Undecided)
        encounter.PlayedAt = Room.Now() + 7'000 + static_cast<std::int64_t>(luck() % 3'000);
      Enter(*side, Stage::MakingDecision);
    }
  }

  // The other side's part, where that is the server's.
  void Play(Player& player) {
    const Encounter& seen = player.Peek<Encounter>();
    if (seen.EmoteAt != 0 && Room.Now() >= seen.EmoteAt) {
      player.Record<Encounter>().EmoteAt = 0;
      player.Tell(Events().PvpEmote, seen.Emote);
    }
    if (seen.PlayedAt == 0 || Room.Now() < seen.PlayedAt) return;
    const std::int64_t time = std::exchange(player.Record<Encounter>().PlayedAt, 0);
    if (Player* const partner = PartnerOf(player)) {
      if (partner->Peek<Encounter>().Own == Choice::Undecided) TakeDecision(*partner, seen.Played, time);
    } else {
      player.Tell(Events().PvpOpponentDecided);
      if (seen.Own != Choice::Undecided) SpeedUp(player, time);
    }
  }

  void TakeDecision(Player& player, Choice choice, std::int64_t time) {
    if (std::exchange(player.Record<Encounter>().Own, choice) != Choice::Undecided) return;
    Player* const partner = PartnerOf(player);
    if (partner) partner->Tell(Events().PvpOpponentDecided);
    if (!partner) HurryRival(player.Record<Encounter>(), time);
    if (partner ? partner->Peek<Encounter>().Own == Choice::Undecided : player.Peek<Encounter>().PlayedAt != 0) return;
    SpeedUp(player, time);
    if (partner) SpeedUp(*partner, time);
  }

  // They still make a face before they decide.
  static void HurryRival(Encounter& encounter, std::int64_t time) {
    if (encounter.EmoteAt != 0) encounter.EmoteAt = std::min(encounter.EmoteAt, time);
    if (encounter.PlayedAt != 0) encounter.PlayedAt = std::min(encounter.PlayedAt, time + AnswerMs);
  }

  static void SpeedUp(Player& player, std::int64_t time) {
    player.Record<Encounter>().Deadline = time + SpeedUpMs;
    Enter(player, Stage::MakingDecisionSpeedUp);
  }

  // Silence greets.
  static void WriteDecision(Choice choice, UserPvpResultData& side) {
    const PvpDecisions& decisions = PvpDecisionDescription::Enum();
    side.Decision.SetValue(choice == Choice::Attack ? &decisions.Attack : &decisions.Greet);
  }

  static void WriteSide(Player& player, UserPvpResultData& side) {
    DescribePlayer(player.State(), side.UserInfo);
    side.CharacterData.SetPveData(player.State());
    WriteDecision(player.Peek<Encounter>().Own, side);
  }

  void WriteResult(Player& player, Player* partner, PvpCombatResultData& result) const {
    result.Seed.SetValue(static_cast<std::int64_t>(LuckOf(player, "pvp duel")()));
    WriteSide(player, result.FirstUserData);
    if (partner) return WriteSide(*partner, result.SecondUserData);
    const Encounter& encounter = player.Peek<Encounter>();
    result.SecondUserData.UserInfo.Set(Shown(player).Opponent);
    // A partner whose game is lost fights as the player's equal.
    Player* const left = Room.Find(encounter.PartnerId);
    result.SecondUserData.CharacterData.SetPveData((left ? left : &player)->State());
    if (const Rival* rival = FindRival(encounter.PartnerId))
      ArmRival(*rival, player.State(), result.SecondUserData.CharacterData);
    WriteDecision(encounter.Played, result.SecondUserData);
  }

  void Settle(Player& player) {
    Player* const partner = PartnerOf(player);
    PvpCombatResultData result;
    WriteResult(player, partner, result);
    End(player, result);
    if (partner) End(*partner, result);
  }

  // What the player has decided so far counts for both. The other keeps their time and their choice.
  void LeaveTo(Player& partner, Player& player) {
    PvpCombatResultData result;
    WriteResult(player, &partner, result);
    Encounter& goesOn = partner.Record<Encounter>();
    const Choice decided = player.Peek<Encounter>().Own;
    goesOn.Played = decided == Choice::Undecided ? Choice::Greet : decided;
    if (decided == Choice::Undecided) goesOn.PlayedAt = Room.Now();
    End(player, result);
  }

  void End(Player& player, PvpCombatResultData& result) const {
    ReadOnlyData& owned = player.State().ReadOnly();
    LongData& next = owned.PvpCombatResults.ServerIndex;
    owned.PvpCombatResults.Events.Add(next.Value()).Set(result);
    next.SetValue(next.Value() + 1);
    LongData& count = owned.Statistics[UserStatisticDescription::Enum().CombatCount];
    count.SetValue(count.Value() + 1);
    Clear(player);
    SendNews(player, result);
  }

  // At once, so that it tells whoever is away: their prize is paid in silence when they are back. Who is there sees the
  // duel itself. Of two who have both fallen, each has been knocked out by the other.
  void SendNews(Player& player, PvpCombatResultData& result) const {
    RandomData random("duel");
    const std::optional<CombatResult> duel = PvpCombatProcessor::Fight(player.State(), result, random);
    const MailBuilders& kinds = MailBuilder::Enum();
    AddMailAbout(player,
                 !duel                    ? kinds.PvpDeal
                 : duel->AlliesSurvived() ? kinds.PvpWin
                                          : kinds.PvpLose,
                 Room.Now(), result.GetEnemyData(player.PublicId()).UserInfo.UserInfo)
        .IsRead.SetValue(player.IsOnline());
  }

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
