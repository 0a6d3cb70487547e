// Raids: a player breaks a chest in somebody else's base, in which there may be a trap. The server chooses the base and
// decides whether there is a trap. The player is raided, too, by other players and by rivals, whom the server plays.
// The victim's client gets a report of the raid, and makes the action "raided", which damages the base.

#include "LocalServer/Attacks/Attacks.h"
#include "LocalServer/Players/Mail.h"
#include "LocalServer/Players/Replies.h"
#include "LocalServer/Rivals/Rivals.h"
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

// What the server stores about a player's raids.
struct RaidBook {
  static constexpr const char* RecordName = "raids";
  std::int64_t Targets = 0;      // how many targets the player has been given to raid
  std::int64_t NextByRival = 0;  // when a rival (a made-up player) will raid the player next; 0 if not planned yet
  static constexpr Framework::Members<&RaidBook::Targets, &RaidBook::NextByRival> DeclareFields{};
};

class Raiding final : public Feature {
 public:
  // Tells the server which functions to call for which messages and actions.
  explicit Raiding(UserRoom& room) : Feature(room) {
    Answer(&Raiding::PrepareTarget);
    Answer(&Raiding::BreakChest);
    AfterAction("raid", &Raiding::ClearRaid);
    AfterAction("call_off_raid", &Raiding::ClearRaid);
    AfterAction("raided", &Raiding::ReplaceReportByMail);
  }

 private:
  static constexpr int RivalTrapPercent = 25;  // how often a rival's chest has a trap

  // Answers a player, the raider, who is about to raid somebody. Chooses whom they raid: the target. Writes into the
  // raider's state how the target's base and chests look, so that the raider's client can show them. If this function
  // returns an error, the server takes back all that was changed.
  Reply PrepareTarget(Player& raider, const RaidDataRequest& request) {
    RaidData& raid = raider.State().ReadOnly().Raid;
    const RaidDescription* const rules = request.Raid.Value();
    const bool canRaid = rules && rules->AvailableRequirement->IsMet(raider.State());
    const bool hasPrizeLeft = raid.Result.Value().has_value();  // the raider first has to take the last raid's prize
    if (!canRaid || hasPrizeLeft) return Replies::Error();

    // The random numbers depend on how many targets the raider has had, so they are different for each target.
    std::int64_t& targets = raider.Record<RaidBook>().Targets;
    std::mt19937_64 luck = Room.Luck("raid", raider.PublicId(), targets);
    ++targets;

    // The raider may have picked somebody. If not, the id is 0, and the configuration may have a target for this raid.
    const std::int64_t pickedId = request.PlayerId.Value();
    const RaidOpponentDescription* const fixed = pickedId == 0 ? FixedTarget(*rules, raider.State()) : nullptr;
    if (fixed) {
      PrepareFixedTarget(raider, *fixed, luck);
    } else {
      const bool isPrepared = TryPrepareTarget(raider, pickedId, *rules, luck);
      if (!isPrepared) return Replies::Error();
    }
    LeaveOneChestToBreak(raid);  // the raider has to break one, but all may be broken already
    raid.Description.SetValue(rules);
    return Replies::Ok();
  }

  // The configuration fixes the targets of some raids, such as an easy one for the first. Returns the target for the
  // raider's next raid, or null if the server can choose anybody.
  const RaidOpponentDescription* FixedTarget(const RaidDescription& rules, IUser& raider) const {
    const std::int64_t index = rules.OpponentSelector->GetLong(raider);  // 0 stands for none
    return index > 0 ? Room.Metadata().RaidOpponents.Enum().TryFromIndex(static_cast<int>(index)) : nullptr;
  }

