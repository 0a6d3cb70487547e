#include <deque>

#include "Engine/Log/Logger.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Gifts/GiftRewardDescription.h"
#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutors.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Session/Running/Presence.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {
namespace {

// Gives the player the gifts that come by themselves, such as the one for players who return after some days, and shows
// them on a reward screen. Each gift has three actions: StartAction prepares the gift, CancelAction undoes this, and
// EndAction gives the gift to the player.
class GiftRewardsController : public IScopeStarter<SessionInstaller>,
                              public IScopeTickable<SessionInstaller>,
                              public IDisposable {
 public:
  GiftRewardsController(Shared::IUser& user, EventRewardScreenViewModel& screen, PopupManager& popups)
      : _user(user), _screen(screen), _popups(popups) {}

  // Each gift has three actions, which ScopeTick makes. For example, there is a gift for players who come back after
  // two days. StartAction notes that the player is here now. When they have rolled some more, CancelAction deletes this
  // note, and StartAction makes a new one. If the note is two days old when the player enters the game, EndAction gives
  // them the gift.
  Awaiter<> ScopeStartAsync(CancellationToken) override {
    for (const Shared::GiftRewardDescription& gift : _user.Metadata().GiftRewards) {
      // Gifts of the type Instant can come at any time. The others only come now, when the player enters the game.
      const bool canComeLater = gift.TriggerType == Shared::GiftRewardTriggerType::Instant;

      // ScopeTick makes the actions in this order. If the gift is due and would be cancelled at the same time, the
      // player still gets it, because EndAction comes first.
      Add(gift.EndAction, /*givenGift=*/&gift, canComeLater);
      Add(gift.CancelAction, /*givenGift=*/nullptr, /*canComeLater=*/true);
      Add(gift.StartAction, /*givenGift=*/nullptr, /*canComeLater=*/true);
    }
    ScopeTick();
    co_return;
  }

  // Each gift has actions that prepare it, cancel it, or give it to the player. Their requirements become met in the
  // middle of another action, where no new one may begin. So they wait for the next frame.
  void ScopeTick() override {
    if (!IsPlayerHere()) return;
    for (GiftAction& action : _actions) {
      if (!action.IsDue) continue;
      action.IsDue = false;
      // The requirement may have been met only for a moment, so check it again.
      if (action.Description.Requirement->IsMet(_user)) Make(action);
    }
  }

  void Dispose() override { _actions.clear(); }

 private:
  struct GiftAction {
    const Shared::ActionDescription& Description;
    const Shared::GiftRewardDescription* GivenGift;        // null if the action gives nothing
    std::unique_ptr<Shared::StateObserver> Observer = {};  // observes the requirement of the action
    bool IsDue = true;                                     // the next tick should try to make the action

    void OnChanged(bool, bool isMet) { IsDue |= isMet; }
  };

  // The next ScopeTick makes the action if its requirement is met. If `canComeLater` is true, ScopeTick also makes it
  // whenever the requirement becomes met later. `givenGift` is null if the action gives the player nothing.
  void Add(const std::string& actionId, const Shared::GiftRewardDescription* givenGift, bool canComeLater) {
    GiftAction& action = _actions.emplace_back(GiftAction{_user.Metadata().Actions.Get(actionId), givenGift});
    if (!canComeLater) return;

    action.Observer = action.Description.Requirement->Observe(_user);
    action.Observer->OnValueChanged.Subscribe(On<&GiftAction::OnChanged>(&action));
    action.Observer->Activate();
  }

  void Make(const GiftAction& action) {
    const Shared::IMakeResult made = action.Description.Make(_user);
    const bool givesGift = action.GivenGift != nullptr;
    if (!givesGift) return;  // the action only prepares or cancels a gift

    if (made.IsLeft()) {
      Engine::Logger::LogError("Gift reward failed: " + action.Description.Id());
    } else {
      Forget(ShowReward(*made.AsRight().AwardResult, action.GivenGift->Id()));
    }
  }

  // Queues a popup that shows the gift as soon as the board is at rest (AnyPath).
  //
  // `award` is only used at the beginning, so it may be destroyed while the icons are loading.
  Awaiter<> ShowReward(const Shared::IAwardResult& award, std::string giftId) {
    const auto stash = std::make_shared<PveRewardStash>();  // a list of rewards with icons; not only for hunts ("Pve")
    co_await stash->InitializeStash(
        award, {.CounterIconSize = IconSizeType::Large, .ItemPackIconSize = IconSizeType::ExtraLarge});
    const auto present = [this, giftId, stash](PopupTriggerEvent) { return Present(giftId, stash); };
    constexpr bool overLocked = false;  // other popups may cover this one
    _popups.AddRootPopup(
        std::make_unique<SimpleTaskExecutor>(present, /*sortIndex=*/10, PopupTriggerEvent::AnyPath, overLocked));
  }

  // Called when all popups that come before this one are closed.
  Awaiter<> Present(std::string giftId, EventRewardScreenViewModel::Stash stash) {
    co_await _screen.SetupGiftRewardsAsync(std::move(giftId), std::move(stash));
    _screen.Show();
    co_await _screen.WaitUntilHidden();
  }

  Shared::IUser& _user;
  EventRewardScreenViewModel& _screen;
  PopupManager& _popups;
  std::deque<GiftAction> _actions;
};

const Services<GiftRewardsController> services;

}  // namespace
}  // namespace Zendrik::Game
