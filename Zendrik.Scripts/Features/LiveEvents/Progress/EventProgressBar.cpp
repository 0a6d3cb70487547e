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

// For as long as it lives, the board counts as playing a step and its buttons rest.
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

void EventProgressBarViewModel::TryPlay() {
  const std::int64_t points = _points.Amount();
  if (points == _lastPoints || _playing || !IsShown().Value() || !IsAttached.Value() || Board.IsStepPlaying()) return;
  _startsAtFirstMilestone = false;
  Bar.CreateStepsFromQuests(_milestones.Milestones, _lastPoints, points,
                            [this](int index, const Shared::Milestone&, float from, float to) {
                              _startsAtFirstMilestone |= index == 0;
                              const bool isComplete = index < _milestones.Index.Value();
                              return AcceleratedProgressBarStep{from, to, 1, [isComplete] { return isComplete; }};
                            });
  _lastRewardDiff = points - std::exchange(_lastPoints, points);
  if (Bar.Steps().empty()) return CompleteSteps();
  _playing = std::make_shared<BoardLock>(Board);
  Board.Scenarios.Enqueue(
      std::make_shared<CustomScenario>([playing = std::weak_ptr(_playing)] { return playing.expired(); }, true));
  PlayTrigger.Call();
}

void EventProgressBarViewModel::CompleteSteps() {
  // Asking a closed event for its milestone would add that to the state.
  if (_lastPoints > 0 && _lastPoints == _points.Amount()) {
    Bar.SetRaw(Board.Quests.GetCurrentProgress(_milestones, _lastPoints));
  } else if (_points.Amount() == 0) {
    Bar.SetRaw(0);
  }
  Bar.CompleteSteps();
  _playing = nullptr;
}

Awaiter<> EventProgressBarViewModel::Activate() {
  if (!_playing) CompleteSteps();
  return ViewModel::Activate();
}

Awaiter<> EventProgressBarViewModel::Deactivate() {
  const Awaiter<> hidden = ViewModel::Deactivate();
  CompleteSteps();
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
  Listen(ViewModel().CallHide, [this] { Rewind(); });
  Rewind();
}

void EventProgressBarView::Rewind() {
  _play.Stop();
  _loot.ClearBindings();
  Instance().CollectTween->StopAndReset();
  for (const char* clip : {"Reward", "Show"}) DataBinding::AnimationExtension::Reset(*Instance().Animation, clip);
}

Awaiter<> EventProgressBarView::PlayAsync() {
  using DataBinding::AnimationExtension::PlayFromStartAsync;
  if (Instance().ShowDelay > 0) co_await Engine::Seconds(Instance().ShowDelay);
  _bar->Prepare();
  co_await _play.Own(AwaitFirstPiece());
  do {
    ShowLock();
    co_await _play.Own(_bar->PlayCurrent());
    if (ViewModel().Bar.GetCurrent().second.IsComplete()) {
      const bool unlocks = ViewModel().IsFirstMilestone() && Instance().Animation->Find("Unlock");
      co_await PlayFromStartAsync(Instance().Animation, unlocks ? "Unlock" : "Reward", false, _bar->CurrentSpeed());
    }
    if (Instance().DelayAfterMilestone > 0) co_await Engine::Seconds(Instance().DelayAfterMilestone);
  } while (ViewModel().Bar.TryMoveNext());
  ViewModel().CompleteSteps();
  if (Instance().LockStateGroup && ViewModel().HasPassedFirstMilestone()) Instance().LockStateGroup->SetState(0);
  co_await Engine::Seconds(Instance().DelayBeforeHide);
  DataBinding::AnimationExtension::PlayFromStart(*Instance().Animation, "Hide");
}

// Or for the flight to be cut short.
Awaiter<> EventProgressBarView::AwaitFirstPiece() {
  const auto flight = ViewModel().Board.Loot.RequestCollectAnimation(
      ViewModel().ResourceIcon.Value(), *Instance().FlyingLootTargetPoint, ViewModel().LastRewardDiff(),
      Instance().MaxFlyLootParticlesAmount);
  _loot.ClearBindings();
  _loot.Listen(flight->LootSpawnStartTrigger, [this] {
    ShowLock();
    DataBinding::AnimationExtension::PlayFromStart(*Instance().Animation, "Show");
  });
  _loot.Listen(flight->CompleteStepCollectAnimationTrigger, [this] { OnPieceCollected(); });
  while (flight->Arrived == 0 && !flight->IsCompleted) co_await Engine::NextFrame();
}

void EventProgressBarView::OnPieceCollected() {
  if (IsDisposed()) return;
  Instance().CollectTween->StopAndReset();
  Instance().CollectTween->Play();
  Instance().CollectSparks->Play();
  Instance().VibrationFeedback->Execute();
  if (const std::string& sound = ViewModel().CollectSound; !sound.empty()) {
    ViewModel().Board.Audio.Play(AudioGroupType::UniversalReward, sound);
  }
}

void EventProgressBarView::ShowLock() {
  if (Instance().LockStateGroup) Instance().LockStateGroup->SetState(ViewModel().IsFirstMilestone() ? 1 : 0);
}

}  // namespace Zendrik::Game
