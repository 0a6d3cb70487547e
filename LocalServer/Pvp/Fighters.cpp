#include "LocalServer/Pvp/Fighters.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "Orvane.Framework/Streams/BinaryWriteStream.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Customization/CharacterCustomizeData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Equipment/EquipmentData.h"
#include "Orvane.Local.Shared/Pvp/PvpCombatProcessor.h"
#include "Orvane.Local.Shared/Pvp/PvpData.h"
#include "Orvane.Local.Shared/Pvp/PvpDescriptions.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace LocalServer {
namespace {

using namespace Zendrik::Shared;

void WriteLooks(const CharacterCustomizeData& looks, PvpUserInfo& info) {
  Framework::BinaryWriteStream stream;
  looks.WriteBinary(stream);
  info.CustomizeData.SetValue(stream.ToArray());
}

// In percent, and half for one who has met nobody.
std::int64_t WinRateOf(const IUser& user) {
  const ListData<BoolData>& outcomes = user.PvpData().PvpResults;
  int wins = 0;
  for (const BoolData& isWin : outcomes) wins += isWin.Value();
  return outcomes.Count() == 0 ? 50 : 100 * wins / outcomes.Count();
}

// About what a player of that power has, so a rival is always dressed the same. Some of their clothes are better, for
// players seldom like to meet their own twin.
int OwnedBy(const Rival& rival, const EquipmentDescription& item) {
  constexpr std::int64_t clothes[] = {160, 430, 1'150, 3'400}, weapons[] = {300, 600, 1'000, 1'800};
  const bool isWeapon = item.Id() == "equipment_weapon";
  const std::span<const std::int64_t> steps = isWeapon ? std::span<const std::int64_t>(weapons) : clothes;
  const std::int64_t power = isWeapon ? rival.Power : rival.Power * (2 + (rival.PublicId + item.Index()) % 4) / 2;
  const std::ptrdiff_t interval = std::ranges::upper_bound(steps, power) - steps.begin();
  return static_cast<int>(std::min(interval, std::ssize(item.Intervals) - 1));
}

}  // namespace

const PvpOpponentDescription& ChooseOpponent(IUser& user, std::mt19937_64& luck) {
  const std::vector<std::string>& ids = CombatOf(user).Opponents;
  const std::int64_t rate = WinRateOf(user);
  std::vector<const PvpOpponentDescription*> suited;
  for (const std::string& id : ids) {
    const PvpOpponentDescription& kind = user.Metadata().PvpOpponents.Get(id);
    if (kind.MinWinRate->GetLong(user) <= rate && rate <= kind.MaxWinRate->GetLong(user)) suited.push_back(&kind);
  }
  return suited.empty() ? user.Metadata().PvpOpponents.Get(ids.at(0)) : *suited[luck() % suited.size()];
}

void DescribePlayer(IUser& user, PvpUserInfo& info) {
  info.UserInfo.PublicId.SetValue(user.PublicId().Value());
  info.UserInfo.Set(user.Name().Value(), user.Avatar().Value(), PowerOf(user));
  WriteLooks(user.Customization(), info);
  const PvpCombatDescription& combat = CombatOf(user);
  for (const std::string& id : combat.PvpCounters) info.Counters.Add().SetData(id, user.GetCounter(id).Amount());
  for (const std::string& id : combat.PvpStats) info.Stats.Add().SetData(id, user.GetStat(id).GetAmount());
  for (const auto& [item, owned] : user.Equipment()) info.Equipments.Add().SetData(item.Id(), owned.GetIntervalIndex());
}

void DescribeRival(const Rival& rival, const PvpOpponentDescription& kind, IUser& player, PvpUserInfo& info) {
  rival.WriteCard(info.UserInfo);
  CharacterCustomizeData looks(player.Metadata());
  rival.WriteLooks(looks);
  WriteLooks(looks, info);
  for (const DescriptionCounterData& counter : kind.Counters) {
    info.Counters.Add().SetData(counter.Id, counter.Amount->GetLong(player));
  }
  info.Stats.Add().SetData("power", rival.Power);
  for (const auto& [item, owned] : player.Equipment()) info.Equipments.Add().SetData(item.Id(), OwnedBy(rival, item));
}

void ArmRival(const Rival& rival, IUser& player, CombatCharacterData& values) {
  values.SetPveData(player);
  const double lead = std::sqrt(static_cast<double>(rival.Power) / std::max<double>(PowerOf(player), 1));
  for (LongData* value : {&values.Health, &values.HealthMax, &values.Weapon.Damage}) {
    value->SetValue(std::max<std::int64_t>(1, std::llround(static_cast<double>(value->Value()) * lead)));
  }
}

}  // namespace LocalServer
