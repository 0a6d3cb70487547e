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

// The animations with which the screen opens after a meeting with another player. The index is the EndPvpType.
constexpr std::array SHOW_ANIMATION_KEYS{"GetRewardScreen_PvpFriendly_show", "GetRewardScreen_PvpWin_show",
                                         "GetRewardScreen_PvpLose_show", "GetRewardScreen_PvpDraw_show"};

}  // namespace

Awaiter<> UniversalRewardScreenViewModel::HideRewardViews() {
  // HideOneByOne completes while the first item is still disappearing. If there is only one item, use HideQuickly,
  // which waits until the item is invisible.
  const bool isOnlyItem = RewardItemCounterViewModels().size() == 1;
  return isOnlyItem ? _items.HideQuickly() : _items.HideOneByOne();
}

Awaiter<> EventRewardScreenViewModel::SetupAsync(std::string eventId, Stash stash, std::string labelKey) {
  const auto look = co_await ViewDescriptionManager::GetViewDescriptionOrPlain<EventViewDescription>(eventId);
  co_await SetupWithBanner(look->View->Banner, stash, look->View->Name, labelKey);
}

Awaiter<> EventRewardScreenViewModel::SetupTournamentAsync(std::string eventId, Stash stash, std::string labelKey) {
  const auto look = co_await ViewDescriptionManager::GetViewDescriptionOrPlain<EventViewDescription>(eventId);
  co_await SetupWithBanner(look->View->Banner, stash, labelKey, look->View->Name);
}

Awaiter<> EventRewardScreenViewModel::SetupGiftRewardsAsync(std::string giftRewardId, Stash stash) {
  const auto look = co_await ViewDescriptionManager::GetViewDescriptionOrPlain<GiftRewardViewDescription>(giftRewardId);
  co_await SetupWithBanner(look->Banner, stash, look->TitleKey, look->Name);
}

// Sets what the screen will show: a banner, texts, and the items of the reward (`stash`). ShowKey and HideKey name the
// animations with which it opens and closes.
Awaiter<> EventRewardScreenViewModel::SetupWithBanner(SpriteReference banner, Stash stash, std::string titleKey,
                                                      std::string descriptionKey) {
  const Ref<Engine::Sprite> sprite = co_await _sprites.LoadAssetAsync(banner);
  _banner = sprite;  // null without a banner; Show logs an error if _banner was never set
  Setup({.Stash = stash,
         .TitleKey = titleKey,
         .DescriptionKey = descriptionKey,
         .ShowKey = "GetRewardScreen_show_event",
         .HideKey = "GetRewardScreen_hide_event"});
}

void EventRewardScreenViewModel::Show(Completion completion) {
  // If no Setup function was called, there is nothing to show. The text of the error names another cause, but this is
  // the only one.
  if (!_banner) {
    Engine::Logger::LogError("EventViewDescription: doesn't implemented IEventBanner interface");
    return;
  }
  UniversalRewardScreenViewModel::Show(std::move(completion));
  const Ref<Engine::Sprite> banner = *_banner;  // null if the event has no banner
  Model().Banner.SetValue(banner);
  Model().IsBannerActive.SetValue(static_cast<bool>(banner));
}

void PvpRewardScreenViewModel::Setup(const Shared::UserInfoData& enemyData, EndPvpType endType,
                                     std::shared_ptr<IUniversalRewardStash> stash, std::string titleKey) {
  UniversalRewardScreenViewModel::Setup({.Stash = std::move(stash),
                                         .TitleKey = std::move(titleKey),
                                         .DescriptionKey = "",
                                         .ShowKey = SHOW_ANIMATION_KEYS.at(static_cast<std::size_t>(endType)),
                                         .HideKey = "GetRewardScreen_hide_pvp",
                                         .AnimateCollect = false});  // closes at once, without the animation HideKey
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

// This screen may show many items, so they disappear quickly.
Awaiter<> UniversalAutoRewardScreenViewModel::HideRewardViews() {
  return _items.HideQuickly();
}

void UniversalAutoRewardScreenViewModel::CompleteCollect() {
  _items.RemoveItemViews();
  Hide();
}

}  // namespace Zendrik::Game
