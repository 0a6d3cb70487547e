/*
 * Connects stats with the amounts they are made of. StatAmount lets a formula use a stat by asking
 * the user's StatData, which works the value out again only if it is out of date. TryGetStat finds
 * the modifier that one upgrade adds to one stat.
 */
#include "Orvane.Local.Shared/Stats/StatDescription.h"

#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

void StatDescription::DeclareFields(Fields<StatDescription> fields) {
  fields("formula", &StatDescription::Formula);
}

void StatModifier::DeclareFields(Fields<StatModifier> fields) {
  fields("id", &StatModifier::Id, "");
  fields("amount", &StatModifier::Amount);
}

void StatsStorage::DeclareFields(Fields<StatsStorage> fields) {
  fields("stats", &StatsStorage::Stats);
}

const StatModifier* StatsMapDescription::TryGetStat(const std::string& id, const std::string& statId) const {
  const StatsStorage* storage = StatStorages.Find(id);
  // Null has two causes: nothing is stored for `id`, or its entry lacks `statId`.
  return storage ? storage->Stats.Find(statId) : nullptr;
}

void StatsMapDescription::DeclareFields(Fields<StatsMapDescription> fields) {
  fields("stat_storages", &StatsMapDescription::StatStorages);
}

std::int64_t StatAmount::GetLong(IUser& user) const {
  return user.GetStat(Stat).GetAmount();
}

void StatAmount::CollectInfluences(IUser& user, Influences& influences) const {
  // The stat itself is enough, because while active it watches what its formula depends on.
  influences.push_back(&user.GetStat(Stat));
}

void StatAmount::DeclareFields(Fields<StatAmount> fields) {
  fields("stat", &StatAmount::Stat);
}

}  // namespace Zendrik::Shared