  // Prepares a target that the configuration has fixed: a rival (a made-up player) with a certain base, a certain
  // number of broken chests, and a certain number of traps.
  void PrepareFixedTarget(Player& raider, const RaidOpponentDescription& fixed, std::mt19937_64& luck) {
    RaidData& raid = raider.State().ReadOnly().Raid;
    const std::int64_t lastTargetId = raid.UserInfo.PublicId.Value();  // this person isn't drawn again
    const BuildingGroup base = FirstStageOf(Room.Metadata(), fixed.BuilderIndex->GetLong(raider.State()));
    Room.TryWriteCard(DrawOwner(Room, raider, base, lastTargetId, luck), raid.UserInfo);
    WriteBase(raid, base);

    // The counter "mine" says how many traps the rival has. HasRivalSetTrap reads it when the raider picks a chest.
    raid.Counters.Clear();
    for (const DescriptionCounterData& counter : fixed.Counters) {
      raid.Counters.Add(Room.Metadata().Counters.Get(counter.Id)).SetValue(counter.Amount->GetLong(raider.State()));
    }

    // The first chests look as if others had already broken them. The configuration says how many.
    const std::int64_t brokenChests = fixed.DamagedChests->GetLong(raider.State());
    for (const RaidChestDescription& chest : RaidChestDescription::Enum()) {
      MakeUpChest(raid, chest, /*isBroken=*/chest.Index() < brokenChests, luck);
    }
  }

  // Prepares the target whom the raider has picked: a friend, or somebody on whom they take revenge. If `pickedId` is
  // 0, draws a player or a rival (a made-up player). Returns false if the raider can't pick this person.
  bool TryPrepareTarget(Player& raider, std::int64_t pickedId, const RaidDescription& rules, std::mt19937_64& luck) {
    RaidData& raid = raider.State().ReadOnly().Raid;
    const std::int64_t lastTargetId = raid.UserInfo.PublicId.Value();  // this person isn't drawn again
    const std::optional<std::int64_t> targetId =
        TryChooseTarget(Room, raider, pickedId, *rules.IncomingRaidRequirement, lastTargetId, luck);
    if (!targetId || !Room.TryWriteCard(*targetId, raid.UserInfo)) return false;

    WriteBase(raid, BaseOf(Room, *targetId));
    raid.Counters.Clear();  // they may still hold the traps of a fixed target
    if (Player* const target = Room.Find(*targetId)) {
      CopyChests(target->State().RaidChestsDamage(), raid);
    } else {
      MakeUpChests(raid, luck);  // the target is a rival
    }
    return true;
  }

  // Writes into the raid which base the raider's client shows. Raiders see all buildings fully upgraded, because only
  // finished stages of a base are shown.
  void WriteBase(RaidData& raid, const BuildingGroup& base) const {
    raid.Builder.SetValue(base.Builder);
    raid.BuildingGroup.SetValue(base.Group);
    raid.Buildings.Clear();
    for (const BuildingDescription* const building : BuildingsOf(Room.Metadata(), base)) {
      raid.Buildings.Add(*building).SetValue(building->MaxGradeIndex());
    }
  }

  // Copies the chests of a player who is going to be raided into the raid, where the raider's client finds them.
  // Earlier raiders may have damaged some chests, and the client shows who it was.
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

  // Makes up the chests of a rival. Rivals are made-up players, so they have no real chests. About one chest in six was
  // broken by somebody else before.
  static void MakeUpChests(RaidData& raid, std::mt19937_64& luck) {
    for (const RaidChestDescription& chest : RaidChestDescription::Enum()) {
      const bool isBroken = luck() % 6 == 0;
      MakeUpChest(raid, chest, isBroken, luck);
    }
  }

  // Makes up how one chest of a rival (a made-up player) looks. If the chest is broken, the client also shows who has
  // broken it: some other rival.
  static void MakeUpChest(RaidData& raid, const RaidChestDescription& chest, bool isBroken, std::mt19937_64& luck) {
    ChestDamageData& damage = raid.ChestsRaided.Chests[chest];
    damage.DamageAmount.SetValue(isBroken ? RaidChestRules::MaxDamage : 0);
    damage.Exploded.SetValue(false);  // no raid on this chest has failed
    if (!isBroken) {
      damage.Attacker.Reset();
      return;
    }
    std::size_t attacker = luck() % Rivals().size();
    const bool isOwner = Rivals()[attacker].PublicId == raid.UserInfo.PublicId.Value();
    if (isOwner) attacker = (attacker + 1) % Rivals().size();
    Rivals()[attacker].WriteCard(damage.Attacker);
  }

