#pragma once

#include <deque>

#include "Zendrik.Scripts/Features/LiveEvents/Panel/EventsPanel.h"
#include "Zendrik.Scripts/Interface/Views/ViewFactory.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Engine {
class Animation;
}

// Shows that the player has got points in a live event. First a banner says how many, and then small icons fly from
// there to the icon of the event. If there are several such gains, they are shown one after the other.
namespace Zendrik::Game {

class VibrationFeedbackComponent;

// Points that the player has got at one time, and how far their animation has been played.
struct MiniEventLootAnimationData {
  Ref<Engine::Sprite> Icon;      // what flies
  Ref<Engine::Object> IconRoot;  // where it flies to; if this is hidden, the animation ends early
  std::int64_t Diff = 0;         // how many points the player has got
  int MaxAmount = 0;             // how many icons may fly at most

  Trigger LootSpawnStartTrigger;                // called when the icons begin to fly
  Trigger CompleteStepCollectAnimationTrigger;  // called as each of them arrives
  int Arrived = 0;                              // how many have arrived
  bool IsCompleted = false;                     // whether the animation is over, even if it has ended early
};

class MiniEventLootViewModel : public ViewModel<>,
                               public IStateActivatable<PathState>,
                               public IStateLateTickable<PathState> {
 public:
  Trigger PlayCollectAnimationTrigger, StopTrigger;
  // Returns null if no animation is being played.
  MiniEventLootAnimationData* ExecutingAnimationData() const { return _executing.get(); }

  // The result tells how far the animation has been played.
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
  Ref<Engine::Object> Banner;  // the icons begin to fly in its middle
  Ref<Engine::Image> Icon;
  Ref<Engine::Text> CounterText;
  Ref<Engine::Image> Piece;  // the template for the icons that fly
  Ref<Engine::Animation> Animation;
  Ref<VibrationFeedbackComponent> VibrationFeedback;
  float FlightSeconds = 0.4f;  // how long each icon flies
  float SpawnSeconds = 0.25f;  // within this time, all icons begin to fly

  // Called by the banner's clip when the icons should begin to fly.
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
  void CreatePieces(int count);
  void MovePieces(MiniEventLootAnimationData& data, Vector3 from, Vector3 to, float time);
  bool MovePiece(int index, Vector3 from, Vector3 to, float share);
  void Stop();

  std::vector<Ref<Engine::Object>> _pieces;
  Framework::Tasks _flight;
};

struct MiniEventLootViewFactory : ViewFactory<MiniEventLootUIComponent, MiniEventLootViewModel, MiniEventLootView> {
  explicit MiniEventLootViewFactory(EventsPanelViewModel& panel)
      : ViewFactory({"", [&panel] { return panel.TemplateInstance(); }}) {}
};

}  // namespace Zendrik::Game
