#include "Engine/Interface/Button.h"
#include "Engine/Interface/ClickInterception.h"
#include "Engine/Log/Logger.h"
#include "Engine/Objects/World.h"
#include "Zendrik.Scripts/Features/Hud/Dice/LongClickButton.h"
#include "Zendrik.Scripts/Features/StoryLines/Commands/Awaiters.h"
#include "Zendrik.Scripts/Interface/Components/AnimationCompleteObservers.h"
#include "Zendrik.Scripts/Interface/FeatureLocks/FeatureLockView.h"
#include "Zendrik.Scripts/Interface/UiBlock/UIElementReferences.h"
#include "Zendrik.Scripts/Interface/UiBlock/UiBlockController.h"

// The lock of the interface, and the elements that have ids.
namespace Zendrik::Game {
namespace {

struct UiBlockEnableCommandScriptable : InstantStoryCommand {
  void Do(StoryResolver& story) override { story.HoldInterface(); }
};

struct UiBlockDisableCommandScriptable : InstantStoryCommand {
  void Do(StoryResolver& story) override { story.ReleaseInterface(); }
};

struct UiBlockAddExclusionCommandScriptable : InstantStoryCommand {
  std::vector<std::string> UiReferenceIds;
  static constexpr Members<&UiBlockAddExclusionCommandScriptable::UiReferenceIds> DeclareFields{};

  void Do(StoryResolver& story) override {
    for (const std::string& id : UiReferenceIds) {
      if (!id.empty()) story.Exclude(id);
    }
  }
};

struct UiBlockRemoveExclusionCommandScriptable : InstantStoryCommand {
  std::string UiReferenceId;
  static constexpr Members<&UiBlockRemoveExclusionCommandScriptable::UiReferenceId> DeclareFields{};

  void Do(StoryResolver& story) override { story.Include(UiReferenceId); }
};

// Hears a button's click for as long as it lives, and may keep it from the button's own listeners.
class AwaitedClick {
 public:
  AwaitedClick(Engine::Button& button, bool intercepts) {
    if (intercepts) _interception = button.Owner().Add<Engine::ClickInterception>();
    auto* const held = dynamic_cast<LongClickButton*>(&button);
    Engine::Signal<>& click = held ? held->UnblockableClick : intercepts ? _interception->Clicked : button.Clicked;
    _heard = click.Listen(On<&AwaitedClick::OnClick>(this));
  }
  ~AwaitedClick() {
    if (!_interception) return;
    _interception->SetEnabled(false);
    Engine::Destroy(*_interception);
  }

  bool HasCome = false;

 private:
  void OnClick() { HasCome = true; }

  Ref<Engine::ClickInterception> _interception;
  Subscription _heard;
};

struct AwaitUIElementClickCommandScriptable : StoryLineCommandScriptable {
  std::string UiReferenceId;
  bool InterceptClick = false;
  using Self = AwaitUIElementClickCommandScriptable;
  static constexpr Members<&Self::UiReferenceId, &Self::InterceptClick> DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const Ref<Engine::Rectangle> element = co_await UIElementReferencesProvider::GetUiReferenceById(UiReferenceId);
    if (!element) {
      story.ReleaseInterface();
      co_return Engine::Logger::LogError("Can't find object '" + UiReferenceId +
                                         "' to await click! Turn off Block UI!");
    }
    const Ref<Engine::Button> button = element->Owner().Find<Engine::Button>();
    if (!button) throw Framework::InvalidOperationError("Can't find button on object '" + UiReferenceId + "'");
    if (UiBlockController::Instance().IsActive()) story.Exclude(UiReferenceId);
    const AwaitedClick click(*button, InterceptClick);
    co_await WaitUntil([&] { return click.HasCome || !button; });
    if (click.HasCome) story.Subject.reset();
    if (UiBlockController::Instance().IsActive()) story.Include(UiReferenceId);
  }
};

struct ChangeBtnEnableStateCommandScriptable : StoryLineCommandScriptable {
  std::string UiReferenceId;
  bool IsEnable = false;
  using Self = ChangeBtnEnableStateCommandScriptable;
  static constexpr Members<&Self::UiReferenceId, &Self::IsEnable> DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver&) override {
    const Ref<Engine::Rectangle> element = co_await UIElementReferencesProvider::GetUiReferenceById(UiReferenceId);
    if (!element) {
      Engine::Logger::LogError("Can't find object '" + UiReferenceId + "' to add to Block UI! Turn off Block UI!");
    } else if (auto* const button = element->Owner().Find<Engine::Button>()) {
      button->SetInteractable(IsEnable);
    }
  }
};

struct WaitAnimationEndCommandScriptable : StoryLineCommandScriptable {
  std::string UiElementId;
  bool NeedWaitUiElement = true;
  using Self = WaitAnimationEndCommandScriptable;
  static constexpr Members<&Self::UiElementId, &Self::NeedWaitUiElement> DeclareFields{};

  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    using Observer = UIBaseAnimationCompleteObserverComponent;
    const Ref<Engine::Rectangle> element = co_await GetReferenceById(story, UiElementId, NeedWaitUiElement);
    if (!element) co_return Engine::Logger::LogError("Something went wrong!");
    const Ref<Observer> observer = element->Owner().FindInParents<Observer>();
    if (!observer) {
      co_return Engine::Logger::LogError("Cannot get `IUIAnimationCompleteObserver` on UI element with id - `" +
                                         UiElementId + "`!");
    }
    co_await WaitUntil([&] {
      if (observer) observer->Tick();
      return !observer || observer->AnimationComplete().Value();
    });
  }
};

std::vector<Ref<FeatureLockView>> ViewsOfLock(const std::string& id) {
  std::vector<Ref<FeatureLockView>> views = FeatureLocksStorage::Find(id);
  if (views.empty()) Engine::Logger::LogError("Feature lock with id " + id + " doesn't exist in the current scene");
  return views;
}

struct FeatureLockCustomState {
  std::string FutureLockId, TooltipLocale;
  int TooltipState = 0;
  using Self = FeatureLockCustomState;
  static constexpr Members<&Self::FutureLockId, &Self::TooltipLocale, &Self::TooltipState> DeclareFields{};
};

struct FeatureLockCustomStatesCommandScriptable : InstantStoryCommand {
  std::vector<FeatureLockCustomState> FutureLockCustomStates;
  static constexpr Members<&FeatureLockCustomStatesCommandScriptable::FutureLockCustomStates> DeclareFields{};

  void Do(StoryResolver&) override {
    for (const auto& [id, tooltip, state] : FutureLockCustomStates) {
      for (const auto& view : ViewsOfLock(id)) view->ActivateCustomState(state, tooltip);
    }
  }
};

struct FeatureLockRevertCommandScriptable : InstantStoryCommand {
  std::vector<std::string> FutureLockIds;
  static constexpr Members<&FeatureLockRevertCommandScriptable::FutureLockIds> DeclareFields{};

  void Do(StoryResolver&) override {
    for (const std::string& id : FutureLockIds) {
      for (const auto& view : ViewsOfLock(id)) view->RevertCustomState();
    }
  }
};

const Register<UiBlockEnableCommandScriptable, UiBlockDisableCommandScriptable, UiBlockAddExclusionCommandScriptable,
               UiBlockRemoveExclusionCommandScriptable, AwaitUIElementClickCommandScriptable,
               ChangeBtnEnableStateCommandScriptable, WaitAnimationEndCommandScriptable,
               FeatureLockCustomStatesCommandScriptable, FeatureLockRevertCommandScriptable>
    classes;

}  // namespace
}  // namespace Zendrik::Game
