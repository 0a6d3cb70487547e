// Raids: a player opens a chest in somebody else's base, in which there may be a trap. The server chooses the base and
// decides whether there is a trap. The player is raided, too, by other players and by made-up players. The victim's
// client gets a report of the raid, and makes the action "raided", which damages the base or uses up a trap.

#include "LocalServer/Attacks/Attacks.h"
#include "LocalServer/MadeUpPlayers/MadeUpPlayers.h"
#include "LocalServer/Players/Mail.h"
#include "LocalServer/Players/Replies.h"
#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Base/BuildingDamageData.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Mailbox/MailboxSharedData.h"
#include "Orvane.Local.Shared/Messages/RaidMessages.h"
#include "Orvane.Local.Shared/Raids/RaidData.h"
#include "Orvane.Local.Shared/Raids/RaidDescription.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"

namespace LocalServer {
namespace {

using namespace Zendrik::Shared;

// Stored for each player.
struct RaidBook {
  static constexpr const char* RecordName = "raids";
  std::int64_t Targets = 0;      // how many targets the player has been given to raid
  std::int64_t NextByRival = 0;  // when a made-up player will raid the player next; 0 if not planned yet
  static constexpr Framework::Members<&RaidBook::Targets, &RaidBook::NextByRival> DeclareFields{};
};

class Raiding final : public Feature {
 public:
  explicit Raiding(UserRoom& room) : Feature(room) {
    OnMessage(&Raiding::PrepareTarget);
    OnMessage(&Raiding::BreakChest);
    AfterAction("raid", &Raiding::ClearRaid);
    AfterAction("call_off_raid", &Raiding::ClearRaid);
    AfterAction("raided", &Raiding::ReplaceReportByMail);
  }

 private:
  static constexpr int MadeUpTrapPercent = 25;  // how often a made-up player's chest has a trap

  // The raider's client only reads this part of the player's state, and the server writes it.
  static RaidData& RaidOf(const Player& raider) { return raider.State().ReadOnly().Raid; }

  // Chooses whom the raider raids: the target. The raider's client finds the target's base and chests in `raid`. After
  // an error, the server takes back all that was changed.
  Reply PrepareTarget(Player& raider, const RaidDataRequest& request) {
    RaidData& raid = RaidOf(raider);
    const RaidDescription* const rules = request.Raid.Value();
    const bool canRaid = rules && rules->AvailableRequirement->IsMet(raider.State());
    const bool hasPrizeLeft = raid.Result.Value().has_value();  // the raider first has to take the last raid's prize
    if (!canRaid || hasPrizeLeft) return Replies::Error();

    // Count the targets, so that the random numbers are different for each of them.
    std::int64_t& targets = raider.Record<RaidBook>().Targets;
    std::mt19937_64 luck = Room.Luck("raid", raider.PublicId(), targets);
    ++targets;

    // The id is 0 if the raider has picked nobody. The configuration may then have a target for this raid.
    const std::int64_t pickedId = request.PlayerId.Value();
    const RaidOpponentDescription* const fixed = pickedId == 0 ? FixedTarget(*rules, raider.State()) : nullptr;
    if (fixed) {
      PrepareFixedTarget(raider, *fixed, luck);
    } else {
      const bool isPrepared = TryPrepareTarget(raider, pickedId, *rules, luck);
      if (!isPrepared) return Replies::Error();
    }
    LeaveOneChestToBreak(raid);  // the raider has to open one, but all may be broken already
    raid.Description.SetValue(rules);
    return Replies::Ok();
  }

  // The configuration fixes the targets of some raids, such as an easy one for the first. Returns null if the server
  // can choose anybody.
  const RaidOpponentDescription* FixedTarget(const RaidDescription& rules, IUser& raider) const {
    const std::int64_t index = rules.OpponentSelector->GetLong(raider);  // 0 stands for none
    return index > 0 ? Room.Metadata().RaidOpponents.Enum().TryFromIndex(static_cast<int>(index)) : nullptr;
  }

