#pragma once

#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Zendrik.Scripts/Features/Hud/ClosesForPvp.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

// Whose storage the next heist will be at, and the most that it brings.
namespace Zendrik::Game {

class AnalyticsModel;
struct MegaHeistEventModel;

struct HeistPopUpWindowModel : ModelAsset {
  StringReactivePropertyAsset Nickname, AvatarId, RewardAmount;
  SpriteReactivePropertyAsset RewardIcon;
  BooleanReactivePropertyAsset IsActive;
  TimeSpanReactivePropertyAsset Timer;  // of a mega heist
  VoidCommandAsset Click;

  static void DeclareFields(Framework::Fields<HeistPopUpWindowModel> fields);
};

class BaseHeistPopUpViewModel : public BlurSingletonViewModel<HeistPopUpWindowModel>, public IClosesAtPvpAlarm {
 public:
  BaseHeistPopUpViewModel(BlurController& blur, Shared::IUser& user, AnalyticsModel& analytics)
      : BlurSingletonViewModel(blur), _user(user), _analytics(analytics) {
    IsJustCapture = true;
  }

 protected:
  void ShowTarget(const std::string& screenName);
  // The last of these counters in the reward.
  Awaiter<> SetReward(const Shared::Reward& reward, std::vector<std::string> counters);

 private:
  bool ReleaseInstanceOnHide() const override { return true; }

  Shared::IUser& _user;
  AnalyticsModel& _analytics;
  Subscription _click = Model().Click.Listen(On<&BaseHeistPopUpViewModel::Close>(this));
};

class HeistPopUpWindowViewModel : public BaseHeistPopUpViewModel {
 public:
  using BaseHeistPopUpViewModel::BaseHeistPopUpViewModel;

  void ShowHeist(const Shared::Reward& reward);
};

class MegaHeistPopUpWindowViewModel : public BaseHeistPopUpViewModel, public IStateTickable<PathState> {
 public:
  using BaseHeistPopUpViewModel::BaseHeistPopUpViewModel;

  void ShowHeist(const Shared::Reward& reward, MegaHeistEventModel& event);
  void StateTick() override;

 private:
  Awaiter<> SetVisibleReward(const Shared::Reward& reward);

  MegaHeistEventModel* _event = nullptr;
};

}  // namespace Zendrik::Game
