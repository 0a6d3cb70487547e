#include <optional>

#include "Zendrik.Scripts/Interface/Feedback/UnseenPrize.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"

namespace Zendrik::Game {

// What a stage brings is the player's at once, but the panel counts it in when it is collected; or when they leave the
// base without that.
class UncollectedRewardController final : Bindings {
 public:
  UncollectedRewardController(ClientData& clientData, IUIFeedbackContext& feedback, GameStateMachineModel& states) {
    Listen(clientData.RewardToShowInBuilder.OnAwardChanged,
           [this, &feedback](const Shared::IAwardResult& award) { _unseen.emplace(feedback).SetAward(award); });
    Listen(states.OnGameStateChange, [this](IState*, IState& next) {
      if (!next.Is<BuilderState>() && !next.Is<EquipState>()) _unseen.reset();
    });
  }

 private:
  std::optional<UnseenPrize> _unseen;
};

const Services<UncollectedRewardController> services;

}  // namespace Zendrik::Game