  // The configuration says what the raider finds: which base (a group of buildings), and how many traps and broken
  // chests. The server only chooses to whom this belongs: a made-up player who has such a base.
  void PrepareFixedTarget(Player& raider, const RaidOpponentDescription& fixed, std::mt19937_64& luck) {
    RaidData& raid = RaidOf(raider);
    const std::int64_t lastTargetId = raid.UserInfo.PublicId.Value();  // this person isn't drawn again
    const std::int64_t baseNumber = fixed.BuilderIndex->GetLong(raider.State());
    const BuildingGroup base = FirstStageOf(Room.Metadata(), baseNumber);  // as if only its first buildings stood yet
    const std::int64_t targetId = DrawOwnerOf(Room, raider, base, lastTargetId, luck);
    Room.TryWriteUserInfo(targetId, raid.UserInfo);
    WriteBase(raid, base);

    // The counter "mine" says how many traps the target has. HasMadeUpPlayerSetTrap reads it when the raider picks a
    // chest.
    raid.Counters.Clear();
    for (const DescriptionCounterData& counter : fixed.Counters) {
      raid.Counters.Add(Room.Metadata().Counters.Get(counter.Id)).SetValue(counter.Amount->GetLong(raider.State()));
    }

    const std::int64_t brokenChests = fixed.DamagedChests->GetLong(raider.State());
    for (const RaidChestDescription& chest : RaidChestDescription::Enum()) {
      MakeUpChest(raid, chest, /*isBroken=*/chest.Index() < brokenChests, luck);
    }
  }

  // `pickedId` is a friend, or somebody on whom the raider takes revenge. If it is 0, the server draws a player or a
  // made-up player.
  bool TryPrepareTarget(Player& raider, std::int64_t pickedId, const RaidDescription& rules, std::mt19937_64& luck) {
    RaidData& raid = RaidOf(raider);
    const std::int64_t lastTargetId = raid.UserInfo.PublicId.Value();  // this person isn't drawn again
    const std::optional<std::int64_t> targetId =
        TryChooseTarget(Room, raider, pickedId, *rules.IncomingRaidRequirement, lastTargetId, luck);
    if (!targetId || !Room.TryWriteUserInfo(*targetId, raid.UserInfo)) return false;

    WriteBase(raid, BaseOf(Room, *targetId));
    raid.Counters.Clear();  // they may still hold the traps of the last target
    if (Player* const target = Room.Find(*targetId)) {
      CopyChests(target->State().RaidChestsDamage(), raid);
    } else {
      MakeUpChests(raid, luck);  // the target is a made-up player
    }
    return true;
  }

  // A base is built stage by stage. `base.Builder` says which base it is, and `base.Group` which stage was finished
  // last. Raiders see the buildings up to this stage, and all of them are fully upgraded.
  void WriteBase(RaidData& raid, const BuildingGroup& base) const {
    raid.Builder.SetValue(base.Builder);
    raid.BuildingGroup.SetValue(base.Group);
    raid.Buildings.Clear();
    for (const BuildingDescription* const building : BuildingsOf(Room.Metadata(), base)) {
      raid.Buildings.Add(*building).SetValue(building->MaxGradeIndex());
    }
  }

  // Earlier raiders may have damaged some of the target's chests, and the raider's client shows who it was.
  static void CopyChests(const BuildingDamageData& targetsChests, RaidData& raid) {
    for (const RaidChestDescription& chest : RaidChestDescription::Enum()) {
      const ChestDamageData& from = targetsChests.Chests[chest];
      ChestDamageData& to = raid.ChestsRaided.Chests[chest];
      to.DamageAmount.SetValue(from.DamageAmount.Value());
      to.Exploded.SetValue(from.Exploded.Value());  // whether a raid on this chest has failed, usually by a trap
      if (to.IsDamaged()) {
        to.Attacker.Set(from.Attacker);
      } else {
        to.Attacker.Reset();
      }
    }
  }

  // Made-up players have no real chests.
  static void MakeUpChests(RaidData& raid, std::mt19937_64& luck) {
    for (const RaidChestDescription& chest : RaidChestDescription::Enum()) {
      const bool isBroken = luck() % 6 == 0;
      MakeUpChest(raid, chest, isBroken, luck);
    }
  }

  // Invents the state of one chest, because only real players have chests of their own. If it is broken, the client
  // also shows who has broken it: some other made-up player.
  static void MakeUpChest(RaidData& raid, const RaidChestDescription& chest, bool isBroken, std::mt19937_64& luck) {
    ChestDamageData& damage = raid.ChestsRaided.Chests[chest];
    damage.DamageAmount.SetValue(isBroken ? RaidChestRules::MaxDamage : 0);
    damage.Exploded.SetValue(false);  // no raid on this chest has failed
    if (!isBroken) {
      damage.Attacker.Reset();
      return;
    }
    std::size_t attacker = luck() % MadeUpPlayers().size();
    const bool isOwner = MadeUpPlayers()[attacker].PublicId == raid.UserInfo.PublicId.Value();
    if (isOwner) attacker = (attacker + 1) % MadeUpPlayers().size();
    MadeUpPlayers()[attacker].WriteUserInfo(damage.Attacker);
  }

