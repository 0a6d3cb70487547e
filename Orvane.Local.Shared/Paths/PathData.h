#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

struct PathData : CompositeData {
  PathData(IUser& user, const PathDescription& description) : Description(description), _user(user) {}

  const PathDescription& Description;
  BoolData IsOpened{*this, "opened"};
  BoolData IsNew{*this, "is_new", true};        // until the player starts this path or a later one
  IntData Stage{*this, "stage", 0, MaxInt, 1};  // begins with 1, and rises with each boss that the player beats

  void NextStage();
  // The dice lead less and less often to a kind of tile on which the player has landed. If they can't lead to any tile
  // within reach any more, they lead to one of the kinds that this returns. The preferred ones come first.
  const std::vector<std::string>& GetFreeTiles() const;

 private:
  IUser& _user;
};

}  // namespace Zendrik::Shared
