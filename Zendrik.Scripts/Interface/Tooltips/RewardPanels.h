#pragma once

#include <optional>
#include <string>

#include "Zendrik.Scripts/Interface/Tooltips/TooltipData.h"

namespace Zendrik::Game {

// How a tooltip shows one reward.
struct RewardPanel {
  Engine::Ref<Engine::Sprite> CounterIcon;
  std::string CounterText;
  std::optional<CardPackLook> Pack = {};
  std::shared_ptr<void> Loader = {};  // of the icon, where no look keeps it
};

// Counters are known here. A feature adds its own kinds of reward in its .cpp, answering nothing for all others:
//
//   const RewardPanelFactory packPanels(&TryCreatePackPanel);
struct RewardPanelFactory {
  using TryCreatePanel = Framework::Awaiter<std::optional<RewardPanel>> (*)(Shared::IUser&, const Shared::Reward&);
  explicit RewardPanelFactory(TryCreatePanel tryCreate);

  // Nothing for a reward that nobody knows, or that has no look.
  static Framework::Awaiter<std::optional<RewardPanel>> TryCreate(Shared::IUser& user, const Shared::Reward& reward);
};

}  // namespace Zendrik::Game
