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

// The animations with which the screen opens after the player has met another player. EndPvpType tells how the meeting
// has ended, and is the index of the animation.
constexpr std::array SHOW_ANIMATION_KEYS{"GetRewardScreen_PvpFriendly_show", "GetRewardScreen_PvpWin_show",
                                         "GetRewardScreen_PvpLose_show", "GetRewardScreen_PvpDraw_show"};

}  // namespace

// Called when the player collects the items. Lets them disappear one after the other.
Awaiter<> UniversalRewardScreenViewModel::HideRewardViews() {
  // HideOneByOne completes while the first item is still disappearing. If there is only one item, use HideQuickly,
  // which waits until the item is invisible.
  const bool isOnlyItem = RewardItemCounterViewModels().size() == 1;
  return isOnlyItem ? _items.HideQuickly() : _items.HideOneByOne();
}

// Prepares the screen for a reward from this event. The title is the event's name, and `labelKey` stands below it.
Awaiter<> EventRewardScreenViewModel::SetupAsync(std::string eventId, Stash stash, std::string labelKey) {
  const auto look = co_await ViewDescriptionManager::RequireViewDescription<EventViewDescription>(eventId);
  co_await SetupWithBanner(look->View->Banner, stash, look->View->Name, labelKey);
}

// Prepares the screen for a reward from this event. The title is `labelKey`, and the event's name stands below it.
Awaiter<> EventRewardScreenViewModel::SetupTournamentAsync(std::string eventId, Stash stash, std::string labelKey) {
  const auto look = co_await ViewDescriptionManager::RequireViewDescription<EventViewDescription>(eventId);
  co_await SetupWithBanner(look->View->Banner, stash, labelKey, look->View->Name);
}

// Prepares the screen for a gift, with the title, the name and the banner of that gift.
Awaiter<> EventRewardScreenViewModel::SetupGiftRewardsAsync(std::string giftRewardId, Stash stash) {
  const auto look = co_await ViewDescriptionManager::RequireViewDescription<GiftRewardViewDescription>(giftRewardId);
  co_await SetupWithBanner(look->Banner, stash, look->TitleKey, look->Name);
}

// Loads the banner, and then sets what the screen will show. `banner` may be empty: there is then no banner.
Awaiter<> EventRewardScreenViewModel::SetupWithBanner(SpriteReference banner, Stash stash, std::string titleKey,
                                                      std::string descriptionKey) {
  Ref<Engine::Sprite> sprite;
  if (!banner.Key.empty()) sprite = co_await _sprites.LoadAssetAsync(banner);
  _banner = sprite;  // null without a banner; Show logs an error if _banner was never set
  Setup({.Stash = stash,
         .TitleKey = titleKey,
         .DescriptionKey = descriptionKey,
         .ShowKey = "GetRewardScreen_show_event",
         .HideKey = "GetRewardScreen_hide_event"});
}

// Opens the screen. Besides the reward, it shows the banner that one of the Setup functions has loaded.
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

// Sets what the screen will show after a meeting with this other player (`enemyData`). The animation with which it
// opens depends on how the meeting has ended.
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

// Opens the screen after a meeting with another player. Besides the reward, it shows the names and avatars of both.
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

// Called when the player collects the items. This screen may show many of them, so they disappear quickly.
Awaiter<> UniversalAutoRewardScreenViewModel::HideRewardViews() {
  return _items.HideQuickly();
}

void UniversalAutoRewardScreenViewModel::CompleteCollect() {
  _items.RemoveItemViews();
  Hide();
}

}  // namespace Zendrik::Game
