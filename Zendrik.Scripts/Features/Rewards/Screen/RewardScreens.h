#pragma once

#include "Zendrik.Scripts/Features/Rewards/EventBanner.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/BaseUniversalRewardScreen.h"
#include "Zendrik.Scripts/World/Cameras/RaycastLockers.h"

// The variants of the reward screen, each a singleton with a view of its own.
namespace Zendrik::Shared {
struct UserInfoData;
}

namespace Zendrik::Game {

// For most rewards. Each item goes when the one after it has gone.
class UniversalRewardScreenViewModel : public BaseUniversalRewardScreenViewModel {
 public:
  using BaseUniversalRewardScreenViewModel::BaseUniversalRewardScreenViewModel;

 private:
  Awaiter<> HideRewardViews() override;
};

// Under the banner of the event, the tournament or the gift. The set-ups fail for one without a look.
class EventRewardScreenViewModel : public UniversalRewardScreenViewModel {
 public:
  using UniversalRewardScreenViewModel::UniversalRewardScreenViewModel;
  using Stash = std::shared_ptr<IUniversalRewardStash>;

  // The event's name is the title, and the label stands below it ...
  Awaiter<> SetupAsync(std::string eventId, Stash stash, std::string labelKey);
  // ... or the other way round.
  Awaiter<> SetupTournamentAsync(std::string eventId, Stash stash, std::string labelKey);
  Awaiter<> SetupGiftRewardsAsync(std::string giftRewardId, Stash stash);
  // The banner may refer to nothing.
  Awaiter<> SetupWithBanner(SpriteReference banner, Stash stash, std::string titleKey, std::string descriptionKey);

  // Without a set-up it logs an error, and neither shows nor completes.
  void Show(Completion completion = {}) override;

 private:
  AssetManagement::AssetLoader<Engine::Sprite> _sprites;
  std::optional<Ref<Engine::Sprite>> _banner;
};

// How an encounter with another player has ended.
enum class EndPvpType { Greet, Win, Lose, Draw };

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

// For what was mined while the player was away. Its items scroll, and go close behind each other.
class UniversalAutoRewardScreenViewModel : public BaseUniversalRewardScreenViewModel,
                                           public ILegacyPhysicRaycastLocker {
 public:
  using BaseUniversalRewardScreenViewModel::BaseUniversalRewardScreenViewModel;

 private:
  void HandleInstanceCreation() override;
  Awaiter<> HideRewardViews() override;
  void SkipHideAnimation() override { _items.SkipHideAnimation(0); }
  void CompleteCollect() override;
};

}  // namespace Zendrik::Game
