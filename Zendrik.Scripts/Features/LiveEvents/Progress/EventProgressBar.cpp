#include "Zendrik.Scripts/Features/LiveEvents/Progress/EventProgressBar.h"

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Image.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.DataBinding/States/StateElement.h"
#include "Orvane.DataBinding/Tweens/Tween.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/LiveEvents/MilestonesComponent.h"
#include "Zendrik.Scripts/Common/Audio/AudioManager.h"
#include "Zendrik.Scripts/Common/Haptics/VibrationFeedback.h"
#include "Zendrik.Scripts/Features/Board/Scene/PathState.h"
#include "Zendrik.Scripts/Features/LiveEvents/Progress/MiniEventLoot.h"
#include "Zendrik.Scripts/Features/Quests/QuestsService.h"
#include "Zendrik.Scripts/Interface/Hud/UICommander.h"
#include "Zendrik.Scripts/World/Scenarios/BasicScenarios.h"
#include "Zendrik.Scripts/World/Scenarios/ScenariosService.h"

namespace Zendrik::Game {
namespace {
const Register<EventProgressBarUIComponent> classes;
const Services<EventBoard> services;
}  // namespace

bool EventBoard::IsStepPlaying() const {
  return !Scene.Root() || Scene.Root()->IsStepPlaying.Value();
}

// While this object exists, the board counts as busy, and its buttons can't be pressed.
class EventProgressBarViewModel::BoardLock {
 public:
  explicit BoardLock(const EventBoard& board) {
    board.Scene.Root()->IsStepPlaying.AddUniqueFlag(_stepFlag);
    board.Commander.AddInteractableFlagToPathUIButtons(_uiFlag, ButtonGroup::All);
  }

