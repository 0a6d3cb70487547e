// Raids: a player breaks a chest in somebody else's base, in which there may be a trap. The server chooses the base and
// decides whether there is a trap. Rivals and other players raid the player, too. The victim's client hears of a raid
// by a report, and makes the action "raided", which damages the base.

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

// The record about a player's raids.
struct RaidBook {
  static constexpr const char* RecordName = "raids";
  std::int64_t Targets = 0;      // how many targets the player was given
  std::int64_t NextByRival = 0;  // when a rival will raid the player next; 0 if none has yet
  static constexpr Framework::Members<&RaidBook::Targets, &RaidBook::NextByRival> DeclareFields{};
};

class Raiding final : public Feature {
 public:
  // Tells the server which functions to call for which messages and actions.
  explicit Raiding(UserRoom& room) : Feature(room) {
    Answer(&Raiding::PrepareTarget);
    Answer(&Raiding::Judge);
    AfterAction("raid", &Raiding::End);
    AfterAction("call_off_raid", &Raiding::End);
    AfterAction("raided", &Raiding::OnSuffered);
  }

 private:
  static constexpr int RivalTrapPercent = 25;  // how often a rival's chest has a trap

  // Answers a player who is about to raid somebody: chooses the target, and writes down how their base looks.
  Reply PrepareTarget(Player& raider, const RaidDataRequest& request) {
    RaidData& raid = raider.State().ReadOnly().Raid;
    const RaidDescription* const rules = request.Raid.Value();
    const bool isJudged = raid.Result.Value().has_value();  // the last raid must be paid first
    if (!rules || !rules->AvailableRequirement->IsMet(raider.State()) || isJudged) return Replies::Error();

    std::int64_t& targets = raider.Record<RaidBook>().Targets;
    std::mt19937_64 luck = Room.Luck("raid", raider.PublicId(), targets);
    ++targets;

    // The player may have chosen a friend, or somebody on whom they take revenge. Otherwise the id is 0.
    const std::int64_t id = request.PlayerId.Value();
    const RaidOpponentDescription* const given = id == 0 ? GivenOpponent(*rules, raider.State()) : nullptr;
    if (given) {
      PrepareGivenTarget(raider, *given, luck);
    } else {
      const bool isChosen = TryChooseTarget(Room, raider, id, *rules->IncomingRaidRequirement, luck, raid.UserInfo);
      if (!isChosen) return Replies::Error();
      WriteBase(raid, BaseOf(Room, raid.UserInfo.PublicId.Value()));
      raid.Counters.Clear();
      WriteChests(raid, /*brokenChests=*/std::nullopt, luck);
    }
    raid.Description.SetValue(rules);
    return Replies::Ok();
  }

  // Prepares the target that the configuration describes: which base it is, and how many chests are broken and traps
  // are left there. A rival is made its owner.
  void PrepareGivenTarget(Player& raider, const RaidOpponentDescription& given, std::mt19937_64& luck) {
    RaidData& raid = raider.State().ReadOnly().Raid;
    const BuildingGroup base = BaseNumber(Room.Metadata(), given.BuilderIndex->GetLong(raider.State()));
    ChooseOwner(Room, raider, base, luck, raid.UserInfo);
    WriteBase(raid, base);
    raid.Counters.Clear();
    for (const DescriptionCounterData& counter : given.Counters) {
      raid.Counters.Add(Room.Metadata().Counters.Get(counter.Id)).SetValue(counter.Amount->GetLong(raider.State()));
    }
    WriteChests(raid, given.DamagedChests->GetLong(raider.State()), luck);
  }

  // Returns the target that the configuration wants for the player's next raid, such as an easy one for the first.
  // Returns null if the server can choose.
  const RaidOpponentDescription* GivenOpponent(const RaidDescription& rules, IUser& raider) const {
    const std::int64_t index = rules.OpponentSelector->GetLong(raider);
    return index > 0 ? Room.Metadata().RaidOpponents.Enum().TryFromIndex(static_cast<int>(index)) : nullptr;
  }

