#pragma once

#include <memory>

#include "Orvane.Local.Shared/Descriptions/Forward.h"
#include "Orvane.Local.Shared/Replication/SharedData.h"

namespace Zendrik::Shared {

struct IAwardResult;

// How far the player has come with one boss of the current location: Select begins the meeting, Fight decides it, and
// Complete ends it when the player has got the reward.
struct BossData : CompositeData {
  BossData(IUser& user, const BossDescription& description) : Description(description), _user(user) {}

  const BossDescription& Description;
  BoolData Selected{*this, "selected"};  // the player meets this boss again and again until they beat it
  BoolData Killed{*this, "killed"};      // the player has beaten it, and hasn't got the reward yet
  BoolData Active{*this, "active"};      // the two have fought, and the player hasn't got the reward yet

  void Select();
  // The player wins if they survive. Returns an NpcCombatReward::Result.
  std::unique_ptr<const IAwardResult> Fight();
  void Kill();
  void Complete();
  void Clear();  // when a new path begins

 private:
  IUser& _user;
};

}  // namespace Zendrik::Shared