  // The raider can only return to the board by opening a chest.
  static void LeaveOneChestToBreak(RaidData& raid) {
    for (const RaidChestDescription& chest : RaidChestDescription::Enum()) {
      if (!raid.ChestsRaided.Chests[chest].IsCompletelyBroken()) return;
    }
    raid.ChestsRaided.Chests[RaidChestDescription::Enum().First].DamageAmount.SetValue(1);
  }

  Reply BreakChest(Player& raider, const OutgoingRaidRequest& request) {
    RaidData& raid = RaidOf(raider);
    const bool hasPickedBefore = raid.Result.Value().has_value();
    if (hasPickedBefore) return Replies::Ok();  // only the first pick counts

    const RaidDescription* const rules = raid.Description.Value();
    const RaidChestDescription* const chest = request.ChestNumber.Value();
    if (!rules || !chest || !rules->ExecuteRequirement->IsMet(raider.State())) return Replies::Error();
    if (raid.ChestsRaided.Chests[*chest].IsCompletelyBroken()) return Replies::Error();

    Player* const victim = Room.Find(raid.UserInfo.PublicId.Value());
    bool hasTrap = false;
    if (victim) {
      // The victim was chosen some time ago, and perhaps can't be raided any more.
      const bool canBeRaided = rules->IncomingRaidRequirement->IsMet(victim->State());
      hasTrap = canBeRaided && TrapsLeft(victim->State()) > 0;
      if (canBeRaided) ReportRaid(raider, *victim, *chest, hasTrap);
    } else {
      hasTrap = HasMadeUpPlayerSetTrap(raider);  // the victim is a made-up player, who needs no report
    }
    raid.Result.SetValue(/*hasSucceeded=*/!hasTrap);
    return Replies::Ok();
  }

  bool HasMadeUpPlayerSetTrap(const Player& raider) const {
    // For some raids, such as the first, the configuration says how many traps there are: the counter "mine".
    const RaidData& raid = RaidOf(raider);
    const LongData* const fixedTraps = raid.Counters.TryGetValue(Room.Metadata().Counters.Get("mine"));
    if (fixedTraps) return fixedTraps->Value() > 0;

    // `Targets` counts the raider's targets, so the trap is drawn anew for each of them.
    const auto drawn = Room.Luck("mine", raider.PublicId(), raider.Peek<RaidBook>().Targets)();
    return drawn % 100 < MadeUpTrapPercent;
  }

  // The report lets the victim's client use up a trap, or damage a building.
  void ReportRaid(const Player& raider, Player& victim, const RaidChestDescription& chest, bool hasTrap) {
    const bool losesSomething = hasTrap || TryGetBuildingDataForDamage(victim.State());
    if (!losesSomething) return;
    RaidedEventData& report = AddRaidReport(victim, chest);
    Room.TryWriteUserInfo(raider.PublicId(), report.Attacker);
  }

  // Each raid uses up a trap, but the counter "mine" only falls when the player's client has made the action "raided".
  // So the raids that the client hasn't handled yet are subtracted here.
  static std::int64_t TrapsLeft(IUser& owner) {
    const std::int64_t raids = owner.ReadOnly().RaidedEvents.ServerIndex.Value();
    const std::int64_t handledRaids = owner.GetCounter("raided_applied_count").Amount();
    return owner.GetCounter("mine").Amount() - (raids - handledRaids);
  }

  // The caller still has to write who the attacker was.
  RaidedEventData& AddRaidReport(Player& victim, const RaidChestDescription& chest) {
    RaidedEventData& report = AddReport(victim.State().ReadOnly().RaidedEvents);
    report.Time.SetValue(Room.Now());
    report.Chest.SetValue(RaidChestDescription::Enum().TryFromIndex(chest.Index() % CountChests(victim.State())));
    return report;
  }

  // Each building of a stage but the first has a chest. Raiders always see four, but a small stage has fewer, and the
  // victim couldn't repair the others.
  int CountChests(IUser& victim) const {
    const int most = RaidChestDescription::Enum().Count();
    const std::optional<BuildingGroup> stage = TryGetBuildingDataForDamage(victim);
    if (!stage || !stage->Builder) return most;  // nothing can be damaged
    const auto isInStage = [&](const std::string& id) {
      return Room.Metadata().Buildings.Get(id).Group == stage->Group;
    };
    const auto buildings = static_cast<int>(std::ranges::count_if(stage->Builder->Buildings, isInStage));
    return std::clamp(buildings - 1, 1, most);
  }

