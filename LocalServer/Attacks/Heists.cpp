// Heists: a player opens lockers in somebody else's vault, and robs them of supplies. The server chooses the target,
// and the rest happens at the client. The player is robbed, too, by other players and by made-up players. The victim's
// client gets a report of the heist, and makes the action "heisted", which takes the supplies.

#include "LocalServer/Attacks/Attacks.h"
#include "LocalServer/MadeUpPlayers/MadeUpPlayers.h"
#include "LocalServer/Players/Mail.h"
#include "LocalServer/Players/Replies.h"
#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Base/BuildingDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Heists/HeistData.h"
#include "Orvane.Local.Shared/Heists/HeistDescription.h"
#include "Orvane.Local.Shared/Mailbox/MailboxSharedData.h"
#include "Orvane.Local.Shared/Mailbox/Mails.h"
#include "Orvane.Local.Shared/Messages/RaidMessages.h"
#include "Orvane.Local.Shared/Requirements/Requirement.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"

namespace LocalServer {
namespace {

using namespace Zendrik::Shared;

// Stored for each player.
struct HeistBook {
  static constexpr const char* RecordName = "heists";
  std::int64_t Targets = 0;      // how many targets the player has been given to rob
  std::int64_t NextByRival = 0;  // when a made-up player will rob the player next; 0 if not planned yet
  static constexpr Framework::Members<&HeistBook::Targets, &HeistBook::NextByRival> DeclareFields{};
};

class Heisting final : public Feature {
 public:
  explicit Heisting(UserRoom& room) : Feature(room) {
    OnMessage(&Heisting::SendTarget);
    for (const HeistDescription& kind : room.Metadata().Heists) AfterAction(kind.ActionId, &Heisting::FinishHeist);
    AfterAction("call_off_heist", &Heisting::ClearHeist);
    AfterAction("heisted", &Heisting::ReplaceReportByMail);
  }

 private:
  // The thief's client only reads this part of the player's state, and the server writes it.
  static HeistUserClientData& TargetOf(const Player& thief) { return thief.State().ReadOnly().HeistUser; }

  // The rules for who can be robbed, and how often, are the same for all kinds of heists, so the first kind is enough.
  const HeistDescription* CommonRules() const {
    for (const HeistDescription& kind : Room.Metadata().Heists) return &kind;
    return nullptr;
  }

  Reply SendTarget(Player& thief, const SetHeistUserDataRequest& request) {
    // The client may ask at the beginning of the game, when players can't rob anybody yet.
    const bool areHeistsOpen = thief.State().GetCounter("heists_open").Amount() > 0;
    if (!areHeistsOpen) return Replies::Ok();

    const std::int64_t pickedId = request.PlayerId.Value();  // 0 if the thief has picked nobody
    if (!TrySetTarget(thief, pickedId)) return Replies::Error();
    // Send the target even if it is the same as before: the client forgets its target after each heist.
    thief.PushReadOnly();
    return Replies::Ok();
  }

  // Chooses whom the thief robs next: the target. The thief's client finds the target's name and base in
  // TargetOf(thief), a part of the thief's state.
  bool TrySetTarget(Player& thief, std::int64_t pickedId) {
    const HeistDescription* const rules = CommonRules();
    if (!rules) return false;  // the configuration has no heists

    // Count the targets, so that the random numbers are different for each of them.
    std::int64_t& targets = thief.Record<HeistBook>().Targets;
    std::mt19937_64 luck = Room.Luck("heist", thief.PublicId(), targets);
    ++targets;

    // If the thief has picked nobody, the configuration may have a target for this heist.
    const HeistOpponentDescription* const fixed = pickedId == 0 ? FixedTarget(*rules, thief.State()) : nullptr;
    if (fixed) {
      SetFixedTarget(thief, *fixed, luck);
      return true;
    }

    UserInfoData& target = TargetOf(thief).UserInfoData;        // the last target, until TryWriteUserInfo replaces it
    const std::int64_t lastTargetId = target.PublicId.Value();  // this person isn't drawn again
    const std::optional<std::int64_t> targetId =
        TryChooseTarget(Room, thief, pickedId, *rules->IncomingHeistRequirement, lastTargetId, luck);
    if (!targetId || !Room.TryWriteUserInfo(*targetId, target)) return false;
    WriteBase(thief, BaseOf(Room, *targetId));
    return true;
  }

