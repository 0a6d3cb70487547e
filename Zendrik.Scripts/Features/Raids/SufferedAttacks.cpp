#include "Zendrik.Scripts/Features/Raids/SufferedAttacks.h"

#include <fmt/format.h>

#include "Engine/Application/Application.h"
#include "Engine/Frames/Waits.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Heists/ApplyHeistedReward.h"
#include "Orvane.Local.Shared/Heists/HeistData.h"
#include "Orvane.Local.Shared/Raids/RaidData.h"
#include "Orvane.Local.Shared/Raids/RaidRewards.h"
#include "Orvane.Local.Shared/Time/TimeData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Orvane.Local.Shared/Users/ReadOnlyData.h"
#include "Orvane.Local.Shared/Users/ServerEventsData.h"
#include "Zendrik.Scripts/Common/Texts/TimeLocalization.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/ViewDescriptionManager.h"
#include "Zendrik.Scripts/Features/Avatars/AvatarImage.h"
#include "Zendrik.Scripts/Features/Board/Scene/BoardWidgets.h"
#include "Zendrik.Scripts/Features/Hud/MenuTargets.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"
#include "Zendrik.Scripts/Interface/Widgets/WidgetsManager.h"
#include "Zendrik.Scripts/Session/Commands/ExecuteActionAfterDelayController.h"
#include "Zendrik.Scripts/Session/Running/Presence.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {
namespace {

// The caller adds what the attacker has done.
RaidHeistWidgetData NoticeOf(const Shared::UserInfoData& attacker, std::int64_t time) {
  RaidHeistWidgetData notice;
  notice.AvatarId = attacker.Avatar.Value().value_or("");
  notice.Nickname = attacker.Name.Value().value_or("");
  notice.Time = time;
  return notice;
}

template <class TResult>
const TResult* AwardResultOf(const Shared::IMakeResult& action) {
  return action.IsRight() ? dynamic_cast<const TResult*>(action.AsRight().AwardResult.get()) : nullptr;
}

}  // namespace

// Carries out the action "raided" after each raid on the player. The action damages a chest, unless the raider has
// failed. Then shows the player a notice about the raid.
class RaidedActionAfterDelayController final : public ExecuteActionAfterDelayController {
 public:
  RaidedActionAfterDelayController(Shared::IUser& user, RaidHeistWidgetViewModel& notices)
      : ExecuteActionAfterDelayController(user, "raided"), _notices(notices) {}

  // A report may name no chest. The action would fail then, also after each restart.
  void ScopeTick() override {
    const std::int64_t next = User.GetCounter("raided_applied_count").Amount();
    const Shared::RaidedEventData* const report = User.ReadOnly().RaidedEvents.TryGetEvent(next);
    const bool isComplete = !report || report->Chest.Value();
    if (isComplete && IsPlayerHere()) ExecuteActionAfterDelayController::ScopeTick();
  }

 private:
  Shared::IMakeResult Make(Shared::IUser& user) override {
    Shared::IMakeResult action = Action.Make(user);
    const auto* const raid = AwardResultOf<Shared::ApplyRaidedReward::Result>(action);
    if (raid) AddNotice(user, *raid);
    return action;
  }

  // Tells the player who has raided them, and whether the raid has succeeded.
  void AddNotice(Shared::IUser& user, const Shared::ApplyRaidedReward::Result& raid) {
    const Shared::RaidedEventData* const report = user.ReadOnly().RaidedEvents.TryGetEvent(raid.Index);
    if (!report) return;

    RaidHeistWidgetData notice = NoticeOf(report->Attacker, report->Time.Value());
    notice.IsSuccess = raid.Success;
    _notices.Enqueue(std::move(notice));
  }

  RaidHeistWidgetViewModel& _notices;
};

// Carries out the action "heisted" after each heist on the player. The action takes away what was stolen. Then shows
// the player a notice about the heist.
class HeistedActionAfterDelayController final : public ExecuteActionAfterDelayController {
 public:
  HeistedActionAfterDelayController(Shared::IUser& user, RaidHeistWidgetViewModel& notices)
      : ExecuteActionAfterDelayController(user, "heisted"), _notices(notices) {}

  // The server may have counted a heist without reporting it. The action would fail then, also after each restart.
  void ScopeTick() override {
    const std::int64_t next = User.GetCounter("heisted_applied_count").Amount();
    const bool isReported = User.ReadOnly().HeistedEvents.TryGetEvent(next);
    if (isReported && IsPlayerHere()) ExecuteActionAfterDelayController::ScopeTick();
  }

