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
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Game {
namespace {

// Makes the actions of the gifts as their requirements come to hold, and shows what the end actions give.
class GiftRewardsController : public IScopeStarter<SessionInstaller>,
                              public IScopeTickable<SessionInstaller>,
                              public IDisposable {
 public:
  GiftRewardsController(Shared::IUser& user, EventRewardScreenViewModel& screen, PopupManager& popups)
      : _user(user), _screen(screen), _popups(popups) {}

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
      const Shared::IMakeResult made = step.Action.Make(_user);
      if (!step.Gift) continue;
      if (made.IsLeft()) {
        Engine::Logger::LogError("Gift reward failed: " + step.Action.Id());
      } else {
        Forget(ShowReward(*made.AsRight().AwardResult, step.Gift->Id()));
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

  Awaiter<> ShowReward(const Shared::IAwardResult& award, std::string id) {
    const auto stash = std::make_shared<PveRewardStash>();
    co_await stash->InitializeStash(award, {IconSizeType::Large, IconSizeType::ExtraLarge});
    _popups.AddRootPopup(std::make_unique<SimpleTaskExecutor>(
        [this, id, stash](PopupTriggerEvent) { return Present(id, stash); }, 10, PopupTriggerEvent::AnyPath, false));
  }

  Awaiter<> Present(std::string id, EventRewardScreenViewModel::Stash stash) {
    co_await _screen.SetupGiftRewardsAsync(std::move(id), std::move(stash));
    _screen.Show();
    co_await _screen.WaitUntilHidden();
  }

  Shared::IUser& _user;
  EventRewardScreenViewModel& _screen;
  PopupManager& _popups;
  std::deque<Step> _steps;
};

const Services<GiftRewardsController> services;

}  // namespace
}  // namespace Zendrik::Game
