#include "Orvane.Local.Shared/Users/UserClientData.h"

#include "Orvane.Local.Shared/Clans/UserClanData.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Randoms/RandomDescription.h"
#include "Orvane.Local.Shared/Schedules/ScheduleData.h"
#include "Orvane.Local.Shared/Stats/StatData.h"
#include "Orvane.Local.Shared/Stats/StatDescription.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/IdsAndNames.h"

namespace Zendrik::Shared {

namespace {

// The state of one description, from as much as its class asks for.
template <class TValue, class TKey>
std::unique_ptr<TValue> BuildState(IUser& user, const TKey& description) {
  if constexpr (requires { TValue::CreateData(user, description); }) {
    return TValue::CreateData(user, description);
  } else if constexpr (requires { TValue(user, description); }) {
    return std::make_unique<TValue>(user, description);
  } else if constexpr (requires { TValue(user.Metadata(), description); }) {
    return std::make_unique<TValue>(user.Metadata(), description);
  } else if constexpr (requires { TValue(description); }) {
    return std::make_unique<TValue>(description);
  } else if constexpr (requires { TValue(user.Metadata()); }) {
    return std::make_unique<TValue>(user.Metadata());
  } else {
    return std::make_unique<TValue>();
  }
}

}  // namespace

template <class T>
T* UserClientData::MakeRecord(const char* key) {
  if constexpr (std::is_constructible_v<T, IUser&>) {
    return &Own<T>(key, static_cast<IUser&>(*this));
  } else {
    return &Own<T>(key, Metadata());
  }
}

template <class TValue, class TKey>
ReferenceMapData<TKey, TValue>* UserClientData::MakeMap(const char* key, const Enum<TKey>& descriptions) {
  return &Own<ReferenceMapData<TKey, TValue>>(
      key, descriptions, [this](const TKey& description) { return BuildState<TValue>(*this, description); });
}

// A child can use those before it while it is made.
UserClientData::UserClientData(const Shared::Metadata& metadata) : IUser(metadata) {
  Own<BoolData>("loaded");
  _restartTs = &Own<LongData>("restart_ts", -1, MaxLong, MaxLong);
  _parts.PublicId = &Own<Shared::PublicId>("public_id");
  _parts.Name = &Own<UserName>("name");
  _parts.Avatar = &Own<UserAvatar>("avatar");
  Own<UserClanData>("clan");
  _parts.Time = MakeRecord<TimeData>("time");
  _parts.Randoms = MakeMap<RandomData>("randoms", metadata.Randoms.Enum());
  _parts.Counters = MakeMap<ICounterData>("counters", metadata.Counters.Enum());
  _parts.Stats = MakeMap<StatData>("stats", metadata.Stats.Enum());
  _parts.BiomesVisited = &Own<ListData<StringData>>("biomes_visited", MaxInt);
}

void UserClientData::ActivateAll() {
  for (const auto& [description, stat] : Stats()) stat.Activate();
  Time().Schedule().Activate();
}

void UserClientData::DeactivateAll() {
  Time().Schedule().Deactivate();
  for (const auto& [description, stat] : Stats()) stat.Deactivate();
}

RandomData& IUser::GetRandom(std::string_view id) const {
  return Randoms()[_metadata.Randoms.Get(id)];
}

ICounterData& IUser::GetCounter(std::string_view id) const {
  return Counters()[_metadata.Counters.Get(id)];
}

StatData& IUser::GetStat(std::string_view id) const {
  return Stats()[_metadata.Stats.Get(id)];
}

}  // namespace Zendrik::Shared
