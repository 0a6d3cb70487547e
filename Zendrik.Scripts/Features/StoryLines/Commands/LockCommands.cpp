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

// Some of these commands of the story lines lock the screen, so that the player can press only what a lesson is about.
// Others wait for something on the screen, such as a press on a button. The parts of the screen have ids, such as
// "Board/menu".
namespace Zendrik::Game {
namespace {

struct UiBlockEnableCommandScriptable : InstantStoryCommand {
  void Do(StoryResolver& story) override { story.LockScreen(); }
};

struct UiBlockDisableCommandScriptable : InstantStoryCommand {
  void Do(StoryResolver& story) override { story.UnlockScreen(); }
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

class AwaitedClick {
 public:
  // If `intercepts` is true, the button itself doesn't react to the press.
  AwaitedClick(Engine::Button& button, bool intercepts) {
    if (intercepts) _interception = button.Owner().Add<Engine::ClickInterception>();
    _heard = PressOf(button).Listen(On<&AwaitedClick::OnClick>(this));
  }
  ~AwaitedClick() {
    if (!_interception) return;
    _interception->SetEnabled(false);
    Engine::Destroy(*_interception);
  }

  bool HasCome = false;

 private:
  Engine::Signal<>& PressOf(Engine::Button& button) const {
    // On a LongClickButton, a long press counts too, after which only UnblockableClick is raised.
    auto* const longClickButton = dynamic_cast<LongClickButton*>(&button);
    if (longClickButton) return longClickButton->UnblockableClick;
    return _interception ? _interception->Clicked : button.Clicked;
  }
  void OnClick() { HasCome = true; }

  Ref<Engine::ClickInterception> _interception;
  Subscription _heard;
};

struct AwaitUIElementClickCommandScriptable : StoryLineCommandScriptable {
  std::string UiReferenceId;
  bool InterceptClick = false;
  using Self = AwaitUIElementClickCommandScriptable;
  static constexpr Members<&Self::UiReferenceId, &Self::InterceptClick> DeclareFields{};

  // If InterceptClick is true, the button itself doesn't react.
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    const Ref<Engine::Rectangle> element = co_await UIElementReferencesProvider::GetUiReferenceById(UiReferenceId);
    if (!element) {
      // If the lesson has locked everything else, the player couldn't press anything now.
      story.UnlockScreen();
      Engine::Logger::LogError("Can't find object '" + UiReferenceId + "' to await click! Turn off Block UI!");
      co_return;
    }
    const Ref<Engine::Button> button = element->Owner().Find<Engine::Button>();
    if (!button) throw Framework::InvalidOperationError("Can't find button on object '" + UiReferenceId + "'");

    // If the lesson has locked the screen, let the player press this button nevertheless, until the command ends.
    if (UiBlockController::Instance().IsActive()) story.Exclude(UiReferenceId);
    const AwaitedClick click(*button, InterceptClick);
    co_await WaitUntil([&] { return click.HasCome || !button; });  // `button` becomes null if it is destroyed

    // Subject is the button that the step explains. If it disappears, the step begins again. This must not happen after
    // the player has pressed it, so forget the button.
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
      // In spite of this text, nothing is turned off.
      Engine::Logger::LogError("Can't find object '" + UiReferenceId + "' to add to Block UI! Turn off Block UI!");
      co_return;
    }
    auto* const button = element->Owner().Find<Engine::Button>();
    if (button) button->SetInteractable(IsEnable);
  }
};

struct WaitAnimationEndCommandScriptable : StoryLineCommandScriptable {
  std::string UiElementId;
  bool NeedWaitUiElement = true;
  using Self = WaitAnimationEndCommandScriptable;
  static constexpr Members<&Self::UiElementId, &Self::NeedWaitUiElement> DeclareFields{};

  // Waits until the animation of the panel that contains the element is over.
  Awaiter<> ExecuteInternal(StoryResolver& story) override {
    using Observer = UIBaseAnimationCompleteObserverComponent;
    const Ref<Engine::Rectangle> element = co_await GetReferenceById(story, UiElementId, NeedWaitUiElement);
    if (!element) {
      Engine::Logger::LogError("Something went wrong!");  // there is no such element
      co_return;
    }
    const Ref<Observer> observer = element->Owner().FindInParents<Observer>();
    if (!observer) {
      Engine::Logger::LogError("Cannot get `IUIAnimationCompleteObserver` on UI element with id - `" + UiElementId +
                               "`!");
      co_return;
    }

    co_await WaitUntil([&] {
      if (observer) observer->Tick();  // looks whether the animation is over
      const bool isDestroyed = !observer;
      return isDestroyed || observer->AnimationComplete().Value();
    });
  }
};

// A lock covers a button as long as the feature behind it isn't open.
std::vector<Ref<FeatureLockView>> ViewsOfLock(const std::string& id) {
  std::vector<Ref<FeatureLockView>> views = FeatureLocksStorage::Find(id);
  if (views.empty()) Engine::Logger::LogError("Feature lock with id " + id + " doesn't exist in the current scene");
  return views;
}

// How the tutorial shows the lock on the button of a feature. If TooltipState is 0, it looks locked, and if it is 1,
// unlocked. TooltipLocale is the key of the text that appears when the player taps the lock.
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
