#pragma once

#include "Orvane.Local.Shared/Rewards/Reward.h"
#include "Zendrik.Scripts/Features/Hud/ClosesForPvp.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

// The windows that show whom the player will rob in the next heist, and how much they can get there. One is for usual
// heists, the other for mega heists.
namespace Zendrik::Game {

class AnalyticsModel;
struct MegaHeistEventModel;

struct HeistPopUpWindowModel : ModelAsset {
  StringReactivePropertyAsset Nickname, AvatarId, RewardAmount;
  SpriteReactivePropertyAsset RewardIcon;
  BooleanReactivePropertyAsset IsActive;
  TimeSpanReactivePropertyAsset Timer;  // how long the mega heist still goes on; not used for a usual heist
  VoidCommandAsset Click;

  static void DeclareFields(Framework::Fields<HeistPopUpWindowModel> fields);
};

class BaseHeistPopUpViewModel : public BlurSingletonViewModel<HeistPopUpWindowModel>, public IClosesAtPvpAlarm {
 public:
  BaseHeistPopUpViewModel(BlurController& blur, Shared::IUser& user, AnalyticsModel& analytics)
      : BlurSingletonViewModel(blur), _user(user), _analytics(analytics) {
    IsJustCapture = true;  // the game stands still behind the window, but isn't blurred
  }

 protected:
  // `screenName` is what the analytics call the window.
  void ShowTarget(const std::string& screenName);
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
