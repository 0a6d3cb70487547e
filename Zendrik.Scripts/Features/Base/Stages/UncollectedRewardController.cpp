#include <optional>

#include "Zendrik.Scripts/Interface/Feedback/UnseenPrize.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"

namespace Zendrik::Game {

// What a stage brings is the player's at once, but the panel counts it in when it is shown, which may be after a way to
// the road and back.
class UncollectedRewardController final : Bindings {
 public:
  UncollectedRewardController(ClientData& clientData, IUIFeedbackContext& feedback) {
    Listen(clientData.RewardToShowInBuilder.OnAwardChanged,
           [this, &feedback](const Shared::IAwardResult& award) { _unseen.emplace(feedback).SetAward(award); });
  }

 private:
  std::optional<UnseenPrize> _unseen;
};

const Services<UncollectedRewardController> services;

}  // namespace Zendrik::Game
