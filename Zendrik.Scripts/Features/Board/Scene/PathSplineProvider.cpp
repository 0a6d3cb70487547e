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

constexpr int TilesBehindInSpline = 3;  // how many tiles behind the player the line begins

// Returns whether a walk is interrupted on this tile, because there is a boss, or the prize at the end of a fork's way.
// The player must see these before the character walks on.
bool StopsTheWalk(const Shared::TileNodeData& tile) {
  const Shared::Reward* const prize = tile.GetEndForkVariantReward();
  const bool hasPrize = prize && prize != Shared::Reward::Empty().get();
  if (hasPrize) return true;

  const Shared::TileDescription* const kind = tile.Tile.Value();
  return kind && kind->PassReward && Shared::Exists<Shared::RandomBossReward>(*kind->PassReward);
}

// Returns the id of the tile to which a walk goes on from this one, or std::nullopt if the walk ends here. `side` is
// the way that the player has chosen, if this is a fork. `canStop` is false for the tile on which the walk begins:
// there the character has stopped already.
std::optional<int> NextTileOfWalk(const Shared::TileNodeData& tile, ForkSelectedSide side, bool canStop) {
  const int wayCount = tile.Children.Count();
  if (wayCount == 0) return std::nullopt;

  const bool isFork = wayCount > 1;
  if (isFork) {
    if (side == ForkSelectedSide::None) return std::nullopt;  // the player has to choose first
    return tile.Children[static_cast<int>(side)].Value();
  }
  if (canStop && StopsTheWalk(tile)) return std::nullopt;
  return tile.Children[0].Value();
}

}  // namespace

Shared::PathGraphData& PathSplineProvider::Graph() const {
  return _user.CurrentPath().GraphData;
}

int PathSplineProvider::StepsLeft() const {
  return static_cast<int>(_user.GetCounter("step").Amount());
}

// Called before the first step. Starts to observe everything that may change the line on which the character walks: the
// steps that are left, the player's tile, and the choice at a fork.
void PathSplineProvider::Initialize() {
  using Framework::On;
  // The game may have been closed in the middle of a walk, or after a choice at a fork. So read this choice and the
  // steps that are left from the player's state.
  _selectedForkSide = PathMovementHelper::GetForkSelectedSide(&_user.GetCurrentTile(), _user);
  _stepsToRebuild = StepsLeft();  // UpdateSpline lays a line of this length

  const auto& actions = _user.Metadata().Actions;
  _watch = std::make_unique<Watch>();
  _watch->Steps.emplace(_user.GetCounter("step"), [this] { OnStepsCountChanged(); });
  _watch->Tile.emplace(Graph().CurrentTileIdData, [this] { OnTileIndexChanged(); });
  _watch->Left = actions.Get("path_decision_left").OnMade.Listen(On<&PathSplineProvider::OnLeftDecision>(this));
  _watch->Right = actions.Get("path_decision_right").OnMade.Listen(On<&PathSplineProvider::OnRightDecision>(this));
}

// Called before each step. If the character needs a new line for its walk, lays this line through as many tiles as
// _stepsToRebuild says.
void PathSplineProvider::UpdateSpline() {
  if (!_watch) Initialize();
  if (!_stepsToRebuild) return;
  BuildPathSpline(*_stepsToRebuild);
  _lastStepsCount = *_stepsToRebuild;
  _stepsToRebuild.reset();

  // A choice at a fork only counts for one line, so forget the choice now. But if this line has no steps, the character
  // hasn't followed the choice yet. In this case, keep the choice for the next line.
  if (_lastStepsCount != 0) _selectedForkSide = ForkSelectedSide::None;
}

// Lays a line through the next tiles, on which the character walks this many steps. The line ends earlier where the
// character has to stop, such as at a fork.
void PathSplineProvider::BuildPathSpline(int steps) {
  const Shared::PathGraphData& graph = Graph();
  const auto data = std::make_shared<PathSplineData>();
  Engine::Spline& spline = data->PathSpline;

  // Begin a few tiles behind the player. wayBack[0] is the tile on which the player stands.
  const std::vector<int> wayBack = graph.GetPathBehindReversed();
  const int tilesBehind = std::min(static_cast<int>(wayBack.size()) - 1, TilesBehindInSpline);
  for (int i = tilesBehind; i >= 1; --i) spline.Add(_views.GetTileView(wayBack[i])->Position());

  // The walk starts on the player's tile.
  const std::size_t startKnot = spline.Knots().size();
  data->LastStepTile = _views.GetTileView(graph.CurrentTileId());
  spline.Add(data->LastStepTile->Position());

  // Add the tile of each step. The walk may begin on a tile where the character has to stop, but it never goes past
  // such a tile.
  while (data->Length < steps) {
    const Shared::TileNodeData& tile = graph.Tiles[data->LastStepTile->TileId()];
    const bool canStop = data->Length > 0;
    const std::optional<int> next = NextTileOfWalk(tile, _selectedForkSide, canStop);
    if (!next) break;
    data->LastStepTile = _views.GetTileView(*next);
    spline.Add(data->LastStepTile->Position());
    ++data->Length;
  }

  // Store where on the line the walk begins and ends: 0 is the beginning of the line, and 1 is its end.
  spline.Smooth();
  data->StartPosValue = spline.ShareOfKnot(startKnot);
  data->LastStepValue = spline.ShareOfKnot(spline.Knots().size() - 1);
  _splineData.SetValue(data);
}

// Called whenever the number of steps that are left changes: after a roll, and after each step. After a roll, a new
// line is needed, which UpdateSpline will lay.
void PathSplineProvider::OnStepsCountChanged() {
  const int steps = StepsLeft();
  const bool isNewRoll = _lastStepsCount == 0 && steps != 0;  // the walk before had come to its end
  if (isNewRoll) _stepsToRebuild = steps;

  // A choice at a fork only counts for the next line. If UpdateSpline still has to lay this line, keep the choice.
  // Otherwise, forget it.
  if (_stepsToRebuild) return;
  _lastStepsCount = steps;
  _selectedForkSide = ForkSelectedSide::None;
}

// Called when the player has come to another tile. If the character has to stop there, such as at a boss, the line ends
// on this tile, and a new line is needed for the steps that are left.
void PathSplineProvider::OnTileIndexChanged() {
  const Shared::TileNodeData* const tile = Graph().Tiles.TryGetValue(Graph().CurrentTileId());
  if (tile && StopsTheWalk(*tile)) _stepsToRebuild = StepsLeft();
}

// Called when the player has chosen a way at a fork. The steps that are left lead along this way.
void PathSplineProvider::HandleForkDecision(ForkSelectedSide side) {
  _selectedForkSide = side;
  if (StepsLeft() > 0) BuildPathSpline(StepsLeft());
}

}  // namespace Zendrik::Game
