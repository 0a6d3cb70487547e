// Chooses whom the player robs, and has rivals rob them.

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

struct HeistBook {
  static constexpr const char* RecordName = "heists";
  std::int64_t Targets = 0;
  std::int64_t NextByRival = 0;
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
  // All kinds hit the same players, equally often.
  const HeistDescription* AnyKind() const {
    for (const HeistDescription& kind : Room.Metadata().Heists) return &kind;
    return nullptr;
  }

  // The board shows the target, so there is none before heists are open.
  Reply AnswerTarget(Player& thief, const SetHeistUserDataRequest& request) {
    if (thief.State().GetCounter("heists_open").Amount() == 0) return Replies::Ok();
    if (!TrySetTarget(thief, request.PlayerId.Value())) return Replies::Error();
    thief.PushReadOnly();
    return Replies::Ok();
  }

  bool TrySetTarget(Player& thief, std::int64_t id) {
    HeistUserClientData& target = thief.State().ReadOnly().HeistUser;
    std::mt19937_64 luck = Room.Luck("heist", thief.PublicId(), thief.Record<HeistBook>().Targets++);
    if (!AnyKind()) return false;
    const HeistOpponentDescription* const given = id == 0 ? GivenOpponent(thief.State()) : nullptr;
    if (!given && !TryChooseTarget(Room, thief, id, *AnyKind()->IncomingHeistRequirement, luck, target.UserInfoData)) {
      return false;
    }
    const BuildingGroup base = given ? BaseNumber(Room.Metadata(), given->BuilderIndex->GetLong(thief.State()))
                                     : BaseOf(Room, target.UserInfoData.PublicId.Value());
    if (given) ChooseOwner(Room, thief, base, luck, target.UserInfoData);
    target.Builder.SetValue(base.Builder);
    target.Buildings.Clear();
    for (const auto* const building : BuildingsOf(Room.Metadata(), base)) {
      HeistBuildingData& entry = target.Buildings.Add();
      entry.Description.SetValue(building);
      entry.GradeIndex.SetValue(building->MaxGradeIndex());
    }
    return true;
  }

  // Null where the configuration leaves the choice to the server.
  const HeistOpponentDescription* GivenOpponent(IUser& thief) const {
    const std::int64_t index = AnyKind()->OpponentSelector->GetLong(thief);
    return index > 0 ? Room.Metadata().HeistOpponents.Enum().TryFromIndex(static_cast<int>(index)) : nullptr;
  }

  // The vault is empty then. Without a name there is no target, and the id keeps the next one from being the same.
  void OnRobbed(Player& thief) {
    const HeistData& heist = thief.State().HeistData();
    const HeistDescription* const kind = heist.Description.Value();
    UserInfoData& target = thief.State().ReadOnly().HeistUser.UserInfoData;
    if (Player* const victim = Room.Find(target.PublicId.Value());
        victim && kind && kind->IncomingHeistRequirement->IsMet(victim->State())) {
      Room.TryWriteCard(thief.PublicId(), Report(*victim, *kind, heist.Devastated.Value()).Attacker);
    }
    target.Name.SetValue("");
    End(thief);
  }

  void End(Player& thief) { thief.State().HeistData().Clear(); }

  // Whoever is devastated loses twice as much.
  HeistedEventData& Report(Player& victim, const HeistDescription& kind, bool isDevastated) {
    HeistedEventData& report = AddReport(victim.State().ReadOnly().HeistedEvents);
    report.Heist.SetValue(&kind);
    report.Time.SetValue(Room.Now());
    const std::int64_t percent = kind.DefenderLossPercentage->GetLong(victim.State()) * (isDevastated ? 2 : 1);
    for (const std::string& counter : kind.WriteOffingCounters) {
      const std::int64_t amount = victim.State().GetCounter(counter).Amount() * percent / 100;
      if (amount <= 0) continue;
      HeistedCounterData& loss = report.HeistedCounters.Add();
      loss.CounterId.SetValue(counter);
      loss.Amount.SetValue(amount);
    }
    return report;
  }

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

  void LetRivalsRob(Player& player) {
    if (Room.Now() < player.Peek<HeistBook>().NextByRival) return;
    const DelayMessage& rivals = AnyKind()->FakeHeistDelayMessage;
    if (!rivals.Requirement->IsMet(player.State())) return;

    std::vector<const HeistDescription*> lots;
    for (const HeistDescription& kind : Room.Metadata().Heists) {
      lots.insert(lots.end(), static_cast<std::size_t>(kind.FakeHeistWeight->GetLong(player.State())), &kind);
    }
    std::mt19937_64 luck = Room.Luck("heisted", player.PublicId(), Room.Now());
    const std::int64_t delay = rivals.Delay->GetLong(player.State());
    const std::int64_t next = std::exchange(player.Record<HeistBook>().NextByRival, Room.Now() + delay);
    if (lots.empty()) return;
    for (const std::int64_t time : DueAttacks(next, Room.Now(), delay)) {
      HeistedEventData& report = Report(player, *lots[luck() % lots.size()], false);
      report.Time.SetValue(time);
      RivalNear(PowerOf(player.State()), luck).WriteCard(report.Attacker);
    }
  }
};

const Joins<Heisting> services;

}  // namespace
}  // namespace LocalServer
