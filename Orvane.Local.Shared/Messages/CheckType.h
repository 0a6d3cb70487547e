#pragma once

#include <string_view>
#include <vector>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"
#include "Orvane.Local.Shared/Replication/StaticItem.h"

namespace Zendrik::Shared {

// A kind of value whose history a CheatCheckRequest can hold.
struct CheckRules {
  std::vector<std::string_view> Ids;  // of the counters or random streams that can be checked
  IData& (*DataGetter)(IUser& user, std::string_view id);
  std::int64_t (*ValueGetter)(IUser& user, std::string_view id);
};
using CheckType = StaticItem<struct CheckTypes, CheckRules>;
struct CheckTypes : Enum<CheckType> {
  CheckTypes();

  CheckType Counter;
  CheckType Random;

  // The index in a CheatCheckRequest can't be higher.
  int MaxIdCount() const;
};

}  // namespace Zendrik::Shared
