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

// What lies over the global map: the mine's chest, and the button that leads back to the board.
class AutoRewardScreenViewModel : public SingletonViewModel<AutoRewardMapScreenModel>, public IAvailableForPopupView {
 public:
  AutoRewardScreenViewModel(Shared::IUser& user, AutoRewardPopUpNViewModel& popup, IAfkMiningData& mining);

  Framework::Event<> OnCloseEvent, OnOpenPopUpWindowEvent;

  // In each frame, while it has its view.
  void Tick();

 private:
  bool ReleaseInstanceOnHide() const override { return true; }
  void HandleBackButtonInternal() override;
  void HandleInstanceCreation() override;
  void HandleInstanceRelease() override;
  int ChestState() const;

  Shared::IUser& _user;
  AutoRewardPopUpNViewModel& _popup;
  IAfkMiningData& _mining;
  std::unique_ptr<CounterItemViewModel> _counterViewModel;
  std::deque<std::int64_t> _sendSupplyQueue;
  int _chestState = -1;
};

}  // namespace Zendrik::Game
