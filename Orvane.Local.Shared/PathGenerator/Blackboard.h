#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Orvane.Local.Shared/Descriptions/Descriptions.h"
#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

struct BlackboardDescription : Description {
  using Description::Description;

  std::vector<std::string> Counters;  // keys

  static void DeclareFields(Fields<BlackboardDescription> fields);
};

// The id of the player's counter that stands behind a key of a blackboard.
std::string WrapCounterId(std::string_view blackboardId, std::string_view counterId);

// What the rules that lay tiles remember from one tile to the next. It stores nothing itself: its counters are among
// the player's, and the configuration must have them.
struct Blackboard : CompositeData {
  Blackboard(IUser& user, const BlackboardDescription& description) : Description(description), _user(user) {}

  const BlackboardDescription& Description;

  ICounterData& GetCounter(std::string_view key);
  // Back to the counters' defaults.
  void Clear();
  // Each key takes the value of the first key of the source that contains it, or that it contains.
  void CopyState(Blackboard& source);
  // "key:value" for each.
  std::vector<std::string> GetValues();

 private:
  IUser& _user;
  std::vector<std::pair<std::string, ICounterData*>> _found;  // every tile asks for the same few
};

}  // namespace Zendrik::Shared