  // The configuration says which base is robbed, but not whose it is: a made-up player who lives there.
  void SetFixedTarget(Player& thief, const HeistOpponentDescription& fixed, std::mt19937_64& luck) {
    UserInfoData& target = TargetOf(thief).UserInfoData;        // still the last one
    const std::int64_t lastTargetId = target.PublicId.Value();  // this person isn't drawn again
    const std::int64_t baseNumber = fixed.BuilderIndex->GetLong(thief.State());
    // Bases are built stage by stage. The configuration doesn't say how far this one is, so show only the first stage.
    const BuildingGroup base = FirstStageOf(Room.Metadata(), baseNumber);
    const std::int64_t targetId = DrawOwnerOf(Room, thief, base, lastTargetId, luck);
    Room.TryWriteUserInfo(targetId, target);  // writes the new target's id, name, avatar and power
    WriteBase(thief, base);
  }

  // A base is built stage by stage, and `base` names the last stage that is finished. Thieves see all buildings up to
  // this stage, and these are fully upgraded.
  void WriteBase(Player& thief, const BuildingGroup& base) const {
    HeistUserClientData& target = TargetOf(thief);
    target.Builder.SetValue(base.Builder);
    target.Buildings.Clear();
    for (const BuildingDescription* const building : BuildingsOf(Room.Metadata(), base)) {
      HeistBuildingData& entry = target.Buildings.Add();
      entry.Description.SetValue(building);
      entry.GradeIndex.SetValue(building->MaxGradeIndex());
    }
  }

  // The configuration fixes the targets of some heists, such as the first. Returns null if the server can choose
  // anybody.
  const HeistOpponentDescription* FixedTarget(const HeistDescription& rules, IUser& thief) const {
    const std::int64_t index = rules.OpponentSelector->GetLong(thief);  // 0 stands for none
    return index > 0 ? Room.Metadata().HeistOpponents.Enum().TryFromIndex(static_cast<int>(index)) : nullptr;
  }

  void FinishHeist(Player& thief) {
    ReportToVictim(thief);
    ClearTarget(thief);
    ClearHeist(thief);
  }

  // When the victim's client gets the report, it takes from them what was stolen.
  void ReportToVictim(const Player& thief) {
    Player* const victim = Room.Find(TargetOf(thief).UserInfoData.PublicId.Value());
    if (!victim) return;  // the thief has robbed a made-up player, who has no client

    // The victim was chosen some time ago, and perhaps can't be robbed any more.
    const HeistData& heist = thief.State().HeistData();
    const HeistDescription* const kind = heist.Description.Value();
    const bool canBeRobbed = kind && kind->IncomingHeistRequirement->IsMet(victim->State());
    if (!canBeRobbed) return;

    const bool isDevastated = heist.Devastated.Value();  // then the victim loses twice as much
    HeistedEventData& report = AddHeistReport(*victim, *kind, isDevastated);
    Room.TryWriteUserInfo(thief.PublicId(), report.Attacker);  // the thief's name, avatar and power
  }

  // The empty name tells the client that there is no target now. The id stays, so that TrySetTarget doesn't choose the
  // same person again.
  static void ClearTarget(Player& thief) { TargetOf(thief).UserInfoData.Name.SetValue(""); }

  void ClearHeist(Player& thief) { thief.State().HeistData().Clear(); }

  // The report says what was stolen. The caller still has to write who the thief was.
  HeistedEventData& AddHeistReport(Player& victim, const HeistDescription& kind, bool isDevastated) {
    HeistedEventData& report = AddReport(victim.State().ReadOnly().HeistedEvents);
    report.Heist.SetValue(&kind);
    report.Time.SetValue(Room.Now());

    const std::int64_t usualPercent = kind.DefenderLossPercentage->GetLong(victim.State());
    const std::int64_t percent = isDevastated ? 2 * usualPercent : usualPercent;
    for (const std::string& counter : kind.WriteOffingCounters) {  // the supplies that can be stolen
      const std::int64_t amount = victim.State().GetCounter(counter).Amount() * percent / 100;
      if (amount <= 0) continue;
      HeistedCounterData& loss = report.HeistedCounters.Add();
      loss.CounterId.SetValue(counter);
      loss.Amount.SetValue(amount);
    }
    return report;
  }

