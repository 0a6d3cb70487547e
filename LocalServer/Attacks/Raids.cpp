// Chooses and judges the player's raids, and has rivals raid them.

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

struct RaidBook {
  static constexpr const char* RecordName = "raids";
  std::int64_t Targets = 0;
  std::int64_t NextByRival = 0;
  static constexpr Framework::Members<&RaidBook::Targets, &RaidBook::NextByRival> DeclareFields{};
};

class Raiding final : public Feature {
 public:
  explicit Raiding(UserRoom& room) : Feature(room) {
    Answer(&Raiding::PrepareTarget);
    Answer(&Raiding::Judge);
    AfterAction("raid", &Raiding::End);
    AfterAction("call_off_raid", &Raiding::End);
    AfterAction("raided", &Raiding::OnSuffered);
  }

 private:
  static constexpr int RivalMinePercent = 25;

  Reply PrepareTarget(Player& raider, const RaidDataRequest& request) {
    RaidData& raid = raider.State().ReadOnly().Raid;
    const RaidDescription* const rules = request.Raid.Value();
    if (!rules || !rules->AvailableRequirement->IsMet(raider.State()) || raid.Result.Value()) return Replies::Error();
    std::mt19937_64 luck = Room.Luck("raid", raider.PublicId(), raider.Record<RaidBook>().Targets++);
    const std::int64_t id = request.PlayerId.Value();
    const RaidOpponentDescription* const given = id == 0 ? GivenOpponent(*rules, raider.State()) : nullptr;
    if (!given && !TryChooseTarget(Room, raider, id, *rules->IncomingRaidRequirement, luck, raid.UserInfo)) {
      return Replies::Error();
    }
    const BuildingGroup base = given ? BaseNumber(Room.Metadata(), given->BuilderIndex->GetLong(raider.State()))
                                     : BaseOf(Room, raid.UserInfo.PublicId.Value());
    if (given) ChooseOwner(Room, raider, base, luck, raid.UserInfo);
    raid.Description.SetValue(rules);
    raid.Builder.SetValue(base.Builder);
    raid.BuildingGroup.SetValue(base.Group);
    raid.Buildings.Clear();
    for (const auto* const building : BuildingsOf(Room.Metadata(), base)) {
      raid.Buildings.Add(*building).SetValue(building->MaxGradeIndex());
    }
    raid.Counters.Clear();
    std::optional<std::int64_t> brokenChests;
    if (given) {
      for (const DescriptionCounterData& counter : given->Counters) {
        raid.Counters.Add(Room.Metadata().Counters.Get(counter.Id)).SetValue(counter.Amount->GetLong(raider.State()));
      }
      brokenChests = given->DamagedChests->GetLong(raider.State());
    }
    WriteChests(raid, brokenChests, luck);
    return Replies::Ok();
  }

  // Null where the configuration leaves the choice to the server.
  const RaidOpponentDescription* GivenOpponent(const RaidDescription& rules, IUser& raider) const {
    const std::int64_t index = rules.OpponentSelector->GetLong(raider);
    return index > 0 ? Room.Metadata().RaidOpponents.Enum().TryFromIndex(static_cast<int>(index)) : nullptr;
  }

  // Unless their number is given, chance breaks those of a rival.
  void WriteChests(RaidData& raid, std::optional<std::int64_t> brokenChests, std::mt19937_64& luck) {
    Player* const owner = Room.Find(raid.UserInfo.PublicId.Value());
    bool hasWholeChest = false;
    for (const RaidChestDescription& number : RaidChestDescription::Enum()) {
      ChestDamageData& chest = raid.ChestsRaided.Chests[number];
      const ChestDamageData* const real = owner ? &owner->State().RaidChestsDamage().Chests[number] : nullptr;
      const bool isBroken = !real && (brokenChests ? number.Index() < *brokenChests : luck() % 6 == 0);
      chest.DamageAmount.SetValue(real ? real->DamageAmount.Value() : isBroken ? RaidChestRules::MaxDamage : 0);
      chest.Exploded.SetValue(real && real->Exploded.Value());
      if (!chest.IsDamaged()) {
        chest.Attacker.Reset();
      } else if (real) {
        chest.Attacker.Set(real->Attacker);
      } else {
        // The next one, where it would be their own.
        const std::size_t raider = luck() % Rivals().size();
        const bool isOwner = Rivals()[raider].PublicId == raid.UserInfo.PublicId.Value();
        Rivals()[(raider + isOwner) % Rivals().size()].WriteCard(chest.Attacker);
      }
      hasWholeChest |= !chest.IsCompletelyBroken();
    }
    // The screen has no other way out.
    if (!hasWholeChest) raid.ChestsRaided.Chests[RaidChestDescription::Enum().First].DamageAmount.SetValue(1);
  }

