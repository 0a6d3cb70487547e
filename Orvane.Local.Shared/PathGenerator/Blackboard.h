#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

// On a blackboard, the rules that choose the tiles of a path keep some numbers, such as the tiles since the last boss.
struct BlackboardDescription : Description {
  using Description::Description;

  std::vector<std::string> Counters;  // the keys, such as "since_boss"

  static void DeclareFields(Fields<BlackboardDescription> fields);
};

// For the blackboard "road" and the key "since_boss", this is "blackboard_road_counter_since_boss".
std::string WrapCounterId(std::string_view blackboardId, std::string_view counterId);

// The numbers are stored in counters of the player, which must exist in the configuration.
struct Blackboard : CompositeData {
  Blackboard(IUser& user, const BlackboardDescription& description) : Description(description), _user(user) {}

  const BlackboardDescription& Description;

  ICounterData& GetCounter(std::string_view key);
  void Clear();
  // Copies the values of similar keys from another blackboard: "next_boss" gets the value of "boss".
  void CopyState(Blackboard& source);
  // Returns a text such as "since_boss:12" for each key.
  std::vector<std::string> GetValues();

 private:
  IUser& _user;
  std::vector<std::pair<std::string, ICounterData*>> _found;  // makes GetCounter fast, as each tile needs the same few
};

}  // namespace Zendrik::Shared
