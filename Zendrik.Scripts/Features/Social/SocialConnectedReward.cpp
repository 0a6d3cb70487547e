#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Hud/IHudBoard.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"
#include "Zendrik.Scripts/Features/Social/SocialBindings.h"
#include "Zendrik.Scripts/Interface/Feedback/UnseenPrize.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Screens/AvailableForPopupViewObserver.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"
#include "Zendrik.Scripts/Session/Social/SocialServiceModel.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {
namespace {

// Pays for a bound social account. The reward waits for its turn, but comes up over a screen of the player's own: its
// button may have bound the account.
class SocialConnectedRewardController final : public IStateTickable<PathState> {
 public:
  SocialConnectedRewardController(UniversalRewardScreenViewModel& screen, Shared::IUser& user,
                                  SocialBindingModel& bindings, const SocialServiceData& data,
                                  IUIFeedbackContext& feedback, PopupManager& popups,
                                  AvailableForPopupViewObserver& screens, IHudBoard& board)
      : _screen(screen),
        _user(user),
        _bindings(bindings),
        _data(data),
        _feedback(feedback),
        _popups(popups),
        _screens(screens),
        _board(board) {}

  void StateTick() override {
    if (!IsHudAtRest()) return;
    for (const SocialServiceInfo& network : _data.Networks()) {
      if (_isShowing) return;
      if (!network.HasConnectedAction() || _bindings.GetBindUserId(network.Type).Value().empty()) continue;
      const Shared::ActionDescription& action = _user.Metadata().Actions.Get(network.ConnectedAction);
      if (action.Check(_user).IsRight()) Forget(Reward(action, network.Type));
    }
  }

 private:
  // What came before has been counted by then, so the HUD adds just what the reward says.
  bool IsHudAtRest() const {
    return !_feedback.GlobalCurrencyFlag.Value() && !_board.IsStepPlaying() &&
           !UiBlockController::Instance().IsActive();
  }

  Awaiter<> Reward(const Shared::ActionDescription& action, Network::SocialType type) {
    _isShowing = true;
    auto unseen = std::make_shared<UnseenPrize>(_feedback);
    const Shared::IMakeResult made = action.Make(_user);
    const Shared::IAwardResult& award = *made.AsRight().AwardResult;
    unseen->SetAward(award);
    co_await _screen.ShowAward(award, {.TitleKey = std::string(Network::ConnectionRewardTitleOf(type))},
                               std::move(unseen), [this](BasePopupExecutor&) {
                                 const bool isUnderScreen =
                                     !_screens.IsAvailableForPopup() && !_screens.ManualBlockFlag.Value();
                                 if (!isUnderScreen || _board.IsStepPlaying()) return;
                                 Forget(_popups.TryExecute(PopupTriggerEvent::Any));
                               });
    _isShowing = false;
  }

  UniversalRewardScreenViewModel& _screen;
  Shared::IUser& _user;
  SocialBindingModel& _bindings;
  const SocialServiceData& _data;
  IUIFeedbackContext& _feedback;
  PopupManager& _popups;
  AvailableForPopupViewObserver& _screens;
  IHudBoard& _board;
  bool _isShowing = false;
};

const Services<SocialConnectedRewardController> services;

}  // namespace
}  // namespace Zendrik::Game
