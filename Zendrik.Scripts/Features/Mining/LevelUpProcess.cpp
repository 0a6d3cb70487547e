/*
 * Presents a new mine level by starting from the previous level's rate and counting it up to the
 * current one. Activate sets the start values; the clip then calls the component's two methods,
 * whose signals lead through the view back to the view model. Its properties drive the texts. A
 * skip raises the same signals by hand, so both ways end in the same handlers.
 */
#include "Zendrik.Scripts/Features/Mining/LevelUpProcess.h"

#include "Engine/Interface/Button.h"
#include "Engine/Interface/Text.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Interface/Progress/Counting.h"
#include "Zendrik.Scripts/Interface/Values/NumberFormatter.h"

namespace Zendrik::Game {
namespace {

const Register<AutorewardLvlUpUIComponent> classes;
const Services<AutorewardLvlUpNViewModel, AutorewardLvlUpViewFactory> services;

}  // namespace

Awaiter<> AutorewardLvlUpNViewModel::Activate() {
  AutofarmEvent();
  // Needs the level that AutofarmEvent has just stored: at level 5, the count starts from the rate
  // of level 4.
  ResourceCounter.SetValue(_mining.CalcMiningPerMinute(AfkLevelCounter.Value() - 1));
  return BlurViewModel::Activate();
}

Awaiter<> AutorewardLvlUpNViewModel::Deactivate() {
  // Deactivating a screen that isn't shown raises no OnClosing.
  if (IsShown().Value()) OnClosing.Raise();
  return BlurViewModel::Deactivate();
}

void AutorewardLvlUpNViewModel::AutofarmEvent() {
  AfkLevelCounter.SetValue(_user.GetCounter("afk_rewards_level").Amount());
}

Awaiter<> AutorewardLvlUpNViewModel::ResourceCountEvent(std::function<bool()> isCompletedAnimation) {
  return AnimateValue(
      ResourceCounter.Value(), _mining.CalcMiningPerMinute(), 0.4f,
      [this](std::int64_t rate) { ResourceCounter.SetValue(rate); }, std::move(isCompletedAnimation));
}

void AutorewardLvlUpUIComponent::DeclareFields(Framework::Fields<AutorewardLvlUpUIComponent> fields) {
  using Self = AutorewardLvlUpUIComponent;
  Framework::MembersAfter<UIWindowComponent, &Self::ResourcesRate, &Self::LvlText, &Self::Animation, &Self::Close>()(
      fields);
}

void AutorewardLvlUpUIComponent::DeclareMethods(Engine::Methods<AutorewardLvlUpUIComponent> methods) {
  // The clip calls the methods by these strings, so they must match the names in its events.
  methods("AnimationCountAutofarm", &AutorewardLvlUpUIComponent::AnimationCountAutofarm);
  methods("AnimationResourceCount", &AutorewardLvlUpUIComponent::AnimationResourceCount);
}

void AutorewardLvlUpView::BindViewModel() {
  AutorewardLvlUpUIComponent& view = Instance();
  Follow(ViewModel().AfkLevelCounter, [&view](std::int64_t level) { view.LvlText->SetText(std::to_string(level)); });
  Follow(ViewModel().ResourceCounter,
         [&view](std::int64_t rate) { view.ResourcesRate->SetText(NumberFormatter::AsReward(rate)); });
  Listen(view.AnimationCountAutofarmEvent, [this] { ViewModel().AutofarmEvent(); });
  Listen(view.AnimationResourceCountEvent,
         [this] { StartTask(ViewModel().ResourceCountEvent([this] { return IsCompleted(); })); });
  Listen(ViewModel().SkipAnimation, [this] { Skip(); });
  // While the clip plays, a tap only skips it; the next one can close the screen.
  OnClick(view.Close, [this] { IsCompleted() ? ViewModel().Close() : Skip(); });
}

bool AutorewardLvlUpView::IsCompleted() const {
  // Without a root, this counts as completed, so Skip returns before it touches the instance.
  return !Root() || !Instance().Animation->IsPlaying();
}

void AutorewardLvlUpView::Skip() {
  if (IsCompleted()) return;
  DataBinding::AnimationExtension::SetLastFrame(*Instance().Animation);
  // The clip may not have reached these events yet, so both are raised here.
  Instance().AnimationCountAutofarm();
  Instance().AnimationResourceCount();
}

}  // namespace Zendrik::Game
