#include "Zendrik.Scripts/Features/Board/PathScreen/PathProgress.h"

#include <algorithm>

#include "Engine/Frames/Waits.h"
#include "Engine/Interface/Image.h"
#include "Orvane.DataBinding/Clips/AnimationExtension.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/PathGenerator/PathTemplateDescription.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Paths/PathDescription.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"

namespace Zendrik::Game {
namespace {

const Register<PathProgressUIView> classes;

}  // namespace

void PathProgressUIView::DeclareFields(Framework::Fields<PathProgressUIView> fields) {
  using Self = PathProgressUIView;
  SmoothProgressUIView::DeclareFields(fields);
  Members<&Self::AnimationBar, &Self::AnimationEndDelay, &Self::ProgressActiveAnimation, &Self::ArrowsAnimation,
          &Self::ProgressShowClipName, &Self::ProgressHideClipName>()(fields);
}

// AnimationBar covers the part that isn't filled.
void PathProgressUIView::SetProgressAlong(int axis, float value) {
  if (AnimationBar) Resize(*AnimationBar, axis, 1 - value);
  SmoothProgressUIView::SetProgressAlong(axis, value);
}

// Called at each step of the character.
void PathProgressUIView::Glow() {
  _stop.Stop();  // EndGlow may have been called just before, and would soon end the glow
  if (!IsActiveInScene() || _isGlowing) return;
  _isGlowing = true;
  ArrowsAnimation->Play();
  ProgressActiveAnimation->Play(ProgressShowClipName);
}

// Called at the last step of a walk.
void PathProgressUIView::EndGlow() {
  _stop.Stop();  // the delay in StopAnimation begins again
  if (_isGlowing) _stop = StartRoutine(StopAnimation());
}

Awaiter<> PathProgressUIView::StopAnimation() {
  co_await Engine::Seconds(AnimationEndDelay);
  ProgressActiveAnimation->Play(ProgressHideClipName);
  ArrowsAnimation->Stop();
  _isGlowing = false;
}

void PathProgressUIView::OnDisabled() {
  SmoothProgressUIView::OnDisabled();
  _isGlowing = false;
  // While the bar is hidden, the animation that ends the glow doesn't play.
  if (ProgressActiveAnimation)
    DataBinding::AnimationExtension::SetLastFrame(*ProgressActiveAnimation, ProgressHideClipName);
}

void PathProgressUIPresenter::OnSetView() {
  Shared::CurrentPathData& path = _user.CurrentPath();
  _pathObserver.emplace(path.PathData, [this] { UpdatePath(); });
  _progressObserver.emplace(path.GraphData.TilesPassedProgressData, [this] { OnStep(); });
  UpdatePath();
}

void PathProgressUIPresenter::OnDispose() {
  _pathObserver.reset();
  _progressObserver.reset();
  UIViewPresenter::OnDispose();
}

// Called when the player moves to another path, and when the bar is loaded.
void PathProgressUIPresenter::UpdatePath() {
  const Shared::PathDescription* const path = _user.CurrentPath().PathData.Value();
  if (!path || !View()) return;

  // The bar is full when the player has passed as many tiles as there are between two bosses.
  _progressMax = std::max(_user.Metadata().PathTemplates.Get(path->Template).ProgressMax, 1);
  const int passedTiles = _user.CurrentPath().GraphData.TilesPassedProgressData.Value();
  View()->JumpTo(FilledPart(passedTiles));
}

// The number of passed tiles is 0 again as soon as the player arrives at a boss. The bar, however, should be full at
// the boss, and stay full until the boss screen is shown.
void PathProgressUIPresenter::OnStep() {
  const Shared::PathGraphData& graph = _user.CurrentPath().GraphData;
  const bool isAtBoss = graph.CurrentTile() && graph.CurrentTile()->ChunkType == Shared::ChunkType::Boss;
  UpdateProgress(isAtBoss ? _progressMax : graph.TilesPassedProgressData.Value());
}

float PathProgressUIPresenter::FilledPart(int passedTiles) const {
  return std::clamp(static_cast<float>(passedTiles) / static_cast<float>(_progressMax), 0.0f, 1.0f);
}

// The bar shows how far the player is on the way to the next boss, and glows while the character walks.
void PathProgressUIPresenter::UpdateProgress(int passedTiles) {
  const Ref<PathProgressUIView> view = View();
  if (!view) return;

  // After a boss, the bar begins again.
  const float filled = FilledPart(passedTiles);
  if (filled < view->TargetProgress()) {
    view->JumpTo(filled);
  } else {
    view->MoveTo(filled);
  }

  view->Glow();
  const bool isLastStep = _user.GetCounter("step").Amount() == 0;  // counts the steps that are left of the roll
  if (isLastStep) view->EndGlow();
}

}  // namespace Zendrik::Game
