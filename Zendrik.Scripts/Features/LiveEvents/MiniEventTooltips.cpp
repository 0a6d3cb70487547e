#include "AssetManagement/AssetLoader.h"
#include "Engine/Rendering/Sprite.h"
#include "Orvane.Local.Shared/LiveEvents/EventRewards.h"
#include "Orvane.Local.Shared/Rewards/RewardInspection.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Rewards/EventViewDescription.h"
#include "Zendrik.Scripts/Interface/Tooltips/RewardPanels.h"
#include "Zendrik.Scripts/Interface/Values/TimerView.h"

namespace Zendrik::Game {
namespace {

// Tooltips call this for each part of the reward that they list. A mini event is a boost that lasts for some time.
Framework::Awaiter<std::optional<RewardPanel>> TryCreateMiniEventPanel(Shared::IUser& user,
                                                                       const Shared::Reward& source) {
  const auto* const reward = dynamic_cast<const Shared::MiniEventReward*>(&source);
  if (!reward) co_return std::nullopt;

  const std::string time = TimeExtensions::ToFullTime(TimeSpan(Shared::AmountToShow(*reward->Amount, user)));
  const auto look = co_await ViewDescriptionManager::GetViewDescription<EventViewDescription>(reward->EventId);
  const auto* const view = look ? dynamic_cast<const IEventIcon*>(look->View.get()) : nullptr;
  if (!view) co_return std::nullopt;
  const auto loader = std::make_shared<AssetManagement::AssetLoader<Engine::Sprite>>();  // keeps the icon loaded
  const Engine::Ref<Engine::Sprite> icon = co_await loader->LoadAssetAsync(view->Icon);
  co_return RewardPanel{.CounterIcon = icon, .CounterText = time, .Loader = loader};
}

const RewardPanelFactory miniEventPanels(&TryCreateMiniEventPanel);

}  // namespace
}  // namespace Zendrik::Game
