/*
 * Fills the CheckTypes enum with two kinds of value, each a list of ids plus captureless lambdas
 * that look an id up in a user. A new kind also has to be counted in MaxIdCount.
 */
#include "Orvane.Local.Shared/Messages/CheckType.h"

#include <algorithm>

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Randoms/RandomData.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Shared {

// DataGetter returns the part of the player's state that tells of changes, and ValueGetter the number in it.
CheckTypes::CheckTypes()
    : Counter("counter", *this,
              {.Ids = {"supply"},
               .DataGetter = [](IUser& user, std::string_view id) -> IData& { return user.GetCounter(id); },
               .ValueGetter = [](IUser& user, std::string_view id) -> std::int64_t {
                 return user.GetCounter(id).Amount();
               }}),
      Random(
          "random", *this,
          {.Ids = {"dice", "random_stage_reward", "random_stage_enemy", "random_tile", "fork_frequency"},
           .DataGetter = [](IUser& user, std::string_view id) -> IData& { return user.GetRandom(id); },
           .ValueGetter = [](IUser& user, std::string_view id) -> std::int64_t { return user.GetRandom(id).Seed(); }}) {
}

// With one counter id and five random ids this gives 5. It is a common bound for both kinds, so
// passing it doesn't mean that an index fits the shorter list.
int CheckTypes::MaxIdCount() const {
  return static_cast<int>(std::max(Counter.Ids.size(), Random.Ids.size()));
}

}  // namespace Zendrik::Shared
