#pragma once

#include "Zendrik.Scripts/Features/Mining/AfkMiningData.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"

namespace Engine {
class Animation;
}

// The screen of LevelUp.h as a reactive view, for a scenario to wait for and to hurry.
namespace Zendrik::Game {

class AutorewardLvlUpNViewModel : public BlurViewModel<>, public IProcessableObject {
 public:
  AutorewardLvlUpNViewModel(BlurController& blur, Shared::IUser& user, IAfkMiningData& mining)
      : BlurViewModel(blur), _user(user), _mining(mining) {}

  Property<std::int64_t> AfkLevelCounter, ResourceCounter;
  Trigger SkipAnimation;
  // Keeps its scenario waiting while it is not shown.
  bool IsLockProcess = false;
  Framework::Event<> OnClosing;

  // Counts the rate up, and jumps to its end once the clip is over.
  Awaiter<> ResourceCountEvent(std::function<bool()> isCompletedAnimation);
  void AutofarmEvent();

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;
  bool IsCurrentProcess() const override { return IsLockProcess || IsShown().Value(); }
  void SpeedUp() override { SkipAnimation.Call(); }

 private:
  Shared::IUser& _user;
  IAfkMiningData& _mining;
};

// Its clip calls the two methods.
struct AutorewardLvlUpUIComponent : UIWindowComponent {
  Ref<Engine::Text> ResourcesRate, LvlText;
  Ref<Engine::Animation> Animation;
  Ref<Engine::Button> Close;

  Engine::Signal<> AnimationCountAutofarmEvent, AnimationResourceCountEvent;
  void AnimationCountAutofarm() { AnimationCountAutofarmEvent.Raise(); }
  void AnimationResourceCount() { AnimationResourceCountEvent.Raise(); }

  static void DeclareFields(Framework::Fields<AutorewardLvlUpUIComponent> fields);
  static void DeclareMethods(Engine::Methods<AutorewardLvlUpUIComponent> methods);
};

class AutorewardLvlUpView : public BlurView<AutorewardLvlUpNViewModel, AutorewardLvlUpUIComponent> {
 public:
  using BlurView::BlurView;

 private:
  void BindViewModel() override;
  bool IsCompleted() const;
  void Skip();
};

struct AutorewardLvlUpViewFactory
    : ViewFactory<AutorewardLvlUpUIComponent, AutorewardLvlUpNViewModel, AutorewardLvlUpView> {};

}  // namespace Zendrik::Game
