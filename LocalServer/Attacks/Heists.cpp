// Heists: a player opens lockers in somebody else's vault, and robs them of supplies. The server chooses the target,
// and the rest happens at the client. Rivals and other players rob the player, too. The victim's client hears of a
// heist by a report, and makes the action "heisted", which takes the supplies.

#include "LocalServer/Attacks/Attacks.h"
#include "LocalServer/Players/Mail.h"
#include "LocalServer/Players/Replies.h"
#include "LocalServer/Rivals/Rivals.h"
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

// The record about a player's heists.
struct HeistBook {
  static constexpr const char* RecordName = "heists";
  std::int64_t Targets = 0;      // how many targets the player was given
  std::int64_t NextByRival = 0;  // when a rival will rob the player next; 0 if none has yet
  static constexpr Framework::Members<&HeistBook::Targets, &HeistBook::NextByRival> DeclareFields{};
};

class Heisting final : public Feature {
 public:
  explicit Heisting(UserRoom& room) : Feature(room) {
    Answer(&Heisting::AnswerTarget);
    for (const HeistDescription& kind : room.Metadata().Heists) AfterAction(kind.ActionId, &Heisting::OnRobbed);
    AfterAction("call_off_heist", &Heisting::End);
    AfterAction("heisted", &Heisting::OnSuffered);
  }

 private:
  // Returns one of the kinds of heist, or null if there is none. The kinds only differ in what is stolen: all have the
  // same rules for who can be robbed, and how often.
  const HeistDescription* AnyKind() const {
    for (const HeistDescription& kind : Room.Metadata().Heists) return &kind;
    return nullptr;
  }

  // Answers a client that asks for the target of the next heist.
  Reply AnswerTarget(Player& thief, const SetHeistUserDataRequest& request) {
    // Before heists are open there is no target, because the board would show it.
    const bool areHeistsOpen = thief.State().GetCounter("heists_open").Amount() > 0;
    if (!areHeistsOpen) return Replies::Ok();

    if (!TrySetTarget(thief, request.PlayerId.Value())) return Replies::Error();
    thief.PushReadOnly();  // even if nothing has changed, so that the client surely knows the target now
    return Replies::Ok();
  }

  // Chooses the player's next target, and writes down how their base looks. With the id 0, anybody can be chosen.
  // Returns false if there is no heist, or if this person can't be chosen.
  bool TrySetTarget(Player& thief, std::int64_t id) {
    std::int64_t& targets = thief.Record<HeistBook>().Targets;
    std::mt19937_64 luck = Room.Luck("heist", thief.PublicId(), targets);
    ++targets;
    const HeistDescription* const rules = AnyKind();
    if (!rules) return false;

    HeistUserClientData& target = thief.State().ReadOnly().HeistUser;
    const HeistOpponentDescription* const given = id == 0 ? GivenOpponent(*rules, thief.State()) : nullptr;
    BuildingGroup base;
    if (given) {
      base = BaseNumber(Room.Metadata(), given->BuilderIndex->GetLong(thief.State()));
      ChooseOwner(Room, thief, base, luck, target.UserInfoData);
    } else {
      const bool isChosen =
          TryChooseTarget(Room, thief, id, *rules->IncomingHeistRequirement, luck, target.UserInfoData);
      if (!isChosen) return false;
      base = BaseOf(Room, target.UserInfoData.PublicId.Value());
    }

    target.Builder.SetValue(base.Builder);
    target.Buildings.Clear();
    for (const BuildingDescription* const building : BuildingsOf(Room.Metadata(), base)) {
      HeistBuildingData& entry = target.Buildings.Add();
      entry.Description.SetValue(building);
      entry.GradeIndex.SetValue(building->MaxGradeIndex());
    }
    return true;
  }

  // Returns the target that the configuration wants for the player's next heist. Returns null if the server can choose.
  const HeistOpponentDescription* GivenOpponent(const HeistDescription& rules, IUser& thief) const {
    const std::int64_t index = rules.OpponentSelector->GetLong(thief);
    return index > 0 ? Room.Metadata().HeistOpponents.Enum().TryFromIndex(static_cast<int>(index)) : nullptr;
  }

