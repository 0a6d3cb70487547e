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

// The player must see a boss, or the prize at the end of a fork's way, before the character walks on.
bool StopsTheWalk(const Shared::TileNodeData& tile) {
  const Shared::Reward* const prize = tile.GetEndForkVariantReward();
  const bool hasPrize = prize && prize != Shared::Reward::Empty().get();
  if (hasPrize) return true;

  const Shared::TileDescription* const kind = tile.Tile.Value();
  const bool hasBoss = kind && kind->PassReward && Shared::Exists<Shared::RandomBossReward>(*kind->PassReward);
  return hasBoss;
}

std::optional<int> NextTileOfWalk(const Shared::TileNodeData& tile, ForkSelectedSide side, bool isStart) {
  const int wayCount = tile.Children.Count();
  if (wayCount == 0) return std::nullopt;

  const bool isFork = wayCount > 1;
  if (isFork) {
    if (side == ForkSelectedSide::None) return std::nullopt;  // the player has to choose first
    return tile.Children[static_cast<int>(side)].Value();
  }

  // A boss or a prize ends the walk when the character arrives on its tile. The next walk begins on the same tile
  // (`isStart`), and must not end there again.
  if (!isStart && StopsTheWalk(tile)) return std::nullopt;
  return tile.Children[0].Value();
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
  // The game may have been closed in the middle of a walk, or after a choice at a fork.
  _selectedForkSide = PathMovementHelper::GetForkSelectedSide(&_user.GetCurrentTile(), _user);
  _stepsToRebuild = StepsLeft();  // UpdateSpline lays the line for a walk of this many steps

  const auto& actions = _user.Metadata().Actions;
  _watch = std::make_unique<Watch>();
  _watch->Steps.emplace(_user.GetCounter("step"), [this] { OnStepsCountChanged(); });
  _watch->Tile.emplace(Graph().CurrentTileIdData, [this] { OnTileIndexChanged(); });
  _watch->Left = actions.Get("path_decision_left").OnMade.Listen(On<&PathSplineProvider::OnLeftDecision>(this));
  _watch->Right = actions.Get("path_decision_right").OnMade.Listen(On<&PathSplineProvider::OnRightDecision>(this));
}

// Called before each step. Lays a new line for the character's walk (the spline) if the player has rolled, for example.
void PathSplineProvider::UpdateSpline() {
  const bool isFirstCall = !_watch;
  if (isFirstCall) Initialize();

  const bool needsNewLine = _stepsToRebuild.has_value();
  if (!needsNewLine) return;
  const int steps = *_stepsToRebuild;
  BuildPathSpline(steps);
  _lastStepsCount = steps;  // OnStepsCountChanged compares the next number of steps with this one
  _stepsToRebuild.reset();

  // The new line follows the way that the player has chosen at a fork, so this choice is used up. But a line without
  // steps doesn't leave the fork, so the choice is kept for the next line.
  const bool hasSteps = steps != 0;
  if (hasSteps) _selectedForkSide = ForkSelectedSide::None;
}

// Lays a line through the next tiles, along which the character walks this many steps. The line ends earlier where the
// character has to stop, such as at a fork.
void PathSplineProvider::BuildPathSpline(int steps) {
  const auto walk = std::make_shared<PathSplineData>();
  Engine::Spline& line = walk->PathSpline;
  AddTilesBehind(line);  // with these tiles, the line has no bend where the walk starts

  const std::size_t startKnot = line.Knots().size();
  walk->LastStepTile = _views.GetTileView(Graph().CurrentTileId());  // AddSteps moves this on, step by step
  line.Add(walk->LastStepTile->Position());
  AddSteps(*walk, steps);

  line.Smooth();
  walk->StartPosValue = line.ShareOfKnot(startKnot);
  walk->LastStepValue = line.ShareOfKnot(line.Knots().size() - 1);
  _splineData.SetValue(walk);
}

// Without some tiles behind the player, the line would have a bend where the walk starts.
void PathSplineProvider::AddTilesBehind(Engine::Spline& line) const {
  // wayBack[0] is the tile on which the player stands, and wayBack[1] the one before it.
  const std::vector<int> wayBack = Graph().GetPathBehindReversed();
  const int tilesBehind = std::min(static_cast<int>(wayBack.size()) - 1, TilesBehindInSpline);
  for (int i = tilesBehind; i >= 1; --i) line.Add(_views.GetTileView(wayBack[i])->Position());
}

// Adds the tile of each step to the line, until the character has to stop.
void PathSplineProvider::AddSteps(PathSplineData& walk, int steps) const {
  while (walk.Length < steps) {
    const Shared::TileNodeData& tile = Graph().Tiles[walk.LastStepTile->TileId()];
    const bool isStart = walk.Length == 0;  // a boss on the first tile doesn't stop the character once more
    const std::optional<int> next = NextTileOfWalk(tile, _selectedForkSide, isStart);
    if (!next) break;
    walk.LastStepTile = _views.GetTileView(*next);
    walk.PathSpline.Add(walk.LastStepTile->Position());
    ++walk.Length;
  }
}

// Called after each roll and each step. The character walks along a line, and needs a new one after a roll.
void PathSplineProvider::OnStepsCountChanged() {
  const int steps = StepsLeft();
  const bool hasRolled = _lastStepsCount == 0 && steps != 0;
  if (hasRolled) _stepsToRebuild = steps;  // before the next step, UpdateSpline lays a new line for this many

  // The new line has to follow the way that the player has chosen at a fork (_selectedForkSide). So don't forget this
  // choice here: UpdateSpline does that when it has laid the line, and also sets _lastStepsCount.
  const bool needsNewLine = _stepsToRebuild.has_value();  // after a roll, or at a boss (OnTileIndexChanged)
  if (needsNewLine) return;

  // The character has made a step along the present line. If it stood at a fork, it has left the fork now.
  _lastStepsCount = steps;
  _selectedForkSide = ForkSelectedSide::None;
}

// If the character has to stop on this tile, such as at a boss, a new line is needed for the steps that are left.
void PathSplineProvider::OnTileIndexChanged() {
  const Shared::TileNodeData* const tile = Graph().Tiles.TryGetValue(Graph().CurrentTileId());
  if (tile && StopsTheWalk(*tile)) _stepsToRebuild = StepsLeft();
}

void PathSplineProvider::HandleForkDecision(ForkSelectedSide side) {
  _selectedForkSide = side;
  if (StepsLeft() > 0) BuildPathSpline(StepsLeft());  // otherwise, the next roll brings a new line
}

}  // namespace Zendrik::Game
