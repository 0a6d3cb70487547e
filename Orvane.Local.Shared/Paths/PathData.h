#pragma once

#include <string>
#include <vector>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

// How far the player has come on one path.
struct PathData : CompositeData {
  PathData(IUser& user, const PathDescription& description) : Description(description), _user(user) {}

  const PathDescription& Description;
  BoolData IsOpened{*this, "opened"};
  BoolData IsNew{*this, "is_new", true};        // until the player starts this path or a later one
  IntData Stage{*this, "stage", 0, MaxInt, 1};  // begins with 1, and rises with each boss that the player beats

  void NextStage();
  // Returns the kinds of tile to which the dice may lead if those within reach are all used up. The preferred ones come
  // first.
  const std::vector<std::string>& GetFreeTiles() const;

 private:
  IUser& _user;
};

}  // namespace Zendrik::Shared
