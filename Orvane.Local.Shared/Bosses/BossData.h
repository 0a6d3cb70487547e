#pragma once

#include <memory>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

struct IAwardResult;

// Where the player stands with one boss on the current path.
struct BossData : CompositeData {
  BossData(IUser& user, const BossDescription& description) : Description(description), _user(user) {}

  const BossDescription& Description;
  BoolData Selected{*this, "selected"};  // it is the next to be fought, until it is killed
  BoolData Killed{*this, "killed"};
  BoolData Active{*this, "active"};  // it has been fought, and its reward is not yet taken

  void Select();
  // Gives an NpcCombatReward::Result. A fight that the player survives kills the boss.
  std::unique_ptr<const IAwardResult> Fight();
  void Kill();
  void Complete();
  void Clear();

 private:
  IUser& _user;
};

}  // namespace Zendrik::Shared
