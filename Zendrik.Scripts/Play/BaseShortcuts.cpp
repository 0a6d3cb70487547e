#include "Zendrik.Scripts/Play/BaseShortcuts.h"

#include <fmt/format.h>

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Base/BuildingDamageData.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/UserClientData.h"
#include "Zendrik.Scripts/Play/SteppedGame.h"

namespace Zendrik::Game {

void BuildUpTo(SteppedGame& game, std::string_view nextBuildingId) {
  game.WaitForServer();
  game.Quit();  // the next start loads the state that is changed here
  Shared::IUser& user = game.ServerUser();
  const auto& actions = user.Metadata().Actions;
  // The configuration lists buildings and weapons in the order in which players build them.
  for (const Shared::BuildingDescription& description : user.Metadata().Buildings) {
    // When all buildings of a base are finished, go on to the next base.
    const Shared::BuilderDescription& base = Shared::GetCurrentBuilder(user).Description;
    if (Shared::BuilderIsFinalGrade(user, base)) actions.Get(base.NextBuilderAction).Reward->Award(user);
    if (description.Id() == nextBuildingId) break;

    // The player only gets the reward of the action, which is the upgrade, and pays nothing.
    const Shared::BuildingData& building = user.GetBuilding(description.Id());
    while (!building.IsFinalGrade()) actions.Get(building.Grade().UpgradeAction).Reward->Award(user);
  }
  game.Start();
}

// Each digit of `chests` is a raid on the chest with this number.
void DamageChests(SteppedGame& game, std::string_view chests) {
  game.WaitForServer();
  game.Quit();  // the next start loads the state that is changed here
  Shared::IUser& user = game.ServerUser();
  const auto [base, stage] = Shared::TryGetBuildingDataForDamage(user).value();  // what the next raid damages
  for (const char digit : chests) {
    const int chest = digit - '0';
    Shared::UserInfoData raider;
    constexpr int power = 100;
    raider.Set("Raider", fmt::format("avatar_{}", chest + 1), power);
    user.RaidChestsDamage().Damage(base, stage, Shared::RaidChestDescription::Enum()[chest], raider);
  }
  game.Start();
}

}  // namespace Zendrik::Game