  // The raider has got the prize, or has called the raid off. A raid uses up the raider's revenge on this person.
  void ClearRaid(Player& raider) {
    RaidData& raid = RaidOf(raider);
    const bool hasRaided = raid.Result.Value().has_value();
    if (hasRaided) RemoveRevenge(raider, raid.UserInfo.PublicId.Value(), Room.Now());
    raid.Result.SetValue(std::nullopt);
    raid.Description.SetValue(nullptr);
  }

  // The victim's client has made the action "raided", which damages the base or uses up a trap. So the report of the
  // raid isn't needed any more.
  void ReplaceReportByMail(Player& victim) {
    // Reports are numbered from 0. The action "raided" has just raised the counter below, for example from 2 to 3. So
    // the action was about the report with the number 2.
    auto& reports = victim.State().ReadOnly().RaidedEvents;
    const std::int64_t number = victim.State().GetCounter("raided_applied_count").Amount() - 1;
    const RaidedEventData* const report = reports.TryGetEvent(number);
    if (!report) return;  // without a report, the action has done nothing

    const MailBuilders& kinds = MailBuilder::Enum();
    const MailBuilder& kind = report->HasBuilderDamage.Value() ? kinds.SuccessRaid : kinds.FailedRaid;
    AddMailAbout(victim, kind, report->Time.Value(), report->Attacker);
    AddRevenge(victim, report->Attacker, report->Time.Value(), Room.Now());
    reports.Events.Remove(number);
  }

  // Reports the raids that made-up players have made while the player was away.
  void OnSignIn(Player& player) override {
    constexpr std::int64_t nobody = 0;
    RemoveRevenge(player, nobody, Room.Now());  // removes only those on whom it is too late to take revenge
    OnPlayerTick(player);
  }

  // Returns when the server has to call this again. It does so, too, when something about the player changes.
  std::int64_t OnPlayerTick(Player& player) override {
    if (Room.Now() >= player.Peek<RaidBook>().NextByRival) LetMadeUpPlayersRaid(player);
    const std::int64_t next = player.Peek<RaidBook>().NextByRival;
    const bool isNextPlanned = next > Room.Now();  // LetMadeUpPlayersRaid only plans a raid if the player can be raided
    return isNextPlanned ? next : NeverTs;
  }

  // Called when a raid is due, or none is planned yet. If the player was away, several may be due, and the last two are
  // reported.
  void LetMadeUpPlayersRaid(Player& player) {
    const FakeAttackRules* const rules = RulesForMadeUpPlayers(player.State());
    if (!rules) return;  // the player can't be raided yet

    const std::int64_t firstDue = player.Peek<RaidBook>().NextByRival;  // 0 if no raid was planned; then none is due
    const std::int64_t delay = rules->Delay->GetLong(player.State());
    std::mt19937_64 luck = Room.Luck("raided", player.PublicId(), Room.Now());
    for (const std::int64_t time : DueAttacks(firstDue, Room.Now(), delay)) {
      RaidedEventData& report = AddRaidReport(player, DrawChest(luck));
      MadeUpPlayerNear(PowerOf(player.State()), luck).WriteUserInfo(report.Attacker);
      report.Time.SetValue(time);
    }

    // The configuration can make the delay depend on how often the player was raided. So read it again after the raids.
    const std::int64_t nextDelay = rules->Delay->GetLong(player.State());
    player.Record<RaidBook>().NextByRival = Room.Now() + nextDelay;
  }

  static const RaidChestDescription& DrawChest(std::mt19937_64& luck) {
    const auto& chests = RaidChestDescription::Enum();
    return *chests.TryFromIndex(static_cast<int>(luck() % chests.Count()));
  }

  // Returns the rules by which made-up players raid this player, or null if the player can't be raided yet.
  const FakeAttackRules* RulesForMadeUpPlayers(IUser& victim) const {
    for (const RaidDescription& kind : Room.Metadata().Raids) {
      const FakeAttackRules& rules = kind.FakeRaidDelayMessage;
      // Without a finished stage of a base, there is nothing to damage.
      if (rules.Requirement->IsMet(victim) && TryGetBuildingDataForDamage(victim)) return &rules;
    }
    return nullptr;
  }
};

const Joins<Raiding> services;

}  // namespace
}  // namespace LocalServer