 private:
  Shared::IMakeResult Make(Shared::IUser& user) override {
    Shared::IMakeResult action = Action.Make(user);
    const auto* const heist = AwardResultOf<Shared::ApplyHeistedReward::Result>(action);
    if (heist) AddNotice(heist->Heist);
    return action;
  }

  // There is room for only one kind of loot.
  void AddNotice(const Shared::HeistedEventData& report) {
    RaidHeistWidgetData notice = NoticeOf(report.Attacker, report.Time.Value());
    notice.IsHeist = true;
    notice.IsSuccess = report.HeistedCounters.Count() > 0 && report.HeistedCounters[0].Amount.Value() > 0;
    if (notice.IsSuccess) {
      const Shared::HeistedCounterData& loot = report.HeistedCounters[0];
      notice.LootCounterId = loot.CounterId.Value().value_or("");
      notice.LootAmount = loot.Amount.Value();
    }
    _notices.Enqueue(std::move(notice));
  }

  RaidHeistWidgetViewModel& _notices;
};

struct RaidHeistWidgetStrategy : WidgetGenericExecutorStrategy<RaidHeistWidgetViewModel> {
  using WidgetGenericExecutorStrategy::WidgetGenericExecutorStrategy;

  // After an interruption, WidgetsManager opens the widget once more, but its notice has already left the queue.
  bool CheckStartExecution(const BaseWidgetExecutor& executor) const override {
    return !ViewModel.Queue.empty() && WidgetGenericExecutorStrategy::CheckStartExecution(executor);
  }
};

// Tells the player who has raided or robbed them. One controller does so on the board, and another in the base
// (TState). Both take the notices from the same queue, so none is lost in between.
template <class TState, RaidHeistSourceType Source>
class RaidHeistWidgetController : public IStateActivatable<TState> {
 public:
  RaidHeistWidgetController(RaidHeistWidgetViewModel& notices, WidgetsManager& widgets, IUIFeedbackContext& feedback)
      : Notices(notices),
        _widgets(widgets),
        _executor(WidgetPriority::RaidHeist, std::make_unique<RaidHeistWidgetStrategy>(feedback, notices)) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    Notices.SourceType = Source;  // says where on the screen the notices appear

    // AddRun asks for room on the screen, once for each notice. Whenever there is room, the next notice is shown.
    for (std::size_t i = 0; i < Notices.Queue.size(); ++i) AddRun();
    _enqueued = Notices.Enqueued.Listen(On<&RaidHeistWidgetController::AddRun>(this));
    co_return;
  }

  // Notices that haven't been shown stay in the queue.
  void StateDeactivate() override {
    _enqueued = {};
    Notices.Close();
    _widgets.RemoveAllWidgetsByType(_executor);
  }

 protected:
  RaidHeistWidgetViewModel& Notices;

 private:
  // The notices need an executor class of their own, because RemoveAllWidgetsByType removes all widgets whose executor
  // has the same class.
  struct Executor : BaseWidgetExecutor {
    using BaseWidgetExecutor::BaseWidgetExecutor;
  };

  void AddRun() { _widgets.AddWidget(_executor); }

  WidgetsManager& _widgets;
  Executor _executor;
  Subscription _enqueued;
};

struct BuilderRaidHeistWidgetController final : RaidHeistWidgetController<BuilderState, RaidHeistSourceType::Builder> {
  using RaidHeistWidgetController::RaidHeistWidgetController;
};

// This controller also loads the view for the notices, which is used in the base, too.
class PathRaidHeistWidgetController final : public RaidHeistWidgetController<PathState, RaidHeistSourceType::Default>,
                                            public IScopeLoader<PathInstaller>,
                                            public IDisposable {
 public:
  PathRaidHeistWidgetController(RaidHeistWidgetViewFactory& factory, RaidHeistWidgetViewModel& notices,
                                WidgetsManager& widgets, IUIFeedbackContext& feedback)
      : RaidHeistWidgetController(notices, widgets, feedback), _facade(factory, notices) {}

  // Prepares the panel that tells the player who has raided or robbed them (raid_heist_widget).
  Awaiter<> ScopeLoadAsync(CancellationToken) override {
    Forget(_facade.CreatePopUp());  // loads the view in the background
    const auto look = co_await ViewDescriptionManager::GetViewDescription<WidgetViewDescription>("raid_heist_widget");
    Notices.AutoCloseSeconds = look->AutoCloseSeconds;
    ViewDescriptionManager::Release(look);
  }

  void Dispose() override { _facade.RemovePopUp(); }

 private:
  SingletonPopUpNViewModelLifeCycleFacade<RaidHeistWidgetViewFactory> _facade;
};

