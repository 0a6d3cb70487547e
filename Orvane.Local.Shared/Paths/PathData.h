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
  BoolData IsNew{*this, "is_new", true};  // until the player has been here or further on
  IntData Stage{*this, "stage", 0, MaxInt, 1};

  void NextStage();
  // The tiles that a roll may end on when none in reach has weight left, by preference.
  const std::vector<std::string>& GetFreeTiles() const;

 private:
  IUser& _user;
};

}  // namespace Zendrik::Shared
