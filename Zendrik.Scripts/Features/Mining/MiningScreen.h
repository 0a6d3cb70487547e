#pragma once

#include <deque>

#include "Zendrik.Scripts/Features/Mining/AfkMiningData.h"
#include "Zendrik.Scripts/Features/Rewards/Items/CounterItemViewModel.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"
#include "Zendrik.Scripts/Interface/Screens/AvailableForPopupViewObserver.h"

namespace Zendrik::Game {

class AutoRewardPopUpNViewModel;

struct AutoRewardMapScreenModel : ModelAsset {
  BooleanReactivePropertyAsset IsActive, HideCloseBtn, ChestActive, BottomPanelActive;
  StringReactivePropertyAsset ElapsedTime, MaxTime, MiningInfo;
  SingleReactivePropertyAsset Progress;
  Int32ReactivePropertyAsset ChestState;
  UIBindingBrainPropertyAsset CounterPerMinute;
  AnimationReactivePropertyAsset SupplySendAnimation;
  VoidCommandAsset Close, OpenPopUpReward;

  static void DeclareFields(Framework::Fields<AutoRewardMapScreenModel> fields);
};

// What is shown over the map: the mine's chest, and the button that leads back to the board.
class AutoRewardScreenViewModel : public SingletonViewModel<AutoRewardMapScreenModel>, public IAvailableForPopupView {
 public:
  AutoRewardScreenViewModel(Shared::IUser& user, AutoRewardPopUpNViewModel& popup, IAfkMiningData& mining);

  Framework::Event<> OnCloseEvent;            // the player wants to leave the map
  Framework::Event<> OnOpenPopUpWindowEvent;  // the player has tapped the chest

  // Called in each frame.
  void Tick();

 private:
  bool ReleaseInstanceOnHide() const override { return true; }
  void HandleBackButtonInternal() override;
  void HandleInstanceCreation() override;
  void HandleInstanceRelease() override;
  void CreateRateLabel();
  void ListenToSupplies();
  void ShowTimes();
  void ShowRate();
  void ShowChest();
  void ShowNextSupply();
  int ChestState() const;

  Shared::IUser& _user;
  AutoRewardPopUpNViewModel& _popup;
  IAfkMiningData& _mining;
  std::unique_ptr<CounterItemViewModel> _counterViewModel;
  std::deque<std::int64_t> _sendSupplyQueue;  // amounts of supplies that have arrived, but haven't been shown yet
  int _chestState = -1;                       // the result of ChestState in the last frame
};

}  // namespace Zendrik::Game