  // The victim's client has made the action "heisted", which takes from the victim what was stolen. So the report of
  // the heist isn't needed any more.
  void ReplaceReportByMail(Player& victim) {
    // Reports are numbered from 0. The action "heisted" has just raised the counter below, for example from 2 to 3. So
    // the action was about the report with the number 2.
    auto& reports = victim.State().ReadOnly().HeistedEvents;
    const std::int64_t number = victim.State().GetCounter("heisted_applied_count").Amount() - 1;
    // This report exists: without it, the action "heisted" would have been refused.
    const HeistedEventData& report = *reports.TryGetEvent(number);

    SendMailAbout(victim, report);
    AddRevenge(victim, report.Attacker, report.Time.Value(), Room.Now());
    reports.Events.Remove(number);
  }

  static void SendMailAbout(Player& victim, const HeistedEventData& report) {
    std::vector<const HeistedCounterData*> losses;
    for (const HeistedCounterData& loss : report.HeistedCounters) {
      if (loss.Amount.Value() > 0) losses.push_back(&loss);
    }
    const MailBuilders& kinds = MailBuilder::Enum();
    const MailBuilder& kind = losses.empty() ? kinds.HeistWithoutLoss : kinds.Heist;
    auto& mail = static_cast<HeistMailData&>(AddMailAbout(victim, kind, report.Time.Value(), report.Attacker));
    for (const HeistedCounterData* const loss : losses) {
      HeistedCounterData& copy = mail.HeistedCounters.Add();
      copy.CounterId.SetValue(loss->CounterId.Value());
      copy.Amount.SetValue(loss->Amount.Value());
    }
  }

  // Reports the heists that made-up players have made while the player was away.
  void OnSignIn(Player& player) override { OnPlayerTick(player); }

  // Returns when the server has to call this again. It does so, too, when something about the player changes.
  std::int64_t OnPlayerTick(Player& player) override {
    const HeistDescription* const rules = CommonRules();
    if (!rules) return NeverTs;  // the configuration has no heists
    // Made-up players rob the player again and again, and FakeHeistDelayMessage has the rules for this.
    const bool isTime = Room.Now() >= player.Peek<HeistBook>().NextByRival;
    if (isTime) LetMadeUpPlayersRob(player, rules->FakeHeistDelayMessage);  // also plans the next heist
    const std::int64_t next = player.Peek<HeistBook>().NextByRival;         // when a made-up player will rob the player
    const bool isNextPlanned = next > Room.Now();                           // false if the player can't be robbed yet
    return isNextPlanned ? next : NeverTs;
  }

  // Called when the planned heist is due, or none is planned yet. Reports it, and plans the next one. If the player was
  // away for long, the last two heists are reported. The player's client takes away what was stolen.
  void LetMadeUpPlayersRob(Player& player, const FakeAttackRules& rules) {
    const bool canBeRobbed = rules.Requirement->IsMet(player.State());
    if (!canBeRobbed) return;

    const std::vector<const HeistDescription*> kinds = KindsToDrawFrom(player.State());  // some are more frequent
    const std::int64_t firstDue = player.Peek<HeistBook>().NextByRival;  // 0 if no heist was planned; then none is due
    const std::int64_t delay = rules.Delay->GetLong(player.State());
    player.Record<HeistBook>().NextByRival = Room.Now() + delay;
    if (kinds.empty()) return;  // the configuration lets made-up players steal nothing from this player

    std::mt19937_64 luck = Room.Luck("heisted", player.PublicId(), Room.Now());
    for (const std::int64_t time : DueAttacks(firstDue, Room.Now(), delay)) {
      const HeistDescription& kind = *kinds[luck() % kinds.size()];
      HeistedEventData& report = AddHeistReport(player, kind, /*isDevastated=*/false);
      report.Time.SetValue(time);
      MadeUpPlayerNear(PowerOf(player.State()), luck).WriteUserInfo(report.Attacker);
    }
  }

  // The kind of a heist is drawn from this list, in which each kind stands as often as its weight says.
  std::vector<const HeistDescription*> KindsToDrawFrom(IUser& victim) const {
    std::vector<const HeistDescription*> kinds;
    for (const HeistDescription& kind : Room.Metadata().Heists) {
      const auto weight = static_cast<std::size_t>(kind.FakeHeistWeight->GetLong(victim));
      kinds.insert(kinds.end(), weight, &kind);
    }
    return kinds;
  }
};

const Joins<Heisting> services;

}  // namespace
}  // namespace LocalServer
