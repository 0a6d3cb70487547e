#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"

#include "Engine/Log/Logger.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/UserInfoData.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Rewards/EventViewDescription.h"
#include "Zendrik.Scripts/Features/Rewards/RewardViewDescriptions.h"

namespace Zendrik::Game {
namespace {

const Services<UniversalRewardScreenViewModel, EventRewardScreenViewModel, PvpRewardScreenViewModel,
               UniversalAutoRewardScreenViewModel>
    services;

// By EndPvpType.
constexpr std::array SHOW_ANIMATION_KEYS{"GetRewardScreen_PvpFriendly_show", "GetRewardScreen_PvpWin_show",
                                         "GetRewardScreen_PvpLose_show", "GetRewardScreen_PvpDraw_show"};

}  // namespace

Awaiter<> UniversalRewardScreenViewModel::HideRewardViews() {
  // The last of several goes together with the screen.
  const bool isAlone = RewardItemCounterViewModels().size() == 1;
  const auto end = isAlone ? &IRewardItemView::HideCompletionAction : &IRewardItemView::NextDisappearAction;
  return _items.HideRewardViews(&IRewardItemView::HideCompletionAction, end);
}

Awaiter<> EventRewardScreenViewModel::SetupAsync(std::string eventId, Stash stash, std::string labelKey) {
  const auto look = co_await ViewDescriptionManager::RequireViewDescription<EventViewDescription>(eventId);
  co_await SetupWithBanner(look->View->Banner, stash, look->View->Name, labelKey);
}

Awaiter<> EventRewardScreenViewModel::SetupTournamentAsync(std::string eventId, Stash stash, std::string labelKey) {
  const auto look = co_await ViewDescriptionManager::RequireViewDescription<EventViewDescription>(eventId);
  co_await SetupWithBanner(look->View->Banner, stash, labelKey, look->View->Name);
}

Awaiter<> EventRewardScreenViewModel::SetupGiftRewardsAsync(std::string giftRewardId, Stash stash) {
  const auto look = co_await ViewDescriptionManager::RequireViewDescription<GiftRewardViewDescription>(giftRewardId);
  co_await SetupWithBanner(look->Banner, stash, look->TitleKey, look->Name);
}

Awaiter<> EventRewardScreenViewModel::SetupWithBanner(SpriteReference banner, Stash stash, std::string titleKey,
                                                      std::string descriptionKey) {
  _banner = banner.Key.empty() ? nullptr : co_await _sprites.LoadAssetAsync(banner);
  Setup({stash, titleKey, descriptionKey, "GetRewardScreen_show_event", "GetRewardScreen_hide_event"});
}

void EventRewardScreenViewModel::Show(Completion completion) {
  if (!_banner) return Engine::Logger::LogError("EventViewDescription: doesn't implemented IEventBanner interface");
  UniversalRewardScreenViewModel::Show(std::move(completion));
  Model().Banner.SetValue(*_banner);
  Model().IsBannerActive.SetValue(static_cast<bool>(*_banner));
}

void PvpRewardScreenViewModel::Setup(const Shared::UserInfoData& enemyData, EndPvpType endType,
                                     std::shared_ptr<IUniversalRewardStash> stash, std::string titleKey) {
  UniversalRewardScreenViewModel::Setup({std::move(stash), std::move(titleKey), "",
                                         SHOW_ANIMATION_KEYS.at(static_cast<std::size_t>(endType)),
                                         "GetRewardScreen_hide_pvp", false});
  _enemyName = enemyData.Name.Value().value_or("");
  _enemyAvatar = enemyData.Avatar.Value().value_or("");
}

void PvpRewardScreenViewModel::Show(Completion completion) {
  UniversalRewardScreenViewModel::Show(std::move(completion));
  Model().PlayerName.SetValue(_user.Name().Value().value_or(""));
  Model().EnemyName.SetValue(_enemyName);
  Model().PlayerAvatar.SetValue(_user.Avatar().Value().value_or(""));
  Model().EnemyAvatar.SetValue(_enemyAvatar);
}

void UniversalAutoRewardScreenViewModel::HandleInstanceCreation() {
  BaseUniversalRewardScreenViewModel::HandleInstanceCreation();
  Model().IsActiveScroll.SetValue(true);
}

Awaiter<> UniversalAutoRewardScreenViewModel::HideRewardViews() {
  return _items.HideRewardViews(&IRewardItemView::NextDisappearAction, &IRewardItemView::HideCompletionAction);
}

void UniversalAutoRewardScreenViewModel::CompleteCollect() {
  _items.RemoveItemViews();
  Hide();
}

}  // namespace Zendrik::Game
