#pragma once

#include <map>

#include "AssetManagement/AssetLoader.h"
#include "Zendrik.Scripts/Features/Hud/ClosesForPvp.h"
#include "Zendrik.Scripts/Features/LiveEvents/Leaderboard/TournamentUsersList.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/ItemStashReward.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/RewardStash.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"

// The window that the player sees when a tournament is over. It shows the leaderboard and the player's place, and has a
// button that claims the prize.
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

  // Returns when the window is closed, whether or not the player has claimed the prize. Shows nothing if the player
  // isn't in the tournament's leaderboard.
  Awaiter<> ShowReward(TournamentEventModel& event, const TournamentEventView& view);

 private:
  bool ReleaseInstanceOnHide() const override { return true; }
  void HandleInstanceRelease() override;
  Awaiter<> Present(const Shared::TournamentDescription& tournament, int place, Ref<Engine::Sprite> scoreIcon);
  void ShowPrize(int place);
  Awaiter<> UntilRaised(const VoidCommandAsset& command);
  Awaiter<> InitializeStash(const Shared::Reward& reward);
  Awaiter<> Claim(const Shared::TournamentDescription& tournament);
  void QueuePackScreen(const PackResults& packs);

  Shared::IUser& _user;
  AudioManager& _audio;
  PopupManager& _popups;
  AnalyticsModel& _analytics;
  ICollectionPackScreen& _packScreen;
  AssetManagement::AssetLoader<Engine::Sprite> _spriteLoader;
  std::unique_ptr<TournamentScreenPinnedUsersListController> _usersListController;
  std::unique_ptr<RewardItemsPanelModelViewModel> _rewardItemsPanel;
  StashItems _stash;
  Framework::Tasks _showing;  // what goes on in the window; stopped when its view is released
};

// Queues the window with the prize as a popup when a tournament is over. If the player closes the window without
// claiming the prize, the window comes again when the server sends something new about the tournament, or when the
// player taps the tournament's icon.
class TournamentController : public IScopeStarter<SessionInstaller> {
 public:
  TournamentController(Shared::IUser& user, ClientData& clientData, PopupManager& popups,
                       TournamentRewardViewModel& screen)
      : _user(user), _clientData(clientData), _popups(popups), _screen(screen) {}

  Awaiter<> ScopeStartAsync(CancellationToken) override;
  // If the player can claim a prize, queues the window as a popup, and returns true. `trigger` says when the window may
  // open: PathIdle means as soon as the board is at rest, and Any, which is for a tap on the icon, means at once.
  bool TryShowTournamentReward(TournamentEventModel& event, PopupTriggerEvent trigger);

 private:
  bool CanClaim(const TournamentEventModel& event) const;
  Awaiter<> Run(TournamentEventModel& event, PopupTriggerEvent trigger);

  Shared::IUser& _user;
  ClientData& _clientData;
  PopupManager& _popups;
  TournamentRewardViewModel& _screen;
  // The tournaments whose windows are in the queue, and when each window may open. If a window was queued twice, only
  // the popup that was queued last shows it.
  std::map<const TournamentEventModel*, PopupTriggerEvent> _queuedTriggers;
  Bindings _bindings;
};

}  // namespace Zendrik::Game
