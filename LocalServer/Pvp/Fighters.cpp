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

// In percent of the player's latest encounters.
std::int64_t WinRateOf(const IUser& user) {
  constexpr std::int64_t average = 50;
  const ListData<BoolData>& outcomes = user.PvpData().PvpResults;
  if (outcomes.Count() == 0) return average;
  int wins = 0;
  for (const BoolData& isWin : outcomes) {
    if (isWin.Value()) ++wins;
  }
  return 100 * wins / outcomes.Count();
}

// What made-up players wear fits their power. Clothes and weapons come in several versions, and 0 is the simplest. With
// a power of 500, for example, a made-up player usually has version 2 of all clothes, and version 1 of the weapon.
std::ptrdiff_t UsualVersion(std::int64_t power, bool isWeapon) {
  // How much power somebody needs for version 1, 2, 3 and 4.
  constexpr std::int64_t forClothes[] = {160, 430, 1'150, 3'400};
  constexpr std::int64_t forWeapon[] = {300, 600, 1'000, 1'800};
  const auto isReached = [&](std::int64_t powerNeeded) { return powerNeeded <= power; };
  return isWeapon ? std::ranges::count_if(forWeapon, isReached) : std::ranges::count_if(forClothes, isReached);
}

// The player mostly meets made-up players of about their own power, who would all wear the same as the player. So many
// made-up players wear better clothes than is usual for their power.
int VersionOwnedBy(const MadeUpPlayer& person, const EquipmentDescription& item) {
  const bool isWeapon = item.Id() == "equipment_weapon";
  std::int64_t power = person.Power;
  if (!isWeapon) {
    // Choose the clothes as if they had 0, 50, 100 or 150 % more power, depending on the item and the person.
    const std::int64_t extraHalves = (person.PublicId + item.Index()) % 4;
    power += power * extraHalves / 2;
  }
  const std::ptrdiff_t bestVersion = std::ssize(item.Intervals) - 1;  // the item has an entry for each version
  return static_cast<int>(std::min(UsualVersion(power, isWeapon), bestVersion));
}

}  // namespace

// Each kind of made-up player is meant for players who have won a certain share of their latest encounters, such as
// 20 percent or more.
const PvpOpponentDescription& ChooseOpponent(IUser& user, std::mt19937_64& luck) {
  const std::vector<std::string>& ids = CombatOf(user).Opponents;  // the kinds for this encounter
  const std::int64_t winRate = WinRateOf(user);
  std::vector<const PvpOpponentDescription*> suitable;
  for (const std::string& id : ids) {
    const PvpOpponentDescription& kind = user.Metadata().PvpOpponents.Get(id);
    const bool suits = kind.MinWinRate->GetLong(user) <= winRate && winRate <= kind.MaxWinRate->GetLong(user);
    if (suits) suitable.push_back(&kind);
  }
  if (suitable.empty()) return user.Metadata().PvpOpponents.Get(ids.at(0));  // no kind suits, so take the first one
  return *suitable[luck() % suitable.size()];
}

void DescribePlayer(IUser& user, PvpUserInfo& info) {
  info.UserInfo.PublicId.SetValue(user.PublicId().Value());
  info.UserInfo.Set(user.Name().Value(), user.Avatar().Value(), PowerOf(user));
  WriteLooks(user.Customization(), info);

  // The configuration lists which numbers the opponent's client gets, such as the stat "power".
  const PvpCombatDescription& shown = CombatOf(user);
  for (const std::string& id : shown.PvpCounters) info.Counters.Add().SetData(id, user.GetCounter(id).Amount());
  for (const std::string& id : shown.PvpStats) info.Stats.Add().SetData(id, user.GetStat(id).GetAmount());

  // Each piece of equipment comes in several versions, and 0 is the simplest.
  for (const auto& [item, owned] : user.Equipment()) {
    const int version = owned.GetIntervalIndex();
    info.Equipments.Add().SetData(item.Id(), version);
  }
}

// The player's client shows this description of a made-up player.
void DescribeMadeUpPlayer(const MadeUpPlayer& person, const PvpOpponentDescription& kind, IUser& player,
                          PvpUserInfo& info) {
  person.WriteUserInfo(info.UserInfo);
  CharacterCustomizeData looks(player.Metadata());
  person.WriteLooks(looks);
  WriteLooks(looks, info);

  for (const DescriptionCounterData& counter : kind.Counters) {
    info.Counters.Add().SetData(counter.Id, counter.Amount->GetLong(player));
  }
  info.Stats.Add().SetData("power", person.Power);
  // The made-up player wears the same kinds of things as the player, but can have other versions of them.
  for (const auto& [item, owned] : player.Equipment()) {
    info.Equipments.Add().SetData(item.Id(), VersionOwnedBy(person, item));
  }
}

// Made-up players have no health and damage of their own.
void ArmMadeUpPlayer(const MadeUpPlayer& person, IUser& player, CombatCharacterData& values) {
  values.SetPveData(player);  // the player's own health and damage

  const double factor = std::sqrt(static_cast<double>(person.Power) / std::max<double>(PowerOf(player), 1));
  for (LongData* const value : {&values.Health, &values.HealthMax, &values.Weapon.Damage}) {
    // Both health and damage count in a fight. So with four times the player's power, each of them is only doubled.
    const std::int64_t scaled = std::llround(static_cast<double>(value->Value()) * factor);
    value->SetValue(std::max<std::int64_t>(1, scaled));
  }
}

}  // namespace LocalServer
