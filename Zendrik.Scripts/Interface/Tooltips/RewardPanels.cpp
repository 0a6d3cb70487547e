#include "Zendrik.Scripts/Interface/Tooltips/RewardPanels.h"

#include "Engine/Log/Logger.h"
#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

namespace Zendrik::Game {
namespace {

// Each function knows how to show some kinds of rewards.
std::vector<RewardPanelFactory::TryCreatePanel>& PanelFactories() {
  static std::vector<RewardPanelFactory::TryCreatePanel> factories;
  return factories;
}

// A reward in a counter is, for example, 10 energy.
Framework::Awaiter<std::optional<RewardPanel>> TryCreateCounterPanel(Shared::IUser& user,
                                                                     const Shared::Reward& source) {
  const auto* const reward = dynamic_cast<const Shared::CounterReward*>(&source);
  if (!reward || reward->Amount->IsDrawn()) co_return std::nullopt;

  // Read everything from the reward and the player now, for they may be destroyed during the load.
  const std::string counter = reward->Counter;
  const std::string amount = NumberFormatter::AsReward(reward->Amount->GetLong(user));

  const auto description = co_await ViewDescriptionManager::GetViewDescription<CounterViewDescription>(counter);
  if (!description) {
    Engine::Logger::LogWarning("Cannot find CounterViewDescription for counter - `" + counter + "`");
    co_return std::nullopt;
  }
  co_return RewardPanel{co_await description->Icons.GetIconByType(IconSizeType::Medium), amount};
}

const RewardPanelFactory counterPanels(&TryCreateCounterPanel);

}  // namespace

RewardPanelFactory::RewardPanelFactory(TryCreatePanel tryCreate) {
  PanelFactories().push_back(tryCreate);
}

// Some features have added functions for their own rewards to PanelFactories.
Framework::Awaiter<std::optional<RewardPanel>> RewardPanelFactory::TryCreate(Shared::IUser& user,
                                                                             const Shared::Reward& reward) {
  // Call all functions first, and only then wait for their results. Each function reads the player's state (`user`)
  // when it is called, and `user` may be destroyed during the wait.
  std::vector<Framework::Awaiter<std::optional<RewardPanel>>> answers;
  for (const TryCreatePanel tryCreate : PanelFactories()) answers.push_back(tryCreate(user, reward));
  for (const auto& answer : answers) {
    if (std::optional<RewardPanel> panel = co_await answer) co_return panel;
  }
  co_return std::nullopt;
}

}  // namespace Zendrik::Game
