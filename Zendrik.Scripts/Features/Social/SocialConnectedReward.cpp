#include "Engine/Frames/Waits.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/RewardStash.h"
#include "Zendrik.Scripts/Features/Social/SocialBindings.h"
#include "Zendrik.Scripts/Interface/Screens/AvailableForPopupViewObserver.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/Session/Running/Presence.h"
#include "Zendrik.Scripts/Session/Social/SocialServiceModel.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {
namespace {

// The reward for connecting a social account is shown at once, over the screen on which the player has pressed the
// button. But it has to wait while another reward or a fight is being shown, or while a lesson has locked the screen.
class SocialConnectedRewardController final : public IStateTickable<PathState> {
 public:
  SocialConnectedRewardController(UniversalRewardScreenViewModel& screen, Shared::IUser& user,
                                  SocialBindingModel& bindings, const SocialServiceData& data,
                                  IUIFeedbackContext& feedback, AvailableForPopupViewObserver& screens)
      : _screen(screen), _user(user), _bindings(bindings), _data(data), _feedback(feedback), _screens(screens) {}

  void StateTick() override {
    for (const SocialServiceInfo& network : _data.Networks()) {
      if (_isShowing || IsScreenTaken() || !IsPlayerHere()) return;
      if (!network.HasConnectedAction()) continue;  // there is no reward for this network
      const bool isConnected = !_bindings.GetBindUserId(network.Type).Value().empty();
      if (!isConnected) continue;

      const Shared::ActionDescription& action = _user.Metadata().Actions.Get(network.ConnectedAction);
      const bool isAvailable = action.Check(_user).IsRight();
      if (isAvailable) Forget(GiveReward(action, network.Type));
    }
  }

 private:
  bool IsScreenTaken() const {
    return _screen.IsShowed() || _screen.IsShowPending() || _screens.ManualBlockFlag.Value() ||
           UiBlockController::Instance().IsActive();
  }

  // The caller has checked that `action`, which gives the reward, is allowed now.
  Awaiter<> GiveReward(const Shared::ActionDescription& action, Network::SocialType type) {
    _isShowing = true;

    // Until the player has seen the reward, the HUD shows the old numbers.
    Shared::ConstFlag holdsCounters{true};
    _feedback.GlobalCurrencyFlag.AddUniqueFlag(holdsCounters);
    const Shared::IMakeResult made = action.Make(_user);

    // `stash` is the list of prizes for the reward screen. While it loads their icons, another screen may open.
    const auto stash = std::make_shared<UniversalCompleteRewardStash>();
    co_await stash->InitializeStash(*made.AsRight().AwardResult, _screen.IconSettings());
    while (IsScreenTaken()) co_await Engine::NextFrame();
    _screen.Setup({.Stash = stash, .TitleKey = std::string(Network::ConnectionRewardTitleOf(type))});
    _screen.Show();
    co_await _screen.WaitUntilHidden();

    _feedback.GlobalCurrencyFlag.RemoveFlag(holdsCounters);
    _isShowing = false;
  }

  UniversalRewardScreenViewModel& _screen;
  Shared::IUser& _user;
  SocialBindingModel& _bindings;
  const SocialServiceData& _data;
  IUIFeedbackContext& _feedback;
  AvailableForPopupViewObserver& _screens;
  bool _isShowing = false;
};

const Services<SocialConnectedRewardController> services;

}  // namespace
}  // namespace Zendrik::Game
