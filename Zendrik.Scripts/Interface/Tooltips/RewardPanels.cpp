#include "Zendrik.Scripts/Interface/Tooltips/RewardPanels.h"

#include "Engine/Log/Logger.h"
#include "Engine/Rendering/Sprite.h"
#include "Orvane.Local.Shared/Amounts/Amount.h"
#include "Orvane.Local.Shared/Counters/CounterRewards.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

namespace Zendrik::Game {
namespace {

std::vector<RewardPanelFactory::TryCreatePanel>& PanelFactories() {
  static std::vector<RewardPanelFactory::TryCreatePanel> factories;
  return factories;
}

Framework::Awaiter<std::optional<RewardPanel>> TryCreateCounterPanel(Shared::IUser& user,
                                                                     const Shared::Reward& source) {
  const auto* const reward = dynamic_cast<const Shared::CounterReward*>(&source);
  if (!reward) co_return std::nullopt;
  const std::string counter = reward->Counter, amount = NumberFormatter::AsReward(reward->Amount->GetLong(user));
  const auto look = co_await ViewDescriptionManager::GetViewDescription<CounterViewDescription>(counter);
  if (look) co_return RewardPanel{co_await look->Icons.GetIconByType(IconSizeType::Medium), amount};
  Engine::Logger::LogWarning("Cannot find CounterViewDescription for counter - `" + counter + "`");
  co_return std::nullopt;
}

const RewardPanelFactory counterPanels(&TryCreateCounterPanel);

}  // namespace

RewardPanelFactory::RewardPanelFactory(TryCreatePanel tryCreate) {
  PanelFactories().push_back(tryCreate);
}

Framework::Awaiter<std::optional<RewardPanel>> RewardPanelFactory::TryCreate(Shared::IUser& user,
                                                                             const Shared::Reward& reward) {
  // All look at the player before any of them waits.
  std::vector<Framework::Awaiter<std::optional<RewardPanel>>> answers;
  for (const TryCreatePanel tryCreate : PanelFactories()) answers.push_back(tryCreate(user, reward));
  for (const auto& answer : answers) {
    if (std::optional<RewardPanel> panel = co_await answer) co_return panel;
  }
  co_return std::nullopt;
}

}  // namespace Zendrik::Game