  // Shows the raider this base, with all its buildings fully upgraded.
  void WriteBase(RaidData& raid, const BuildingGroup& base) const {
    raid.Builder.SetValue(base.Builder);
    raid.BuildingGroup.SetValue(base.Group);
    raid.Buildings.Clear();
    for (const BuildingDescription* const building : BuildingsOf(Room.Metadata(), base)) {
      raid.Buildings.Add(*building).SetValue(building->MaxGradeIndex());
    }
  }

  // Shows the raider which chests others have damaged before. A player's chests are shown as they are. Those of a rival
  // are made up: the first ones are broken if their number is given, otherwise random ones.
  void WriteChests(RaidData& raid, std::optional<std::int64_t> brokenChests, std::mt19937_64& luck) {
    const std::int64_t ownerId = raid.UserInfo.PublicId.Value();
    Player* const owner = Room.Find(ownerId);  // null for a rival
    bool hasWholeChest = false;
    for (const RaidChestDescription& number : RaidChestDescription::Enum()) {
      ChestDamageData& chest = raid.ChestsRaided.Chests[number];
      if (owner) {
        CopyChest(owner->State().RaidChestsDamage().Chests[number], chest);
      } else {
        const bool isBroken = brokenChests ? number.Index() < *brokenChests : luck() % 6 == 0;
        MakeUpChest(chest, isBroken, ownerId, luck);
      }
      hasWholeChest |= !chest.IsCompletelyBroken();
    }

    // The raider can only leave by opening a chest, so there must be one.
    if (!hasWholeChest) raid.ChestsRaided.Chests[RaidChestDescription::Enum().First].DamageAmount.SetValue(1);
  }

  // Shows the raider a player's chest as it is.
  static void CopyChest(const ChestDamageData& from, ChestDamageData& to) {
    to.DamageAmount.SetValue(from.DamageAmount.Value());
    to.Exploded.SetValue(from.Exploded.Value());
    if (to.IsDamaged()) {
      to.Attacker.Set(from.Attacker);
    } else {
      to.Attacker.Reset();
    }
  }

  // Makes up a rival's chest. If it is broken, another rival has done that.
  static void MakeUpChest(ChestDamageData& chest, bool isBroken, std::int64_t ownerId, std::mt19937_64& luck) {
    chest.DamageAmount.SetValue(isBroken ? RaidChestRules::MaxDamage : 0);
    chest.Exploded.SetValue(false);
    if (!isBroken) {
      chest.Attacker.Reset();
      return;
    }
    std::size_t attacker = luck() % Rivals().size();
    if (Rivals()[attacker].PublicId == ownerId) attacker = (attacker + 1) % Rivals().size();
    Rivals()[attacker].WriteCard(chest.Attacker);
  }

  // Answers a player who has picked a chest: decides whether the raid succeeds. If the target is a player, reports the
  // raid to them.
  Reply Judge(Player& raider, const OutgoingRaidRequest& request) {
    RaidData& raid = raider.State().ReadOnly().Raid;
    const bool isJudged = raid.Result.Value().has_value();
    if (isJudged) return Replies::Ok();
    const RaidDescription* const rules = raid.Description.Value();
    const RaidChestDescription* const chest = request.ChestNumber.Value();
    if (!rules || !chest || !rules->ExecuteRequirement->IsMet(raider.State())) return Replies::Error();
    if (raid.ChestsRaided.Chests[*chest].IsCompletelyBroken()) return Replies::Error();

    Player* const victim = Room.Find(raid.UserInfo.PublicId.Value());  // null for a rival
    const LongData* const givenTraps = raid.Counters.TryGetValue(Room.Metadata().Counters.Get("mine"));
    bool isTrapped = false;
    if (givenTraps) {
      // The configuration has described this target, with the number of its traps (PrepareGivenTarget).
      isTrapped = givenTraps->Value() > 0;
    } else if (!victim) {
      const auto drawn = Room.Luck("mine", raider.PublicId(), raider.Peek<RaidBook>().Targets)();
      isTrapped = drawn % 100 < RivalTrapPercent;
    } else if (rules->IncomingRaidRequirement->IsMet(victim->State())) {
      isTrapped = TrapsLeft(victim->State()) > 0;
      // Whoever has neither a trap nor a building loses nothing, and needn't hear of it.
      const bool losesSomething = isTrapped || TryGetBuildingDataForDamage(victim->State());
      if (losesSomething) Room.TryWriteCard(raider.PublicId(), AddRaidReport(*victim, *chest).Attacker);
    }
    raid.Result.SetValue(!isTrapped);
    return Replies::Ok();
  }

