#pragma once

#include <list>

#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Zendrik.Scripts/Features/LiveEvents/Panel/EventsPanel.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/MultipleViewModel.h"

namespace Zendrik::Game {

struct ClientData;
class FlaggedButton;
class HeistPopUpWindowViewModel;
struct MegaHeistEventModel;
class MegaHeistPopUpWindowViewModel;
class RollBetService;

struct HeistIconModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive, TimerState, IsActiveBet;
  StringReactivePropertyAsset Nickname, AvatarId, Title, Rate, RewardAmount;
  SpriteReactivePropertyAsset RewardIcon;
  Int32ReactivePropertyAsset State;         // 1 during a mega heist, otherwise 0
  Int32ReactivePropertyAsset MaxRateState;  // 1 if the player has made the highest bet that they can, otherwise 0
  TimeSpanReactivePropertyAsset Timer;
  AnimationReactivePropertyAsset Body;
  ReferenceProperty<FlaggedButton> Click;

  static void DeclareFields(Framework::Fields<HeistIconModel> fields);
};

// The icon that shows whom the player will rob in the next heist, and how much they can get. During a mega heist, which
// is an event in which heists bring more than usual, the icon has another look.
class HeistIconViewModel : public MultipleViewModel<HeistIconModel>, public IEventIconViewModel {
 public:
  HeistIconViewModel(const ViewParent& parent, Shared::IUser& user, ClientData& clientData, RollBetService& bets,
                     EventsPanelViewModel& panel, HeistPopUpWindowViewModel& popUp,
                     MegaHeistPopUpWindowViewModel& megaPopUp);

  int Order() const override { return 20; }
  void SetChildIndex(int index) override;
  void PlayShowAnimation(float delay) override;
  void Tick() override;

 private:
  enum class HeistIconState { None, Default, Mega };
  static constexpr const char *SHOW_ANIMATION_KEY = "HUD_MiniEventIcon", *HIDE_ANIMATION_KEY = "HUD_MiniEventIcon_hide";

  void HandleInstanceCreation() override;
  HeistIconState WantedState() const;
  // Returns what the player gets if the heist goes as well as it can.
  const Shared::Reward& BestPossibleReward() const;
  Awaiter<> SwitchView();
  void ShowWantedState();
  void Refresh();
  void ShowTarget();
  void ShowBet();
  void ShowLoot();
  Awaiter<> LoadRewardIcon(std::string counterId);

  Shared::IUser& _user;
  RollBetService& _bets;
  EventsPanelViewModel& _panel;
  HeistPopUpWindowViewModel& _popUp;
  MegaHeistPopUpWindowViewModel& _megaPopUp;
  MegaHeistEventModel* const _megaHeist;  // null if the configuration has another kind of event with this id
  HeistIconState _activeState = HeistIconState::None;
  bool _isSwitching = false;   // SwitchView is hiding the icon
  bool _needsRefresh = false;  // something that the icon shows has changed
  std::list<Shared::SharedDataObserver> _observers;
  std::optional<Shared::SharedDataObserver> _rewardObserver;
};

}  // namespace Zendrik::Game
