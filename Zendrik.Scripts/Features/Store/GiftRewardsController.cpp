#include <deque>

#include "Engine/Log/Logger.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Gifts/GiftRewardDescription.h"
#include "Orvane.Local.Shared/Observers/Observer.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Rewards/GiftInHand.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"
#include "Zendrik.Scripts/Interface/Feedback/UnseenPrize.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutors.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {
namespace {

// Makes the actions of the gifts as their requirements come to hold, and shows what the end actions give.
class GiftRewardsController : public IScopeStarter<SessionInstaller>,
                              public IScopeTickable<SessionInstaller>,
                              public IDisposable {
 public:
  GiftRewardsController(Shared::IUser& user, EventRewardScreenViewModel& screen, PopupManager& popups,
                        IUIFeedbackContext& feedback, GiftInHand& hand)
      : _user(user), _screen(screen), _popups(popups), _feedback(feedback), _hand(hand) {}

  Awaiter<> ScopeStartAsync(CancellationToken) override {
    for (const Shared::GiftRewardDescription& gift : _user.Metadata().GiftRewards) {
      Add(gift.EndAction, &gift, gift.TriggerType == Shared::GiftRewardTriggerType::Instant);
      Add(gift.CancelAction, nullptr, true);
      Add(gift.StartAction, nullptr, true);
    }
    ScopeTick();
    co_return;
  }

  void ScopeTick() override {
    for (Step& step : _steps) {
      if (!std::exchange(step.IsDue, false) || !step.Action.Requirement->IsMet(_user)) continue;
      if (!step.Gift) {
        step.Action.Make(_user);
        continue;
      }
      auto unseen = std::make_shared<UnseenPrize>(_feedback);
      const auto award = std::make_shared<JoinedAwards>();
      _hand.Gift = award.get();
      Shared::IMakeResult made = step.Action.Make(_user);
      _hand.Gift = nullptr;
      if (made.IsLeft()) {
        Engine::Logger::LogError("Gift reward failed: " + step.Action.Id());
      } else {
        award->Awards.push_back(std::move(made.AsRight().AwardResult));
        unseen->SetAward(*award);
        QueueReward(award, *step.Gift, std::move(unseen));
      }
    }
  }

  void Dispose() override { _steps.clear(); }

 private:
  struct Step {
    const Shared::ActionDescription& Action;
    const Shared::GiftRewardDescription* Gift;  // that it hands over
    std::unique_ptr<Shared::StateObserver> Observer = {};
    bool IsDue = true;

    void OnChanged(bool, bool isMet) { IsDue |= isMet; }
  };

  void Add(const std::string& action, const Shared::GiftRewardDescription* gift, bool isObserved) {
    Step& step = _steps.emplace_back(Step{_user.Metadata().Actions.Get(action), gift});
    if (!isObserved) return;
    step.Observer = step.Action.Requirement->Observe(_user);
    step.Observer->OnValueChanged.Subscribe(On<&Step::OnChanged>(&step));
    step.Observer->Activate();
  }

  // At once: what a gift brings about comes after it.
  void QueueReward(Shared::SharedAwardResult award, const Shared::GiftRewardDescription& gift,
                   std::shared_ptr<UnseenPrize> unseen) {
    _popups.AddRootPopup(std::make_unique<SimpleTaskExecutor>(
        [this, award = std::move(award), &gift, unseen = std::move(unseen)](PopupTriggerEvent) mutable {
          return Present(std::move(award), gift.Id(), std::move(unseen));
        },
        10, PopupTriggerEvent::AnyPath, false));
  }

  Awaiter<> Present(Shared::SharedAwardResult award, std::string id, std::shared_ptr<UnseenPrize> unseen) {
    const auto stash = std::make_shared<PveRewardStash>();
    co_await stash->InitializeStash(*award, {IconSizeType::Large, IconSizeType::ExtraLarge});
    co_await _screen.SetupGiftRewardsAsync(std::move(id), stash);
    _screen.Show();
    unseen = nullptr;  // the screen holds the counters by now
    co_await _screen.WaitUntilHidden();
  }

  Shared::IUser& _user;
  EventRewardScreenViewModel& _screen;
  PopupManager& _popups;
  IUIFeedbackContext& _feedback;
  GiftInHand& _hand;
  std::deque<Step> _steps;
};

const Services<GiftRewardsController> services;

}  // namespace
}  // namespace Zendrik::Game
