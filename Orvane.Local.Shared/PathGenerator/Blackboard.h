#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

// The rules that choose the tiles of a path keep some numbers on a blackboard. This lists the keys of these numbers.
// For example, "since_boss" is how many tiles have come since the last boss.
struct BlackboardDescription : Description {
  using Description::Description;

  std::vector<std::string> Counters;  // the keys, such as "since_boss"

  static void DeclareFields(Fields<BlackboardDescription> fields);
};

// Returns the id of the player's counter in which the blackboard keeps the value of a key. For the blackboard "road"
// and the key "since_boss", that is "blackboard_road_counter_since_boss".
std::string WrapCounterId(std::string_view blackboardId, std::string_view counterId);

// The numbers that the rules of a path remember while they choose one tile after another, such as how many tiles have
// come since the last boss. They are stored in counters of the player, which must exist in the configuration.
struct Blackboard : CompositeData {
  Blackboard(IUser& user, const BlackboardDescription& description) : Description(description), _user(user) {}

  const BlackboardDescription& Description;

  // Returns the counter for the key, such as "since_boss".
  ICounterData& GetCounter(std::string_view key);
  // Sets all counters to their default values.
  void Clear();
  // Copies values from another blackboard. Keys needn't be equal: it is enough if one is a part of the other. For
  // example, "next_boss" gets the value of "boss". If several keys match, the first one counts.
  void CopyState(Blackboard& source);
  // Returns a text such as "since_boss:12" for each key.
  std::vector<std::string> GetValues();

 private:
  IUser& _user;
  std::vector<std::pair<std::string, ICounterData*>> _found;  // makes GetCounter fast, as each tile needs the same few
};

}  // namespace Zendrik::Shared
