#pragma once

#include <deque>

#include "Zendrik.Scripts/Features/LiveEvents/Panel/EventsPanel.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Engine {
class Animation;
}

// Points of an event: a banner says how many, and then they fly to the event's icon. One gain after the other.
namespace Zendrik::Game {

class VibrationFeedbackComponent;

struct MiniEventLootAnimationData {
  Ref<Engine::Sprite> Icon;
  Ref<Engine::Object> IconRoot;  // where they fly to; once that is not shown, the animation is over
  std::int64_t Diff = 0;
  int MaxAmount = 0;  // of flying icons

  Trigger LootSpawnStartTrigger;
  Trigger CompleteStepCollectAnimationTrigger;  // as each arrives
  int Arrived = 0;
  bool IsCompleted = false;  // also where it was cut short
};

class MiniEventLootViewModel : public ViewModel<>,
                               public IStateActivatable<PathState>,
                               public IStateLateTickable<PathState> {
 public:
  Trigger PlayCollectAnimationTrigger, StopTrigger;
  // Null while none plays.
  MiniEventLootAnimationData* ExecutingAnimationData() const { return _executing.get(); }

  std::shared_ptr<MiniEventLootAnimationData> RequestCollectAnimation(Ref<Engine::Sprite> icon,
                                                                      Engine::Object& iconRoot, std::int64_t diff,
                                                                      int maxAmount);
  void CompleteCollectAnimation();

  Awaiter<> StateActivateAsync(CancellationToken) override { return Activate(); }
  void StateDeactivate() override { Close(); }
  void StateLateTick() override;
  Awaiter<> Deactivate() override;

 private:
  std::deque<std::shared_ptr<MiniEventLootAnimationData>> _animationQueue;
  std::shared_ptr<MiniEventLootAnimationData> _executing;
};

struct MiniEventLootUIComponent : ViewComponent {
  Ref<Engine::Object> Banner;  // the icons start at its middle
  Ref<Engine::Image> Icon;
  Ref<Engine::Text> CounterText;
  Ref<Engine::Image> Piece;  // what flies is a copy of it
  Ref<Engine::Animation> Animation;
  Ref<VibrationFeedbackComponent> VibrationFeedback;
  float FlightSeconds = 0.4f, SpawnSeconds = 0.25f;  // of one icon; from the first to the last

  Engine::Signal<> OnResourcesSpawn;
  void OnResourcesSpawnEvent() { OnResourcesSpawn.Raise(); }

  static void DeclareFields(Framework::Fields<MiniEventLootUIComponent> fields);
  static void DeclareMethods(Engine::Methods<MiniEventLootUIComponent> methods);
};

class MiniEventLootView : public ActivationView<MiniEventLootViewModel, MiniEventLootUIComponent> {
 public:
  using ActivationView::ActivationView;

 private:
  void BindViewModel() override;
  void Play();
  Awaiter<> Fly();
  void Stop();

  std::vector<Ref<Engine::Object>> _pieces;
  Framework::Tasks _flight;
};

struct MiniEventLootViewFactory : ViewFactory<MiniEventLootUIComponent, MiniEventLootViewModel, MiniEventLootView> {
  explicit MiniEventLootViewFactory(EventsPanelViewModel& panel)
      : ViewFactory({"", [&panel] { return panel.TemplateInstance(); }}) {}
};

}  // namespace Zendrik::Game
