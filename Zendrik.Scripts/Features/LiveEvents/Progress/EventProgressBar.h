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

// The bar in the icon of a live event, which shows how far the player is on the way to the next milestone. When the
// player gets points, these fly to the icon and fill the bar, one milestone after the other. Nothing else can happen on
// the board meanwhile. If the board is busy or the player is elsewhere, the points wait until the player is on the
// board and nothing else happens there.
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
  Trigger PlayTrigger;       // tells the view to play the steps of Bar
  std::string CollectSound;  // the sound for each piece that arrives at the icon; empty for silence

  // Returns how many new points the last animation has shown.
  std::int64_t LastRewardDiff() const { return _lastRewardDiff; }
  // In a tournament, the first milestone unlocks the leaderboard.
  bool IsFirstMilestone() const { return _firstStepLeadsToFirstMilestone && Bar.GetCurrent().first == 0; }
  bool HasPassedFirstMilestone() const;

  // Lets the player's new points fill the bar, unless they have to wait for the board. Call this in each frame.
  void TryPlay();
  // Ends the animation: shows the player's present progress at once, and lets the board go on.
  void CompleteSteps();

  Awaiter<> Activate() override;
  Awaiter<> Deactivate() override;

 private:
  class BoardLock;

  void CreateSteps(std::int64_t from, std::int64_t to);
  void BlockBoard();
  void ShowPresentProgress();

  Shared::MilestonesComponent& _milestones;
  Shared::ICounterData& _points;
  std::int64_t _lastPoints;  // the points that have been played already
  std::int64_t _lastRewardDiff = 0;
  bool _firstStepLeadsToFirstMilestone = false;  // the steps are those of Bar
  std::shared_ptr<BoardLock> _playing;           // keeps the board waiting while the bar plays; null otherwise
};

// The parts of the bar on the screen. The member `Animation` plays the clip "Reward" when a milestone is reached. If
// the first milestone unlocks something, the clip "Unlock" is played for this milestone instead. A bar that is only
// shown while it plays also needs the clips "Show" and "Hide".
struct EventProgressBarUIComponent : ViewComponent {
  Ref<Engine::Animation> Animation;
  Ref<AcceleratedProgressBarUIComponent> AcceleratedProgressBar;
  Ref<Engine::Object> FlyingLootTargetPoint;
  Ref<DataBinding::TweenAnimation> CollectTween;
  Ref<InterfaceParticles> CollectSparks;
  Ref<VibrationFeedbackComponent> VibrationFeedback;
  int MaxFlyLootParticlesAmount = 25;
  float ShowDelay = 0, DelayAfterMilestone = 0, DelayBeforeHide = 0;
  // The three members below are optional.
  Ref<Engine::Image> ResourceIcon, MilestoneIcon;
  Ref<DataBinding::StateElementBase> LockStateGroup;  // 1 on the way to the first milestone, otherwise 0

  static void DeclareFields(Framework::Fields<EventProgressBarUIComponent> fields);
};

class EventProgressBarView : public View<EventProgressBarViewModel, EventProgressBarUIComponent> {
 public:
  using View::View;

 private:
  void BindViewModel() override;
  void UnbindViewModel() override { _play.Stop(); }
  Awaiter<> PlayAsync();
  Awaiter<> PlayStep();
  Awaiter<> FlyUntilFirstPointArrives();
  void OnPointArrived();
  void ShowLockBeforeFirstMilestone();
  void Rewind();

  ChildAcceleratedProgressBarView* _bar = nullptr;
  Bindings _loot;
  Framework::Tasks _play;
};

}  // namespace Zendrik::Game
