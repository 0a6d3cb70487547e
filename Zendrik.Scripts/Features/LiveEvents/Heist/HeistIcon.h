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
  Int32ReactivePropertyAsset State;         // 1 during a mega heist
  Int32ReactivePropertyAsset MaxRateState;  // 1 at the highest bet that can be made
  TimeSpanReactivePropertyAsset Timer;
  AnimationReactivePropertyAsset Body;
  ReferenceProperty<FlaggedButton> Click;

  static void DeclareFields(Framework::Fields<HeistIconModel> fields);
};

// The target of the next heist. It comes with the first that the server has chosen, shows the last until there is
// another, and goes and comes again when the mega heist begins or ends.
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
  const Shared::Reward& MaxReward() const;
  Awaiter<> SwitchView();
  void Refresh();
  Awaiter<> LoadRewardIcon(std::string counterId);

  Shared::IUser& _user;
  RollBetService& _bets;
  EventsPanelViewModel& _panel;
  HeistPopUpWindowViewModel& _popUp;
  MegaHeistPopUpWindowViewModel& _megaPopUp;
  MegaHeistEventModel* const _megaHeist;  // null where the event is of another kind
  HeistIconState _activeState = HeistIconState::None;
  bool _isSwitching = false, _isStale = false;
  std::list<Shared::SharedDataObserver> _observers;
  std::optional<Shared::SharedDataObserver> _rewardObserver;
};

}  // namespace Zendrik::Game