  // Called when the player has finished a heist. If the target is a player, reports the heist to them.
  void OnRobbed(Player& thief) {
    const HeistData& heist = thief.State().HeistData();
    const HeistDescription* const kind = heist.Description.Value();
    UserInfoData& target = thief.State().ReadOnly().HeistUser.UserInfoData;
    Player* const victim = Room.Find(target.PublicId.Value());  // null for a rival
    if (victim && kind && kind->IncomingHeistRequirement->IsMet(victim->State())) {
      Room.TryWriteCard(thief.PublicId(), AddHeistReport(*victim, *kind, heist.Devastated.Value()).Attacker);
    }

    // Without a name, there is no target for the client. The id stays, so that the next target is somebody else.
    target.Name.SetValue("");
    End(thief);
  }

  void End(Player& thief) { thief.State().HeistData().Clear(); }

  // Reports a heist to the victim, with what was stolen. A devastated victim loses twice as much. The caller has to
  // write the attacker.
  HeistedEventData& AddHeistReport(Player& victim, const HeistDescription& kind, bool isDevastated) {
    HeistedEventData& report = AddReport(victim.State().ReadOnly().HeistedEvents);
    report.Heist.SetValue(&kind);
    report.Time.SetValue(Room.Now());

    const std::int64_t usualPercent = kind.DefenderLossPercentage->GetLong(victim.State());
    const std::int64_t percent = isDevastated ? 2 * usualPercent : usualPercent;
    for (const std::string& counter : kind.WriteOffingCounters) {
      const std::int64_t amount = victim.State().GetCounter(counter).Amount() * percent / 100;
      if (amount <= 0) continue;
      HeistedCounterData& loss = report.HeistedCounters.Add();
      loss.CounterId.SetValue(counter);
      loss.Amount.SetValue(amount);
    }
    return report;
  }

  // Called when the victim's client has made the action "heisted". Turns the report into a mail, and allows the
  // revenge.
  void OnSuffered(Player& victim) {
    auto& reports = victim.State().ReadOnly().HeistedEvents;
    const std::int64_t index = victim.State().GetCounter("heisted_applied_count").Amount() - 1;
    const HeistedEventData& report = *reports.TryGetEvent(index);

    std::vector<const HeistedCounterData*> losses;
    for (const HeistedCounterData& loss : report.HeistedCounters) {
      if (loss.Amount.Value() > 0) losses.push_back(&loss);
    }
    const MailBuilders& kinds = MailBuilder::Enum();
    auto& mail = static_cast<HeistMailData&>(AddMailAbout(victim, losses.empty() ? kinds.HeistWithoutLoss : kinds.Heist,
                                                          report.Time.Value(), report.Attacker));
    for (const HeistedCounterData* const loss : losses) {
      HeistedCounterData& copy = mail.HeistedCounters.Add();
      copy.CounterId.SetValue(loss->CounterId.Value());
      copy.Amount.SetValue(loss->Amount.Value());
    }

    AddRevenge(victim, report.Attacker, report.Time.Value(), Room.Now());
    reports.Events.Remove(index);
  }

  void OnSignIn(Player& player) override { OnPlayerTick(player); }

  std::int64_t OnPlayerTick(Player& player) override {
    if (!AnyKind()) return NeverTs;
    LetRivalsRob(player);
    const std::int64_t next = player.Peek<HeistBook>().NextByRival;
    return next > Room.Now() ? next : NeverTs;
  }

  // If it is time, reports to the player that rivals have robbed them.
  void LetRivalsRob(Player& player) {
    const std::int64_t next = player.Peek<HeistBook>().NextByRival;
    const DelayMessage& rivals = AnyKind()->FakeHeistDelayMessage;
    if (Room.Now() < next || !rivals.Requirement->IsMet(player.State())) return;

    // Some kinds of heist are more frequent: each stands here as often as its weight says.
    std::vector<const HeistDescription*> kinds;
    for (const HeistDescription& kind : Room.Metadata().Heists) {
      const auto weight = static_cast<std::size_t>(kind.FakeHeistWeight->GetLong(player.State()));
      kinds.insert(kinds.end(), weight, &kind);
    }

    std::mt19937_64 luck = Room.Luck("heisted", player.PublicId(), Room.Now());
    const std::int64_t delay = rivals.Delay->GetLong(player.State());
    player.Record<HeistBook>().NextByRival = Room.Now() + delay;
    if (kinds.empty()) return;
    for (const std::int64_t time : DueAttacks(next, Room.Now(), delay)) {
      const HeistDescription& kind = *kinds[luck() % kinds.size()];
      HeistedEventData& report = AddHeistReport(player, kind, /*isDevastated=*/false);
      report.Time.SetValue(time);
      RivalNear(PowerOf(player.State()), luck).WriteCard(report.Attacker);
    }
  }
};

const Joins<Heisting> services;

}  // namespace
}  // namespace LocalServer
