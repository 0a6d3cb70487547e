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

void PathProgressUIView::SetProgressAlong(int axis, float value) {
  if (AnimationBar) Resize(*AnimationBar, axis, 1 - value);
  SmoothProgressUIView::SetProgressAlong(axis, value);
}

void PathProgressUIView::Glow() {
  _stop.Stop();
  if (!IsActiveInScene() || std::exchange(_isGlowing, true)) return;
  ArrowsAnimation->Play();
  ProgressActiveAnimation->Play(ProgressShowClipName);
}

void PathProgressUIView::EndGlow() {
  _stop.Stop();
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

void PathProgressUIPresenter::UpdatePath() {
  const Shared::PathDescription* const path = _user.CurrentPath().PathData.Value();
  if (!path || !View()) return;
  _progressMax = std::max(_user.Metadata().PathTemplates.Get(path->Template).ProgressMax, 1);
  View()->JumpTo(ShareOf(_user.CurrentPath().GraphData.TilesPassedProgressData.Value()));
}

// The count starts anew on the boss's own tile, but whoever arrives there sees the bar full until the boss's screen.
void PathProgressUIPresenter::OnStep() {
  const Shared::PathGraphData& graph = _user.CurrentPath().GraphData;
  const bool isAtBoss = graph.CurrentTile() && graph.CurrentTile()->ChunkType == Shared::ChunkType::Boss;
  UpdateProgress(isAtBoss ? _progressMax : graph.TilesPassedProgressData.Value());
}

float PathProgressUIPresenter::ShareOf(int tiles) const {
  return std::clamp(static_cast<float>(tiles) / static_cast<float>(_progressMax), 0.0f, 1.0f);
}

void PathProgressUIPresenter::UpdateProgress(int value) {
  const Ref<PathProgressUIView> view = View();
  if (!view) return;
  const float share = ShareOf(value);
  share < view->TargetProgress() ? view->JumpTo(share) : view->MoveTo(share);
  view->Glow();
  if (_user.GetCounter("step").Amount() == 0) view->EndGlow();
}

}  // namespace Zendrik::Game
