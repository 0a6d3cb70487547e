#pragma once

#include <optional>
#include <string>

#include "Zendrik.Scripts/Interface/Tooltips/TooltipData.h"

namespace Zendrik::Game {

// What a tooltip shows of one reward.
struct RewardPanel {
  Engine::Ref<Engine::Sprite> CounterIcon;
  std::string CounterText;
  std::optional<CardPackLook> Pack = {};
  std::shared_ptr<void> Loader = {};  // keeps the icon loaded, if nothing else does
};

// Lets a feature say how its rewards look in a tooltip. The function returns nothing if it doesn't know the reward:
//
//   const RewardPanelFactory packPanels(&TryCreatePackPanel);
struct RewardPanelFactory {
  using TryCreatePanel = Framework::Awaiter<std::optional<RewardPanel>> (*)(Shared::IUser&, const Shared::Reward&);
  explicit RewardPanelFactory(TryCreatePanel tryCreate);

  static Framework::Awaiter<std::optional<RewardPanel>> TryCreate(Shared::IUser& user, const Shared::Reward& reward);
};

}  // namespace Zendrik::Game
