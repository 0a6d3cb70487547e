#include "Orvane.Local.Shared/Messages/CheckType.h"

#include <algorithm>

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

CheckTypes::CheckTypes()
    : Counter("counter", *this,
              {{"supply"},
               [](IUser& user, std::string_view id) -> IData& { return user.GetCounter(id); },
               [](IUser& user, std::string_view id) -> std::int64_t { return user.GetCounter(id).Amount(); }}),
      Random("random", *this,
             {{"dice", "random_stage_reward", "random_stage_enemy", "random_tile", "fork_frequency"},
              [](IUser& user, std::string_view id) -> IData& { return user.GetRandom(id); },
              [](IUser& user, std::string_view id) -> std::int64_t { return user.GetRandom(id).Seed(); }}) {}

int CheckTypes::MostIds() const {
  return static_cast<int>(std::max(Counter.Ids.size(), Random.Ids.size()));
}

}  // namespace Zendrik::Shared
