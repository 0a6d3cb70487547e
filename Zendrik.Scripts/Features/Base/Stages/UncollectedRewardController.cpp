#include <optional>

#include "Orvane.Local.Shared/Base/BaseQueries.h"
#include "Orvane.Local.Shared/Base/BuildingData.h"
#include "Orvane.Local.Shared/Equipment/WeaponQueries.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Base/BuilderViewDescription.h"
#include "Zendrik.Scripts/Features/Rewards/Screen/RewardScreens.h"
#include "Zendrik.Scripts/Interface/Feedback/UnseenPrize.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutors.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"
#include "Zendrik.Scripts/Interface/Screens/ServiceRef.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"

namespace Zendrik::Game {

// What a stage brings is the player's at once, but the panel counts it in when it is shown. Where the stage leads to
// the workshop, that is before the way there, so that the work is paid from what the panel says.
class UncollectedRewardController final : public Service, Bindings {
 public:
  UncollectedRewardController(ClientData& clientData, IUIFeedbackContext& feedback, PopupManager& popups,
                              EventRewardScreenViewModel& screen, Shared::IUser& user)
      : _held(clientData.RewardToShowInBuilder), _popups(popups), _screen(screen), _user(user) {
    Listen(_held.OnAwardChanged, [this, &feedback](const Shared::IAwardResult& award) {
      _unseen.emplace(feedback).SetAward(award);
      if (!_held.IsEmpty()) QueueReward();
    });
  }

 private:
  // Without a weapon, what presents a finished building shows it.
  void QueueReward() {
    using enum PopupTriggerEvent;
    const PopupTriggerEvent moments = Shared::TryGetEquipData(_user) ? AnyPath | BuilderIdle : AnyPath;
    _popups.AddRootPopup(std::make_unique<SimpleTaskExecutor>(
        [self = ServiceRef(*this)](PopupTriggerEvent) { return self ? self->ShowReward() : Framework::ToAsync(); }, 1,
        moments, true));
  }

  Awaiter<> ShowReward() {
    if (_held.IsEmpty()) co_return;
    const auto stash = std::make_shared<UniversalCompleteRewardStash>();
    co_await stash->InitializeStash(_held.GetAward(), _screen.IconSettings());
    const auto look = co_await ViewDescriptionManager::RequireViewDescription<BuilderViewDescription>(
        Shared::GetCurrentBuilder(_user).Description.Id());
    const std::string base = look->Name;
    ViewDescriptionManager::Release(look);
    co_await _screen.SetupAsync("build_complete_event", stash, base);
    _screen.Show();
    _held.Dispose();  // the screen holds the counters by now
    co_await _screen.WaitUntilHidden();
  }

  ClientAwardData& _held;
  PopupManager& _popups;
  EventRewardScreenViewModel& _screen;
  Shared::IUser& _user;
  std::optional<UnseenPrize> _unseen;
};

const Services<UncollectedRewardController> services;

}  // namespace Zendrik::Game
