// The last word on a hunt whose time has run out: what the player has found in it. The rules keep that until it has
// been told, so one that ends during a roll is told of at the next rest, also after a restart. Whoever comes back to
// the next hunt finds that, and no word on the last.

#include <algorithm>
#include <set>

#include "AssetManagement/AssetLoader.h"
#include "Engine/Rendering/Sprite.h"
#include "Engine/Text/Localization.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/LiveEvents/EventLooks.h"
#include "Zendrik.Scripts/Features/LiveEvents/Models/EventModels.h"
#include "Zendrik.Scripts/Features/LiveEvents/Progress/Milestones.h"
#include "Zendrik.Scripts/Interface/BoundViewModels/SingletonViewModel.h"
#include "Zendrik.Scripts/Interface/Popups/PopupExecutors.h"
#include "Zendrik.Scripts/Interface/Popups/PopupManager.h"
#include "Zendrik.Scripts/Interface/Values/CounterViewDescription.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {

// ShowEnd sets the texts and pictures anew each time before the screen appears, so nothing is left
// over from a hunt that was told of earlier.
struct PveEventEndModel : ModelAsset {
  StringReactivePropertyAsset Name, Found, Prizes, Next;
  SpriteReactivePropertyAsset Banner, Icon;
  BooleanReactivePropertyAsset IsActive;
  VoidCommandAsset Click;

  using Self = PveEventEndModel;
  static constexpr Members<&Self::Name, &Self::Found, &Self::Prizes, &Self::Next, &Self::Banner, &Self::Icon,
                           &Self::IsActive, &Self::Click>
      DeclareFields{};
};

class PveEventEndViewModel : public BlurSingletonViewModel<PveEventEndModel>,
                             public IStateDeActivatePopUpUIHandler<PathState> {
 public:
  PveEventEndViewModel(BlurController& blur, Shared::IUser& user) : BlurSingletonViewModel(blur), _user(user) {
    IsJustCapture = true;
  }

  // Over when it has gone.
  Awaiter<> ShowEnd(const PveEventModel& event, std::int64_t found) {
    const std::vector<std::int64_t> targets = GetTargets(_user, event.Event.Milestones);
    // Reaching a target exactly counts as won: with targets of 10, 20 and 40 and 20 items found,
    // `won` is 2.
    const auto won = std::ranges::count_if(targets, [found](std::int64_t target) { return target <= found; });
    const PveEventView* const view = co_await LoadEventView<PveEventView>(event.Id());
    // Without targets there is no first one for the text below, so this must come before
    // `targets.front()`. The screen isn't shown then, but Tell closes the event all the same.
    if (!view || targets.empty()) co_return;
    Model().Banner.SetValue(co_await _spriteLoader.LoadAssetAsync(view->Banner));
    Model().Icon.SetValue(co_await LoadCounterIcon(event.Event.Description.Counter));
    Model().Name.SetValue(Engine::Localization::Translate(view->Name));
    Model().Found.SetValue(NumberFormatter::AsLargeReward(found));
    // The controller only tells of results above 0, so "none" means that the player has found
    // something, but less than the smallest target.
    const char* const prizes = won == 0                     ? "pve_event_prizes_none"
                               : won == std::ssize(targets) ? "pve_event_prizes_all"
                                                            : "pve_event_prizes_some";
    Model().Prizes.SetValue(Engine::Localization::Translate(prizes, {{"WON", std::to_string(won)},
                                                                     {"ALL", std::to_string(targets.size())},
                                                                     {"FIRST", std::to_string(targets.front())}}));
    // The next hunt may have begun while the popup was waiting for its turn.
    Model().Next.SetValue(Engine::Localization::Translate(event.IsActive() ? "pve_event_next_runs" : "pve_event_next"));
    Show();
    // Tell closes the event after this, so the result is kept for as long as the screen is open.
    co_await WaitUntilHidden();
  }
  void OnDeactivate() override { Hide(); }

 private:
  Shared::IUser& _user;
  AssetManagement::AssetLoader<Engine::Sprite> _spriteLoader;
  Subscription _click = Model().Click.Listen(On<&BindingViewModel::Close>(static_cast<BindingViewModel*>(this)));
};

// Looks in each tick for hunts with a result that hasn't been told, and queues one popup for each
// of them.
class PveEventEndController : public IStateTickable<PathState> {
 public:
  PveEventEndController(Shared::IUser& user, ClientData& clientData, PopupManager& popups, PveEventEndViewModel& screen)
      : _user(user), _events(clientData.EventsData), _popups(popups), _screen(screen) {}

  void StateTick() override {
    const bool isFirst = std::exchange(_isFirst, false);
    for (const PveEventModel* event : _events.GetOfType<PveEventModel>()) {
      // In the first tick, a result of an event that is active again belongs to an earlier hunt,
      // and is dropped. The next line reads the result anew, so what has been cleared here isn't
      // queued.
      if (Result(*event) > 0 && isFirst && event->IsActive()) Close(*event);
      // The result must be tested first: `insert` would otherwise mark events that have nothing to
      // tell yet, and their later results would never be queued.
      if (Result(*event) > 0 && _queued.insert(event).second) Queue(*event);
    }
  }

 private:
  static constexpr int SortIndex = 12;

  std::int64_t Result(const PveEventModel& event) const { return _user.GetCounter(event.Id() + "_result").Amount(); }
  // The popup runs later and keeps a reference to `event`, so the model must live until then.
  void Queue(const PveEventModel& event) {
    _popups.AddRootPopup(std::make_unique<SimpleTaskExecutor>([this, &event](PopupTriggerEvent) { return Tell(event); },
                                                              SortIndex, PopupTriggerEvent::PathIdle, false));
  }
  // The order matters. Close comes after ShowEnd, so that a restart in between doesn't lose the
  // result. The event leaves `_queued` last, because StateTick would queue it again while its
  // result is above 0. Once it is out, the end of a later hunt can be told.
  Awaiter<> Tell(const PveEventModel& event) {
    co_await _screen.ShowEnd(event, Result(event));
    Close(event);
    _queued.erase(&event);
  }
  // For an event with the id "hunt", this runs the action "close_hunt". StateTick relies on it to
  // bring "hunt_result" back to 0.
  void Close(const PveEventModel& event) { _user.Metadata().Actions.Get("close_" + event.Id()).Make(_user); }

  Shared::IUser& _user;
  EventsData& _events;
  PopupManager& _popups;
  PveEventEndViewModel& _screen;
  // The events whose popup is waiting or being shown.
  std::set<const PveEventModel*> _queued;
  bool _isFirst = true;
};

namespace {
const Services<PveEventEndViewModel, PveEventEndController> services;
}  // namespace

}  // namespace Zendrik::Game
