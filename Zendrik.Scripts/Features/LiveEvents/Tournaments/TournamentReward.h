#pragma once

#include <map>

#include "AssetManagement/AssetLoader.h"
#include "Zendrik.Scripts/Features/Hud/ClosesForPvp.h"
#include "Zendrik.Scripts/Features/LiveEvents/Leaderboard/TournamentUsersList.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/ItemStashReward.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"

// The end of a tournament: its leaderboard, the player's place, and the button that claims the prize.
namespace Zendrik::Game {

class AnalyticsModel;
class AudioManager;
struct ClientData;
class ICollectionPackScreen;
class PopupManager;
enum class PopupTriggerEvent;
class RewardItemsPanelModelViewModel;
class TournamentEventModel;
struct TournamentEventView;
class UIManager;

struct TournamentRewardModel : TournamentListModel {
  BooleanReactivePropertyAsset IsActive;
  SpriteReactivePropertyAsset Banner;
  StringReactivePropertyAsset TournamentName, PlaceNumber;
  Int32ReactivePropertyAsset PlaceStateGroup;
  UIBindingBrainPropertyAsset RewardPanel;
  AnimationReactivePropertyAsset Animation;
  VoidCommandAsset Accept;
  VoidCommandAsset ShowClipEvent, OpenRewards;  // raised by the clip "TournamentReward_show"

  static void DeclareFields(Framework::Fields<TournamentRewardModel> fields);
};

class TournamentRewardViewModel : public BlurSingletonViewModel<TournamentRewardModel>, public IClosesAtPvpStart {
 public:
  TournamentRewardViewModel(BlurController& blur, Shared::IUser& user, AudioManager& audio, PopupManager& popups,
                            AnalyticsModel& analytics, UIManager& hud, ICollectionPackScreen& packScreen);
  ~TournamentRewardViewModel() override;

  // Over when it has gone, claimed or not; at once without an entry of the server's.
  Awaiter<> ShowReward(TournamentEventModel& event, const TournamentEventView& view);

 private:
  bool ReleaseInstanceOnHide() const override { return true; }
  void HandleInstanceRelease() override;
  Awaiter<> Present(const Shared::TournamentDescription& tournament, int place, Ref<Engine::Sprite> scoreIcon);
  Awaiter<> Raised(const VoidCommandAsset& command);
  Awaiter<> InitializeStash(const Shared::Reward& reward);
  Awaiter<> Claim(const Shared::TournamentDescription& tournament);

  Shared::IUser& _user;
  AudioManager& _audio;
  PopupManager& _popups;
  AnalyticsModel& _analytics;
  ICollectionPackScreen& _packScreen;
  AssetManagement::AssetLoader<Engine::Sprite> _spriteLoader;
  std::unique_ptr<TournamentScreenPinnedUsersListController> _usersListController;
  std::unique_ptr<RewardItemsPanelModelViewModel> _rewardItemsPanel;
  StashItems _stash;
  Framework::Tasks _showing;
};

// Queues that popup for a finished tournament. One that was closed unclaimed comes again with the next news of it, or
// with a tap.
class TournamentController : public IScopeStarter<SessionInstaller> {
 public:
  TournamentController(Shared::IUser& user, ClientData& clientData, PopupManager& popups,
                       TournamentRewardViewModel& screen)
      : _user(user), _clientData(clientData), _popups(popups), _screen(screen) {}

  Awaiter<> ScopeStartAsync(CancellationToken) override;
  // False where there is nothing to claim. With the trigger Any, as for a tap, it takes the place of the popup that
  // still waits to come up by itself.
  bool TryShowTournamentReward(TournamentEventModel& event, PopupTriggerEvent trigger);

 private:
  bool CanClaim(const TournamentEventModel& event) const;
  Awaiter<> Run(TournamentEventModel& event, PopupTriggerEvent trigger);

  Shared::IUser& _user;
  ClientData& _clientData;
  PopupManager& _popups;
  TournamentRewardViewModel& _screen;
  // The trigger of the popup that is to show each; any other of the same event shows nothing.
  std::map<const TournamentEventModel*, PopupTriggerEvent> _queued;
  Bindings _bindings;
};

}  // namespace Zendrik::Game
