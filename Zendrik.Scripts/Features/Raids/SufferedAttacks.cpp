#include "Zendrik.Scripts/Features/Raids/SufferedAttacks.h"

#include <fmt/format.h>

#include "Engine/Application/Application.h"
#include "Engine/Frames/Waits.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.Local.Shared/Actions/ActionDescription.h"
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
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {
namespace {

RaidHeistWidgetData NoticeOf(bool isHeist, bool isSuccess, const Shared::UserInfoData& attacker, std::int64_t time) {
  return {isHeist, isSuccess, attacker.Avatar.Value().value_or(""), attacker.Name.Value().value_or(""), time};
}

template <class TResult>
const TResult* ResultOf(const Shared::IMakeResult& made) {
  return made.IsRight() ? dynamic_cast<const TResult*>(made.AsRight().AwardResult.get()) : nullptr;
}

}  // namespace

class RaidedActionAfterDelayController final : public ExecuteActionAfterDelayController {
 public:
  RaidedActionAfterDelayController(Shared::IUser& user, RaidHeistWidgetViewModel& notices)
      : ExecuteActionAfterDelayController(user, "raided"), _notices(notices) {}

 private:
  Shared::IMakeResult Make(Shared::IUser& user) override {
    Shared::IMakeResult made = Action.Make(user);
    const auto* const result = ResultOf<Shared::ApplyRaidedReward::Result>(made);
    if (const auto* const report = result ? user.ReadOnly().RaidedEvents.TryGetEvent(result->Index) : nullptr) {
      _notices.Enqueue(NoticeOf(false, result->Success, report->Attacker, report->Time.Value()));
    }
    return made;
  }

  RaidHeistWidgetViewModel& _notices;
};

class HeistedActionAfterDelayController final : public ExecuteActionAfterDelayController {
 public:
  HeistedActionAfterDelayController(Shared::IUser& user, RaidHeistWidgetViewModel& notices)
      : ExecuteActionAfterDelayController(user, "heisted"), _notices(notices) {}

 private:
  Shared::IMakeResult Make(Shared::IUser& user) override {
    Shared::IMakeResult made = Action.Make(user);
    if (const auto* const result = ResultOf<Shared::ApplyHeistedReward::Result>(made)) {
      const Shared::HeistedEventData& report = result->Heist;
      const std::int64_t lost = report.HeistedCounters.Count() > 0 ? report.HeistedCounters[0].Amount.Value() : 0;
      RaidHeistWidgetData notice = NoticeOf(true, lost > 0, report.Attacker, report.Time.Value());
      if (lost > 0) notice.LootCounterId = report.HeistedCounters[0].CounterId.Value().value_or("");
      notice.LootAmount = lost;
      _notices.Enqueue(std::move(notice));
    }
    return made;
  }

  RaidHeistWidgetViewModel& _notices;
};

struct RaidHeistWidgetStrategy : WidgetGenericExecutorStrategy<RaidHeistWidgetViewModel> {
  using WidgetGenericExecutorStrategy::WidgetGenericExecutorStrategy;

  // A run that was cut short comes again, though its notice is gone.
  bool CheckStartExecution(const BaseWidgetExecutor& executor) const override {
    return !ViewModel.Queue.empty() && WidgetGenericExecutorStrategy::CheckStartExecution(executor);
  }
};

// What is not shown in one state is shown in the next.
template <class TState, RaidHeistSourceType Source>
class RaidHeistWidgetController : public IStateActivatable<TState> {
 public:
  RaidHeistWidgetController(RaidHeistWidgetViewModel& notices, WidgetsManager& widgets, IUIFeedbackContext& feedback)
      : Notices(notices),
        _widgets(widgets),
        _executor(WidgetPriority::RaidHeist, std::make_unique<RaidHeistWidgetStrategy>(feedback, notices)) {}

  Awaiter<> StateActivateAsync(CancellationToken) override {
    Notices.SourceType = Source;
    for (std::size_t i = 0; i < Notices.Queue.size(); ++i) AddRun();
    _enqueued = Notices.Enqueued.Listen(On<&RaidHeistWidgetController::AddRun>(this));
    co_return;
  }

  void StateDeactivate() override {
    _enqueued = {};
    Notices.Close();
    _widgets.RemoveAllWidgetsByType(_executor);
  }

 protected:
  RaidHeistWidgetViewModel& Notices;

 private:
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

// Keeps the view for both.
class PathRaidHeistWidgetController final : public RaidHeistWidgetController<PathState, RaidHeistSourceType::Default>,
                                            public IScopeLoader<PathInstaller>,
                                            public IDisposable {
 public:
  PathRaidHeistWidgetController(RaidHeistWidgetViewFactory& factory, RaidHeistWidgetViewModel& notices,
                                WidgetsManager& widgets, IUIFeedbackContext& feedback)
      : RaidHeistWidgetController(notices, widgets, feedback), _facade(factory, notices) {}

  Awaiter<> ScopeLoadAsync(CancellationToken) override {
    Forget(_facade.CreatePopUp());
    const auto look =
        co_await ViewDescriptionManager::RequireViewDescription<WidgetViewDescription>("raid_heist_widget");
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

void RaidHeistWidgetUIComponent::DeclareFields(Framework::Fields<RaidHeistWidgetUIComponent> fields) {
  using Self = RaidHeistWidgetUIComponent;
  Members<&Self::Avatar, &Self::Nickname, &Self::Timestamp, &Self::LootAmount, &Self::Deed, &Self::Harm, &Self::Loot,
          &Self::LootIcon, &Self::SourceType, &Self::Animation>()(fields);
}

void RaidHeistWidgetView::BindViewModel() {
  if (ViewModel().IsShown().Value()) Activate();
}

void RaidHeistWidgetView::Activate() {
  _run.Stop();
  ActivationView::Activate();
  _run.Start(ShowAndHide());
}

void RaidHeistWidgetView::Deactivate() {
  if (Root() && Instance().Animation->IsPlaying("Hide")) return;
  _run.Stop();
  if (!Root() || !Root()->IsActiveInScene()) return ActivationView::Deactivate();
  _run.Start(Hide());
}

Awaiter<> RaidHeistWidgetView::ShowAndHide() {
  using DataBinding::AnimationExtension::PlayFromStartAsync;
  const RaidHeistWidgetData notice = std::move(ViewModel().Queue.front());
  ViewModel().Queue.pop_front();
  const RaidHeistWidgetUIComponent& view = Instance();
  view.SourceType->SetState(static_cast<int>(ViewModel().SourceType));
  ShowAvatar(*view.Avatar, notice.AvatarId);
  view.Nickname->SetText(notice.Nickname);
  view.Timestamp->SetText("(" + ViewModel().TimeOf(notice) + ")");
  view.Deed->SetTerm(
      fmt::format("widget_{}_{}", notice.IsHeist ? "heist" : "raid", notice.IsSuccess ? "success" : "failed"));
  view.Harm->SetActive(notice.IsSuccess);
  view.Loot->SetActive(notice.LootAmount > 0);
  view.LootIcon->SetCounterId(notice.LootCounterId);
  view.LootAmount->SetText("-" + NumberFormatter::AsPrice(notice.LootAmount));

  co_await PlayFromStartAsync(view.Animation, "Show", false, 1, LifeTimeToken());
  for (float left = ViewModel().AutoCloseSeconds; left > 0;) {
    co_await Engine::NextFrame(LifeTimeToken());
    if (ViewModel().IsInSight()) left -= Engine::Time::Delta();
  }
  co_await _run.Own(Hide());
  DeactivateViewModel();
}

Awaiter<> RaidHeistWidgetView::Hide() {
  co_await DataBinding::AnimationExtension::PlayFromStartAsync(Instance().Animation, "Hide", false, 1, LifeTimeToken());
  ActivationView::Deactivate();
}

}  // namespace Zendrik::Game