 private:
  Shared::ConstFlag _stepFlag{true}, _uiFlag{false};
};

EventProgressBarViewModel::EventProgressBarViewModel(const EventBoard& board, Shared::MilestonesComponent& milestones,
                                                     Shared::ICounterData& points)
    : Board(board), Bar(board.User), _milestones(milestones), _points(points), _lastPoints(points.Amount()) {}

EventProgressBarViewModel::~EventProgressBarViewModel() = default;

bool EventProgressBarViewModel::HasPassedFirstMilestone() const {
  return _milestones.Index.Value() > 0;
}

// Creates a step of the bar for each milestone on the way. For example, the way from 90 to 120 points has two steps if
// there is a milestone at 100.
void EventProgressBarViewModel::CreateSteps(std::int64_t from, std::int64_t to) {
  _firstStepLeadsToFirstMilestone = false;
  // In this step, the bar is filled from `fullAtBegin` to `fullAtEnd`, which lie between 0 and 1.
  const auto makeStep = [this](int milestone, const Shared::Milestone&, float fullAtBegin, float fullAtEnd) {
    // In a tournament, the first milestone unlocks the leaderboard. So the bar shows a lock on the way there.
    if (milestone == 0) _firstStepLeadsToFirstMilestone = true;

    // If Condition is true, the view celebrates the milestone after the step. The last step may end before its
    // milestone, because the player has no more points.
    const bool isReached = milestone < _milestones.Index.Value();  // Index is the number of the next milestone
    return AcceleratedProgressBarStep{
        .FromValue = fullAtBegin, .Value = fullAtEnd, .MaxValue = 1, .Condition = [isReached] { return isReached; }};
  };
  Bar.CreateStepsFromQuests(_milestones.Milestones, from, to, makeStep);
}

// The board goes on when CompleteSteps sets _playing to null.
void EventProgressBarViewModel::BlockBoard() {
  _playing = std::make_shared<BoardLock>(Board);  // as long as it exists, the player can't press the board's buttons

  // Walks, fights and prizes are scenarios, which the board shows one after the other. Add a scenario that shows
  // nothing while the bar is playing. The next scenario can't begin before this one has ended.
  const auto isOver = [playing = std::weak_ptr(_playing)] { return playing.expired(); };
  Board.Scenarios.Enqueue(std::make_shared<CustomScenario>(isOver, /*needWait=*/true));
}

// If the player has got new points in the event, lets them fill the bar. The board, on which the player's character
// walks, has to wait meanwhile, so that the player sees one thing after the other.
void EventProgressBarViewModel::TryPlay() {
  const std::int64_t points = _points.Amount();
  if (points == _lastPoints) return;
  const bool canBeSeen = IsShown().Value() && IsAttached.Value();
  const bool isBusy = _playing || Board.IsStepPlaying();  // earlier points still fill the bar, or the character walks
  if (!canBeSeen || isBusy) return;

  CreateSteps(/*from=*/_lastPoints, /*to=*/points);
  _lastRewardDiff = points - _lastPoints;  // this many points fly to the icon
  _lastPoints = points;

  // There is nothing to play if the points were set back, or if the player has already reached the last milestone.
  if (Bar.Steps().empty()) {
    CompleteSteps();
    return;
  }

  BlockBoard();
  PlayTrigger.Call();  // the view now plays the steps (PlayAsync), and then calls CompleteSteps
}

void EventProgressBarViewModel::CompleteSteps() {
  ShowPresentProgress();
  Bar.CompleteSteps();
  _playing = nullptr;  // no longer blocks the board
}

void EventProgressBarViewModel::ShowPresentProgress() {
  const std::int64_t points = _points.Amount();
  // The points may just have been set back to 0.
  if (points == 0) {
    Bar.SetRaw(0);
    return;
  }

  // If the player has got new points, leave the bar as it is: TryPlay will let these points fill it.
  const bool hasNewPoints = points != _lastPoints;
  if (!hasNewPoints) Bar.SetRaw(Board.Quests.GetCurrentProgress(_milestones, points));
}

Awaiter<> EventProgressBarViewModel::Activate() {
  if (!_playing) CompleteSteps();  // otherwise, new points are just filling the bar
  return ViewModel::Activate();
}

Awaiter<> EventProgressBarViewModel::Deactivate() {
  const Awaiter<> hidden = ViewModel::Deactivate();
  CompleteSteps();  // so that the board can go on
  return hidden;
}

void EventProgressBarUIComponent::DeclareFields(Framework::Fields<EventProgressBarUIComponent> fields) {
  using Self = EventProgressBarUIComponent;
  Members<&Self::Animation, &Self::AcceleratedProgressBar, &Self::FlyingLootTargetPoint, &Self::CollectTween,
          &Self::CollectSparks, &Self::VibrationFeedback, &Self::MaxFlyLootParticlesAmount, &Self::ShowDelay,
          &Self::DelayAfterMilestone, &Self::DelayBeforeHide, &Self::ResourceIcon, &Self::MilestoneIcon,
          &Self::LockStateGroup>()(fields);
}

void EventProgressBarView::BindViewModel() {
  _bar = &AddView<ChildAcceleratedProgressBarView>(ViewModel().Bar, *Instance().AcceleratedProgressBar);
  if (Instance().ResourceIcon) Follow(ViewModel().ResourceIcon, Instance().ResourceIcon);
  if (Instance().MilestoneIcon) Follow(ViewModel().MilestoneIcon, Instance().MilestoneIcon);
  Listen(ViewModel().PlayTrigger, [this] {
    _play.Stop();
    _play.Start(PlayAsync());
  });

  // When the event's icon is hidden, the animation stops, and the bar is prepared for the next one.
  Listen(ViewModel().CallHide, [this] { Rewind(); });
  Rewind();
}

void EventProgressBarView::Rewind() {
  _play.Stop();
  _loot.ClearBindings();
  Instance().CollectTween->StopAndReset();
  for (const char* clip : {"Reward", "Show"}) DataBinding::AnimationExtension::Reset(*Instance().Animation, clip);
}

// Lets the player's new points fly to the icon, and fill the bar. If the player leaves the board, `_play` stops this. A
// coroutine that this one waits for would then go on alone, so `_play` owns it as well.
Awaiter<> EventProgressBarView::PlayAsync() {
  if (Instance().ShowDelay > 0) co_await Engine::Seconds(Instance().ShowDelay);
  _bar->Prepare();
  co_await _play.Own(FlyUntilFirstPointArrives());
  do {  // in each step, the bar fills up to the next milestone, or to the player's points
    co_await _play.Own(PlayStep());
  } while (ViewModel().Bar.TryMoveNext());

  // The player couldn't roll while the bar was filling. CompleteSteps lets them roll again.
  ViewModel().CompleteSteps();

  // In a tournament, the bar shows a lock until the player has unlocked the leaderboard by the first milestone.
  const bool isUnlocked = ViewModel().HasPassedFirstMilestone();
  if (Instance().LockStateGroup && isUnlocked) Instance().LockStateGroup->SetState(0);  // hides the lock
  co_await Engine::Seconds(Instance().DelayBeforeHide);
  DataBinding::AnimationExtension::PlayFromStart(*Instance().Animation, "Hide");
}

Awaiter<> EventProgressBarView::PlayStep() {
  ShowLockBeforeFirstMilestone();
  co_await _play.Own(_bar->PlayCurrent());
  const bool isMilestoneReached = ViewModel().Bar.GetCurrent().second.IsComplete();
  if (isMilestoneReached) {
    // In a tournament, the first milestone opens the leaderboard, and has a clip of its own ("Unlock").
    const bool unlocks = ViewModel().IsFirstMilestone() && Instance().Animation->Find("Unlock");
    const char* const clip = unlocks ? "Unlock" : "Reward";
    const float speed = _bar->CurrentSpeed();  // the more steps there are, the faster each one is played
    co_await DataBinding::AnimationExtension::PlayFromStartAsync(Instance().Animation, clip, /*immediately=*/false,
                                                                 speed);
  }
  if (Instance().DelayAfterMilestone > 0) co_await Engine::Seconds(Instance().DelayAfterMilestone);
}

// The flight may end early, for example because the player leaves the board.
Awaiter<> EventProgressBarView::FlyUntilFirstPointArrives() {
  const auto flight = ViewModel().Board.Loot.RequestCollectAnimation(
      ViewModel().ResourceIcon.Value(), *Instance().FlyingLootTargetPoint, ViewModel().LastRewardDiff(),
      Instance().MaxFlyLootParticlesAmount);
  _loot.ClearBindings();

  _loot.Listen(flight->LootSpawnStartTrigger, [this] {
    ShowLockBeforeFirstMilestone();
    DataBinding::AnimationExtension::PlayFromStart(*Instance().Animation, "Show");
  });

  _loot.Listen(flight->CompleteStepCollectAnimationTrigger, [this] { OnPointArrived(); });
  while (flight->Arrived == 0 && !flight->IsCompleted) co_await Engine::NextFrame();
}

// The player's new points fly to the event's icon. This is called as each of them arrives there.
void EventProgressBarView::OnPointArrived() {
  if (IsDisposed()) return;
  Instance().CollectTween->StopAndReset();
  Instance().CollectTween->Play();
  Instance().CollectSparks->Play();
  Instance().VibrationFeedback->Execute();
  if (const std::string& sound = ViewModel().CollectSound; !sound.empty()) {
    ViewModel().Board.Audio.Play(AudioGroupType::UniversalReward, sound);
  }
}

// Only the bar of a tournament has a lock, because its first milestone unlocks the leaderboard.
void EventProgressBarView::ShowLockBeforeFirstMilestone() {
  if (Instance().LockStateGroup) Instance().LockStateGroup->SetState(ViewModel().IsFirstMilestone() ? 1 : 0);
}

}  // namespace Zendrik::Game
