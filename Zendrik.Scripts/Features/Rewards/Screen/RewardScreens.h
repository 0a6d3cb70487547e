#pragma once

#include "Zendrik.Scripts/Features/Rewards/EventBanner.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/BaseUniversalRewardScreen.h"
#include "Zendrik.Scripts/World/Cameras/RaycastLockers.h"

// The variants of the reward screen. Each has a view of its own.
namespace Zendrik::Shared {
struct UserInfoData;
}

namespace Zendrik::Game {

// The screen for most rewards.
class UniversalRewardScreenViewModel : public BaseUniversalRewardScreenViewModel {
 public:
  using BaseUniversalRewardScreenViewModel::BaseUniversalRewardScreenViewModel;

 private:
  Awaiter<> HideRewardViews() override;
};

// The screen for rewards from an event, a tournament or a gift. It also shows the banner of that event or gift. Call
// one of the Setup functions before Show.
class EventRewardScreenViewModel : public UniversalRewardScreenViewModel {
 public:
  using UniversalRewardScreenViewModel::UniversalRewardScreenViewModel;
  using Stash = std::shared_ptr<IUniversalRewardStash>;

  // Shows the event's name as the title, and the label below it.
  Awaiter<> SetupAsync(std::string eventId, Stash stash, std::string labelKey);
  // Shows the label as the title, and the event's name below it.
  Awaiter<> SetupTournamentAsync(std::string eventId, Stash stash, std::string labelKey);
  Awaiter<> SetupGiftRewardsAsync(std::string giftRewardId, Stash stash);
  Awaiter<> SetupWithBanner(SpriteReference banner, Stash stash, std::string titleKey, std::string descriptionKey);

  // If no Setup function was called, this logs an error, shows nothing, and never calls `completion`.
  void Show(Completion completion = {}) override;

 private:
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
  std::optional<Ref<Engine::Sprite>> _banner;  // empty until a Setup function is called; null if there is no banner
};

// How a meeting with another survivor has ended.
enum class EndPvpType { Greet, Win, Lose, Draw };

// The screen after a meeting with another survivor.
class PvpRewardScreenViewModel : public UniversalRewardScreenViewModel {
 public:
  PvpRewardScreenViewModel(BlurController& blur, AudioManager& audioManager, ClientData& clientData,
                           PopupManager& popupManager, ICollectionPackScreen& packScreen, AnalyticsModel* analytics,
                           Shared::IUser& user)
      : UniversalRewardScreenViewModel(blur, audioManager, clientData, popupManager, packScreen, analytics),
        _user(user) {}

  void Setup(const Shared::UserInfoData& enemyData, EndPvpType endType, std::shared_ptr<IUniversalRewardStash> stash,
             std::string titleKey);
  void Show(Completion completion = {}) override;

 private:
  Shared::IUser& _user;
  std::string _enemyName, _enemyAvatar;
};

// The screen for supplies from the mine.
class UniversalAutoRewardScreenViewModel : public BaseUniversalRewardScreenViewModel,
                                           public ILegacyPhysicRaycastLocker {
 public:
  using BaseUniversalRewardScreenViewModel::BaseUniversalRewardScreenViewModel;

 private:
  void HandleInstanceCreation() override;
  Awaiter<> HideRewardViews() override;
  void SkipHideAnimation() override { _items.SkipHideAnimation(/*first=*/0); }
  void CompleteCollect() override;
};

}  // namespace Zendrik::Game