  // The raider can only leave the base by breaking a chest. So if all chests are broken already, this function shows
  // the first one with only one point of damage, so that it can be broken.
  static void LeaveOneChestToBreak(RaidData& raid) {
    for (const RaidChestDescription& chest : RaidChestDescription::Enum()) {
      if (!raid.ChestsRaided.Chests[chest].IsCompletelyBroken()) return;
    }
    raid.ChestsRaided.Chests[RaidChestDescription::Enum().First].DamageAmount.SetValue(1);
  }

  // Answers a player, the raider, who breaks one of the victim's chests. If there is a trap in the chest, the raid has
  // failed. Otherwise it has succeeded. Writes this result into the raider's state.
  Reply BreakChest(Player& raider, const OutgoingRaidRequest& request) {
    RaidData& raid = raider.State().ReadOnly().Raid;
    const bool hasPickedBefore = raid.Result.Value().has_value();
    if (hasPickedBefore) return Replies::Ok();  // only the first pick counts

    const RaidDescription* const rules = raid.Description.Value();
    const RaidChestDescription* const chest = request.ChestNumber.Value();
    if (!rules || !chest || !rules->ExecuteRequirement->IsMet(raider.State())) return Replies::Error();
    if (raid.ChestsRaided.Chests[*chest].IsCompletelyBroken()) return Replies::Error();

    Player* const victim = Room.Find(raid.UserInfo.PublicId.Value());
    bool hasTrap = false;
    if (victim) {
      // The victim was chosen some time ago, and perhaps can't be raided any more. Then the raider finds no trap, and
      // the victim loses nothing and isn't told of the raid.
      const bool canBeRaided = rules->IncomingRaidRequirement->IsMet(victim->State());
      hasTrap = canBeRaided && TrapsLeft(victim->State()) > 0;
      if (canBeRaided) ReportRaid(raider, *victim, *chest, hasTrap);
    } else {
      hasTrap = HasRivalSetTrap(raider);  // the victim is a rival (a made-up player), who needs no report
    }
    raid.Result.SetValue(/*hasSucceeded=*/!hasTrap);
    return Replies::Ok();
  }

  // Returns whether a rival (a made-up player) has set a trap in the chest that the raider has picked.
  bool HasRivalSetTrap(const Player& raider) const {
    // If the configuration has fixed the target, the raid has a counter "mine" with the number of the rival's traps.
    const RaidData& raid = raider.State().ReadOnly().Raid;
    const LongData* const fixedTraps = raid.Counters.TryGetValue(Room.Metadata().Counters.Get("mine"));
    if (fixedTraps) return fixedTraps->Value() > 0;

    // For all other rivals, draw at random whether there is a trap. `Targets` counts the raider's targets, so each
    // target gets another random number.
    const auto drawn = Room.Luck("mine", raider.PublicId(), raider.Peek<RaidBook>().Targets)();
    return drawn % 100 < RivalTrapPercent;
  }

  // Reports the raid to the victim. The victim's client then uses up a trap, or damages a building of the victim. If
  // the victim has neither, they lose nothing, and the raid isn't reported.
  void ReportRaid(const Player& raider, Player& victim, const RaidChestDescription& chest, bool hasTrap) {
    const bool losesSomething = hasTrap || TryGetBuildingDataForDamage(victim.State());
    if (!losesSomething) return;
    RaidedEventData& report = AddRaidReport(victim, chest);
    Room.TryWriteCard(raider.PublicId(), report.Attacker);
  }

  // Returns how many traps a player has left for the next raider. Each raid uses up a trap, but the counter "mine" only
  // falls when the player's client has made the action "raided". So the raids that the client hasn't handled yet are
  // subtracted here.
  static std::int64_t TrapsLeft(IUser& owner) {
    const std::int64_t raids = owner.ReadOnly().RaidedEvents.ServerIndex.Value();
    const std::int64_t handledRaids = owner.GetCounter("raided_applied_count").Amount();
    return owner.GetCounter("mine").Amount() - (raids - handledRaids);
  }