  Reply Judge(Player& raider, const OutgoingRaidRequest& request) {
    RaidData& raid = raider.State().ReadOnly().Raid;
    if (raid.Result.Value()) return Replies::Ok();
    const RaidDescription* const rules = raid.Description.Value();
    const RaidChestDescription* const chest = request.ChestNumber.Value();
    if (!rules || !chest || !rules->ExecuteRequirement->IsMet(raider.State()) ||
        raid.ChestsRaided.Chests[*chest].IsCompletelyBroken()) {
      return Replies::Error();
    }

    Player* const victim = Room.Find(raid.UserInfo.PublicId.Value());
    if (const LongData* const mines = raid.Counters.TryGetValue(Room.Metadata().Counters.Get("mine"))) {
      raid.Result.SetValue(mines->Value() <= 0);
    } else if (!victim) {
      const auto drawn = Room.Luck("mine", raider.PublicId(), raider.Peek<RaidBook>().Targets)();
      raid.Result.SetValue(drawn % 100 >= RivalMinePercent);
    } else if (!rules->IncomingRaidRequirement->IsMet(victim->State())) {
      raid.Result.SetValue(true);
    } else {
      const bool isTrapped = UnclaimedMines(victim->State()) > 0;
      raid.Result.SetValue(!isTrapped);
      // Whoever has nothing built suffers nothing, and hears of nothing.
      if (isTrapped || TryGetBuildingDataForDamage(victim->State())) {
        Room.TryWriteCard(raider.PublicId(), Report(*victim, *chest).Attacker);
      }
    }
    return Replies::Ok();
  }

  // Each raid that the owner has not heard of yet will take one.
  static std::int64_t UnclaimedMines(IUser& owner) {
    return owner.GetCounter("mine").Amount() + owner.GetCounter("raided_applied_count").Amount() -
           owner.ReadOnly().RaidedEvents.ServerIndex.Value();
  }

  RaidedEventData& Report(Player& victim, const RaidChestDescription& chest) {
    RaidedEventData& report = AddReport(victim.State().ReadOnly().RaidedEvents);
    report.Time.SetValue(Room.Now());
    report.Chest.SetValue(&chest);
    return report;
  }

  void End(Player& raider) {
    RaidData& raid = raider.State().ReadOnly().Raid;
    if (raid.Result.Value()) RemoveRevenge(raider, raid.UserInfo.PublicId.Value(), Room.Now());
    raid.Result.SetValue(std::nullopt);
    raid.Description.SetValue(nullptr);
  }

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
    RemoveRevenge(player, 0, Room.Now());
    OnPlayerTick(player);
  }

  std::int64_t OnPlayerTick(Player& player) override {
    if (Room.Now() >= player.Peek<RaidBook>().NextByRival) LetRivalsRaid(player);
    const std::int64_t next = player.Peek<RaidBook>().NextByRival;
    return next > Room.Now() ? next : NeverTs;
  }

  // They leave alone whoever has nothing built.
  void LetRivalsRaid(Player& player) {
    for (const RaidDescription& rules : Room.Metadata().Raids) {
      const DelayMessage& rivals = rules.FakeRaidDelayMessage;
      if (!rivals.Requirement->IsMet(player.State()) || !TryGetBuildingDataForDamage(player.State())) continue;
      const std::int64_t delay = rivals.Delay->GetLong(player.State());
      std::mt19937_64 luck = Room.Luck("raided", player.PublicId(), Room.Now());
      for (const std::int64_t time : DueAttacks(player.Peek<RaidBook>().NextByRival, Room.Now(), delay)) {
        const auto& chests = RaidChestDescription::Enum();
        RaidedEventData& report = Report(player, *chests.TryFromIndex(static_cast<int>(luck() % chests.Count())));
        RivalNear(PowerOf(player.State()), luck).WriteCard(report.Attacker);
        report.Time.SetValue(time);
      }
      // The delay may depend on the raids so far.
      player.Record<RaidBook>().NextByRival = Room.Now() + rivals.Delay->GetLong(player.State());
      return;
    }
  }
};

const Joins<Raiding> services;

}  // namespace
}  // namespace LocalServer