  // Returns how many traps the owner will have left. The counter "mine" has their number, but each reported raid uses
  // up a trap only when the owner's client has made the action "raided".
  static std::int64_t TrapsLeft(IUser& owner) {
    const std::int64_t reports = owner.ReadOnly().RaidedEvents.ServerIndex.Value();
    const std::int64_t handledReports = owner.GetCounter("raided_applied_count").Amount();
    return owner.GetCounter("mine").Amount() - (reports - handledReports);
  }

  // The caller has to write the attacker.
  RaidedEventData& AddRaidReport(Player& victim, const RaidChestDescription& chest) {
    RaidedEventData& report = AddReport(victim.State().ReadOnly().RaidedEvents);
    report.Time.SetValue(Room.Now());
    report.Chest.SetValue(&chest);
    return report;
  }

  // Called when the player's raid has been paid or called off.
  void End(Player& raider) {
    RaidData& raid = raider.State().ReadOnly().Raid;
    const bool hasRaided = raid.Result.Value().has_value();
    if (hasRaided) RemoveRevenge(raider, raid.UserInfo.PublicId.Value(), Room.Now());
    raid.Result.SetValue(std::nullopt);
    raid.Description.SetValue(nullptr);
  }

  // Called when the victim's client has made the action "raided". Turns the report into a mail, and allows the revenge.
  void OnSuffered(Player& victim) {
    auto& reports = victim.State().ReadOnly().RaidedEvents;
    const std::int64_t index = victim.State().GetCounter("raided_applied_count").Amount() - 1;
    const RaidedEventData* const report = reports.TryGetEvent(index);
    if (!report) return;

    const MailBuilders& kinds = MailBuilder::Enum();
    AddMailAbout(victim, report->HasBuilderDamage.Value() ? kinds.SuccessRaid : kinds.FailedRaid, report->Time.Value(),
                 report->Attacker);
    AddRevenge(victim, report->Attacker, report->Time.Value(), Room.Now());
    reports.Events.Remove(index);
  }

  void OnSignIn(Player& player) override {
    constexpr std::int64_t nobody = 0;
    RemoveRevenge(player, nobody, Room.Now());  // only those whose time is over
    OnPlayerTick(player);
  }

  std::int64_t OnPlayerTick(Player& player) override {
    if (Room.Now() >= player.Peek<RaidBook>().NextByRival) LetRivalsRaid(player);
    const std::int64_t next = player.Peek<RaidBook>().NextByRival;
    return next > Room.Now() ? next : NeverTs;
  }

  // Reports to the player that rivals have raided them. Does nothing if the player has nothing built yet.
  void LetRivalsRaid(Player& player) {
    for (const RaidDescription& rules : Room.Metadata().Raids) {
      const DelayMessage& rivals = rules.FakeRaidDelayMessage;
      const bool canBeRaided = rivals.Requirement->IsMet(player.State()) && TryGetBuildingDataForDamage(player.State());
      if (!canBeRaided) continue;

      const std::int64_t delay = rivals.Delay->GetLong(player.State());
      std::mt19937_64 luck = Room.Luck("raided", player.PublicId(), Room.Now());
      for (const std::int64_t time : DueAttacks(player.Peek<RaidBook>().NextByRival, Room.Now(), delay)) {
        const auto& chests = RaidChestDescription::Enum();
        const RaidChestDescription& chest = *chests.TryFromIndex(static_cast<int>(luck() % chests.Count()));
        RaidedEventData& report = AddRaidReport(player, chest);
        RivalNear(PowerOf(player.State()), luck).WriteCard(report.Attacker);
        report.Time.SetValue(time);
      }
      // The delay is read again, because it can depend on how often the player was raided.
      player.Record<RaidBook>().NextByRival = Room.Now() + rivals.Delay->GetLong(player.State());
      return;
    }
  }
};

const Joins<Raiding> services;

}  // namespace
}  // namespace LocalServer