  // Adds a report of a raid on this chest to the victim's state. The caller still has to write who the attacker was.
  RaidedEventData& AddRaidReport(Player& victim, const RaidChestDescription& chest) {
    RaidedEventData& report = AddReport(victim.State().ReadOnly().RaidedEvents);
    report.Time.SetValue(Room.Now());
    report.Chest.SetValue(&chest);
    return report;
  }

  // Called when the raider has got the prize of their raid, or has called the raid off. Clears the raid, so that the
  // raider can begin another one. The raid also counts as the raider's revenge if they could take one on this person.
  // So they can't take it a second time.
  void ClearRaid(Player& raider) {
    RaidData& raid = raider.State().ReadOnly().Raid;
    const bool hasRaided = raid.Result.Value().has_value();
    if (hasRaided) RemoveRevenge(raider, raid.UserInfo.PublicId.Value(), Room.Now());
    raid.Result.SetValue(std::nullopt);
    raid.Description.SetValue(nullptr);
  }

  // Called when the victim's client has made the action "raided", which damages the base or uses up a trap. The report
  // of the raid isn't needed any more. So this function replaces the report by a mail, and lets the victim take
  // revenge.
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

  // Called when the player has started the game. Reports the raids that rivals (made-up players) have made while the
  // player was away.
  void OnSignIn(Player& player) override {
    constexpr std::int64_t nobody = 0;
    RemoveRevenge(player, nobody, Room.Now());  // removes only those on whom it is too late to take revenge
    OnPlayerTick(player);
  }

  // Lets rivals (made-up players) raid the player if it is time. Returns the time of the next raid, or NeverTs if the
  // player can't be raided yet. When something about the player changes, the server calls this function again anyway.
  std::int64_t OnPlayerTick(Player& player) override {
    if (Room.Now() >= player.Peek<RaidBook>().NextByRival) LetRivalsRaid(player);
    const std::int64_t next = player.Peek<RaidBook>().NextByRival;
    const bool isNextPlanned = next > Room.Now();  // LetRivalsRaid only plans a raid if the player can be raided
    return isNextPlanned ? next : NeverTs;
  }

  // Called when it is time for a raid by a rival (a made-up player). Reports the raid to the player, and plans the next
  // one. If the player was away, several raids may be due. Then the last two are reported.
  void LetRivalsRaid(Player& player) {
    const DelayMessage* const rules = RulesForRivals(player.State());
    if (!rules) return;  // the player can't be raided yet

    const std::int64_t firstDue = player.Peek<RaidBook>().NextByRival;  // 0 if no raid was planned; then none is due
    const std::int64_t delay = rules->Delay->GetLong(player.State());
    std::mt19937_64 luck = Room.Luck("raided", player.PublicId(), Room.Now());
    for (const std::int64_t time : DueAttacks(firstDue, Room.Now(), delay)) {
      RaidedEventData& report = AddRaidReport(player, DrawChest(luck));
      RivalNear(PowerOf(player.State()), luck).WriteCard(report.Attacker);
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

  // Returns the rules by which rivals (made-up players) raid this player. Their `Delay` is the time from one raid to
  // the next. Returns null if rivals can't raid the player yet, for example because there is no building that could be
  // damaged.
  const DelayMessage* RulesForRivals(IUser& victim) const {
    // Each kind of raid has rules for raids by rivals. Take the first ones that allow a raid on this player.
    for (const RaidDescription& kind : Room.Metadata().Raids) {
      const DelayMessage& rules = kind.FakeRaidDelayMessage;
      if (rules.Requirement->IsMet(victim) && TryGetBuildingDataForDamage(victim)) return &rules;
    }
    return nullptr;
  }
};

const Joins<Raiding> services;

}  // namespace
}  // namespace LocalServer
