#pragma once

#include "Zendrik.Scripts/Features/LiveEvents/Progress/AcceleratedProgressBarView.h"
#include "Zendrik.Scripts/Features/LiveEvents/Progress/EventBoard.h"
#include "Zendrik.Scripts/Interface/Effects/InterfaceParticles.h"

namespace Engine {
class Animation;
}
namespace DataBinding {
class StateElementBase;
class TweenAnimation;
}  // namespace DataBinding
namespace Zendrik::Shared {
struct MilestonesComponent;
}

// The way to an event's next milestone, inside its icon. A gain flies in and fills it, milestone by milestone, while
// the board waits. What is gained during a step, a play or a visit elsewhere is played afterwards.
namespace Zendrik::Game {

class VibrationFeedbackComponent;

class EventProgressBarViewModel : public ViewModel<> {
 public:
  EventProgressBarViewModel(const EventBoard& board, Shared::MilestonesComponent& milestones,
                            Shared::ICounterData& points);
  ~EventProgressBarViewModel() override;

  const EventBoard& Board;
  AcceleratedProgressBarViewModel Bar;
  Property<Ref<Engine::Sprite>> ResourceIcon, MilestoneIcon;
  Trigger PlayTrigger;
  std::string CollectSound;  // for each piece that arrives; none if empty

  std::int64_t LastRewardDiff() const { return _lastRewardDiff; }
  // Whether the current step is that of the first milestone, which in a tournament unlocks the leaderboard.
  bool IsFirstMilestone() const { return _startsAtFirstMilestone && Bar.GetCurrent().first == 0; }
  bool HasPassedFirstMilestone() const;

  void TryPlay();
  // Shows what is true, and frees the board.
  void CompleteSteps();

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;

 private:
  class BoardLock;

  Shared::MilestonesComponent& _milestones;
  Shared::ICounterData& _points;
  std::int64_t _lastPoints, _lastRewardDiff = 0;
  bool _startsAtFirstMilestone = false;
  std::shared_ptr<BoardLock> _playing;
};

// Its animation has the clip "Reward"; a bar that shows only while it plays also "Show" and "Hide", and one whose first
// milestone unlocks something "Unlock".
struct EventProgressBarUIComponent : ViewComponent {
  Ref<Engine::Animation> Animation;
  Ref<AcceleratedProgressBarUIComponent> AcceleratedProgressBar;
  Ref<Engine::Object> FlyingLootTargetPoint;
  Ref<DataBinding::TweenAnimation> CollectTween;
  Ref<InterfaceParticles> CollectSparks;
  Ref<VibrationFeedbackComponent> VibrationFeedback;
  int MaxFlyLootParticlesAmount = 25;
  float ShowDelay = 0, DelayAfterMilestone = 0, DelayBeforeHide = 0;
  // These may be left out.
  Ref<Engine::Image> ResourceIcon, MilestoneIcon;
  Ref<DataBinding::StateElementBase> LockStateGroup;  // 1 on the way to the first milestone

  static void DeclareFields(Framework::Fields<EventProgressBarUIComponent> fields);
};

class EventProgressBarView : public View<EventProgressBarViewModel, EventProgressBarUIComponent> {
 public:
  using View::View;

 private:
  void BindViewModel() override;
  void UnbindViewModel() override { _play.Stop(); }
  Awaiter<> PlayAsync();
  Awaiter<> AwaitFirstPiece();
  void OnPieceCollected();
  void ShowLock();
  void Rewind();

  ChildAcceleratedProgressBarView* _bar = nullptr;
  Bindings _loot;
  Framework::Tasks _play;
};

}  // namespace Zendrik::Game
