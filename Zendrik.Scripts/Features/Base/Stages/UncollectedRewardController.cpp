#include "Orvane.Local.Shared/Counters/CounterDescription.h"
#include "Zendrik.Scripts/Features/Hud/CountersFeedbackContext.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/UniversalRewardsHelper.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {

// What a stage brings is the player's at once, but the panel counts it in when it is collected; or when they leave the
// base without that.
class UncollectedRewardController final : Bindings {
 public:
  UncollectedRewardController(ClientData& clientData, CountersFeedbackContext& counters,
                              GameStateMachineModel& states) {
    Listen(clientData.RewardToShowInBuilder.OnAwardChanged, [&counters](const Shared::IAwardResult& award) {
      std::int64_t supply = 0;
      for (const auto* change : UniversalRewardsHelper::GetBuildingUniversalRewards(award)) {
        if (change->Counter.Id() == "supply") supply += change->GetLongDiff();
      }
      counters.Supply.Withhold(supply);
    });
    Listen(states.OnGameStateChange, [&counters](IState*, IState& next) {
      if (!next.Is<BuilderState>() && !next.Is<EquipState>()) counters.Supply.Withhold(0);
    });
  }
};

const Services<UncollectedRewardController> services;

}  // namespace Zendrik::Game
