#include "Engine/Frames/Waits.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"
#include "Zendrik.Scripts/Features/Rewards/Stashes/RewardStash.h"
#include "Zendrik.Scripts/Features/Social/SocialBindings.h"
#include "Zendrik.Scripts/Interface/Screens/AvailableForPopupViewObserver.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/Session/Social/SocialServiceModel.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {
namespace {

// Pays for a bound social account. The reward comes up at once, over the screen whose button has bound it, unless
// another reward or a duel is being shown, or a lesson lets nothing else be pressed.
class SocialConnectedRewardController final : public IStateTickable<PathState> {
 public:
  SocialConnectedRewardController(UniversalRewardScreenViewModel& screen, Shared::IUser& user,
                                  SocialBindingModel& bindings, const SocialServiceData& data,
                                  IUIFeedbackContext& feedback, AvailableForPopupViewObserver& screens)
      : _screen(screen), _user(user), _bindings(bindings), _data(data), _feedback(feedback), _screens(screens) {}

  void StateTick() override {
    for (const SocialServiceInfo& network : _data.Networks()) {
      if (_isShowing || IsScreenTaken()) return;
      if (!network.HasConnectedAction() || _bindings.GetBindUserId(network.Type).Value().empty()) continue;
      const Shared::ActionDescription& action = _user.Metadata().Actions.Get(network.ConnectedAction);
      if (action.Check(_user).IsRight()) Forget(Reward(action, network.Type));
    }
  }

 private:
  bool IsScreenTaken() const {
    return _screen.IsShowed() || _screen.IsShowPending() || _screens.ManualBlockFlag.Value() ||
           UiBlockController::Instance().IsActive();
  }

  Awaiter<> Reward(const Shared::ActionDescription& action, Network::SocialType type) {
    _isShowing = true;
    Shared::ConstFlag holdsCounters{true};
    _feedback.GlobalCurrencyFlag.AddUniqueFlag(holdsCounters);
    const Shared::IMakeResult made = action.Make(_user);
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
