#include "Zendrik.Scripts/Features/Board/Scene/PathSplineProvider.h"

#include <algorithm>

#include "Orvane.Local.Shared/Actions/ActionDescription.h"
#include "Orvane.Local.Shared/Bosses/BossRewards.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Descriptions/Composites.h"
#include "Orvane.Local.Shared/Descriptions/Meta/Metadata.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Board/Chunks/PathViewManager.h"
#include "Zendrik.Scripts/Features/Board/Tiles/TileView.h"

namespace Zendrik::Game {
namespace {

const Services<PathSplineProvider> services;

constexpr std::size_t TilesBehindInSpline = 3;

// Whoever passes it gets a boss or a prize to see first.
bool StopsTheWalk(const Shared::TileNodeData& tile) {
  const Shared::Reward* const prize = tile.GetEndForkVariantReward();
  if (prize && prize != Shared::Reward::Empty().get()) return true;
  const Shared::TileDescription* const kind = tile.Tile.Value();
  return kind && kind->PassReward && Shared::Exists<Shared::RandomBossReward>(*kind->PassReward);
}

std::optional<int> NextTileOfWalk(const Shared::TileNodeData& tile, ForkSelectedSide side, bool canStop) {
  switch (tile.Children.Count()) {
    case 0:
      return std::nullopt;
    case 1:
      if (canStop && StopsTheWalk(tile)) return std::nullopt;
      return tile.Children[0].Value();
    default:
      if (side == ForkSelectedSide::None) return std::nullopt;
      return tile.Children[static_cast<int>(side)].Value();
  }
}

}  // namespace

Shared::PathGraphData& PathSplineProvider::Graph() const {
  return _user.CurrentPath().GraphData;
}

int PathSplineProvider::StepsLeft() const {
  return static_cast<int>(_user.GetCounter("step").Amount());
}

void PathSplineProvider::Initialize() {
  using Framework::On;
  _selectedForkSide = PathMovementHelper::GetForkSelectedSide(&_user.GetCurrentTile(), _user);
  _stepsToRebuild = StepsLeft();

  const auto& actions = _user.Metadata().Actions;
  _watch = std::make_unique<Watch>();
  _watch->Steps.emplace(_user.GetCounter("step"), [this] { OnStepsCountChanged(); });
  _watch->Tile.emplace(Graph().CurrentTileIdData, [this] { OnTileIndexChanged(); });
  _watch->Left = actions.Get("path_decision_left").OnMade.Listen(On<&PathSplineProvider::OnLeftDecision>(this));
  _watch->Right = actions.Get("path_decision_right").OnMade.Listen(On<&PathSplineProvider::OnRightDecision>(this));
}

void PathSplineProvider::UpdateSpline() {
  if (!_watch) Initialize();
  if (!_stepsToRebuild) return;
  BuildPathSpline(*_stepsToRebuild);
  _lastStepsCount = *std::exchange(_stepsToRebuild, std::nullopt);
  if (_lastStepsCount != 0) _selectedForkSide = ForkSelectedSide::None;
}

void PathSplineProvider::BuildPathSpline(int steps) {
  const Shared::PathGraphData& graph = Graph();
  const auto data = std::make_shared<PathSplineData>();
  Engine::Spline& spline = data->PathSpline;

  const std::vector<int> behind = graph.GetPathBehindReversed();
  for (std::size_t i = std::min(behind.size(), TilesBehindInSpline + 1); i-- > 1;) {
    spline.Add(_views.GetTileView(behind[i])->Position());
  }
  const std::size_t startKnot = spline.Knots().size();
  data->LastStepTile = _views.GetTileView(graph.CurrentTileId());
  spline.Add(data->LastStepTile->Position());

  for (; data->Length < steps; ++data->Length) {
    const std::optional<int> next =
        NextTileOfWalk(graph.Tiles[data->LastStepTile->TileId()], _selectedForkSide, data->Length > 0);
    if (!next) break;
    data->LastStepTile = _views.GetTileView(*next);
    spline.Add(data->LastStepTile->Position());
  }

  spline.Smooth();
  data->StartPosValue = spline.ShareOfKnot(startKnot);
  data->LastStepValue = spline.ShareOfKnot(spline.Knots().size() - 1);
  _splineData.SetValue(data);
}

void PathSplineProvider::OnStepsCountChanged() {
  const int steps = StepsLeft();
  if (_lastStepsCount == 0 && steps != 0) _stepsToRebuild = steps;
  if (_stepsToRebuild) return;
  _lastStepsCount = steps;
  _selectedForkSide = ForkSelectedSide::None;
}

void PathSplineProvider::OnTileIndexChanged() {
  const Shared::TileNodeData* const tile = Graph().Tiles.TryGetValue(Graph().CurrentTileId());
  if (tile && StopsTheWalk(*tile)) _stepsToRebuild = StepsLeft();
}

void PathSplineProvider::HandleForkDecision(ForkSelectedSide side) {
  _selectedForkSide = side;
  if (StepsLeft() > 0) BuildPathSpline(StepsLeft());
}

}  // namespace Zendrik::Game