const Register<RaidHeistWidgetUIComponent> classes;
const Services<RaidedActionAfterDelayController, HeistedActionAfterDelayController, RaidHeistWidgetViewModel,
               RaidHeistWidgetViewFactory, PathRaidHeistWidgetController, BuilderRaidHeistWidgetController>
    services;

void RaidHeistWidgetViewModel::Enqueue(RaidHeistWidgetData notice) {
  Queue.push_back(std::move(notice));
  Enqueued.Raise();
}

std::string RaidHeistWidgetViewModel::TimeOf(const RaidHeistWidgetData& notice) const {
  return ConvertToTimeAgoShortTextFromMilliseconds(notice.Time, _user.Time().CurrentTime.Value());
}

bool RaidHeistWidgetViewModel::IsInSight() const {
  return !_feedback.GlobalWidgetsFlag.Value() && !_menu.IsOpen() && !Engine::Application::Current().IsPaused();
}

void RaidHeistWidgetView::BindViewModel() {
  // If the widget was opened before this view was loaded, show its notice now.
  if (ViewModel().IsShown().Value()) Activate();
}

void RaidHeistWidgetView::Activate() {
  _run.Stop();  // the previous notice may still be fading out
  ActivationView::Activate();
  _run.Start(ShowAndHide());
}

// Called when the notice has to disappear, for example because the player leaves the board.
void RaidHeistWidgetView::Deactivate() {
  const bool isFadingOut = Root() && Instance().Animation->IsPlaying("Hide");
  if (isFadingOut) return;
  _run.Stop();  // ends ShowAndHide, which would show the notice for some more seconds

  const bool isSeen = Root() && Root()->IsActiveInScene();
  if (isSeen) {
    _run.Start(Hide());
  } else {
    ActivationView::Deactivate();
  }
}

// Takes the oldest notice out of the queue, and shows it until the player has had time to read it.
Awaiter<> RaidHeistWidgetView::ShowAndHide() {
  const RaidHeistWidgetData notice = std::move(ViewModel().Queue.front());
  ViewModel().Queue.pop_front();
  Fill(notice);
  co_await PlayClip("Show");

  float secondsLeft = ViewModel().AutoCloseSeconds;
  while (secondsLeft > 0) {
    co_await Engine::NextFrame(LifeTimeToken());
    // While something covers the notice, its time stands still.
    if (ViewModel().IsInSight()) secondsLeft -= Engine::Time::Delta();
  }

  co_await _run.Own(Hide());  // with Own, _run.Stop ends not only this function, but also Hide
  DeactivateViewModel();      // so that the next notice can be shown
}

void RaidHeistWidgetView::Fill(const RaidHeistWidgetData& notice) const {
  const RaidHeistWidgetUIComponent& view = Instance();
  // SourceType says whether the player is on the board or in the base. The notice has another place on each screen.
  view.SourceType->SetState(static_cast<int>(ViewModel().SourceType));
  ShowAvatar(*view.Avatar, notice.AvatarId);
  view.Nickname->SetText(notice.Nickname);
  view.Timestamp->SetText("(" + ViewModel().TimeOf(notice) + ")");

  const char* const deed = notice.IsHeist ? "heist" : "raid";
  const char* const outcome = notice.IsSuccess ? "success" : "failed";
  view.Deed->SetTerm(fmt::format("widget_{}_{}", deed, outcome));

  view.Harm->SetActive(notice.IsSuccess);       // a sign that the attack has done harm
  view.Loot->SetActive(notice.LootAmount > 0);  // only heists have loot
  view.LootIcon->SetCounterId(notice.LootCounterId);
  view.LootAmount->SetText("-" + NumberFormatter::AsPrice(notice.LootAmount));
}

Awaiter<> RaidHeistWidgetView::Hide() {
  co_await PlayClip("Hide");
  ActivationView::Deactivate();
}

Awaiter<float> RaidHeistWidgetView::PlayClip(const char* name) const {
  return DataBinding::AnimationExtension::PlayFromStartAsync(Instance().Animation, name, /*immediately=*/false,
                                                             /*speed=*/1, LifeTimeToken());
}

}  // namespace Zendrik::Game
