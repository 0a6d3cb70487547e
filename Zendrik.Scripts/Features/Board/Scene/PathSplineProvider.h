#pragma once

#include <memory>
#include <optional>

#include "Engine/Splines/Spline.h"
#include "Orvane.Local.Shared/Observers/SharedDataObserver.h"
#include "Orvane.Tools/Reactive/Property.h"
#include "Zendrik.Scripts/Features/Board/Steps/PathMovement.h"
#include "Zendrik.Scripts/Session/Scopes/ScopeHooks.h"

namespace Zendrik::Shared {
class PathGraphData;
struct ActionDescription;
}  // namespace Zendrik::Shared

namespace Zendrik::Game {

class PathViewManager;
class TileView;

// The line along which the character walks after a roll. It begins a few tiles behind the player, so that there is no
// bend at the tile where the walk starts.
struct PathSplineData {
  Engine::Spline PathSpline;
  int Length = 0;  // how many steps the walk has
  // Where on the spline the walk begins and ends, from 0 to 1.
  float StartPosValue = 0, LastStepValue = 0;
  std::shared_ptr<TileView> LastStepTile;
  bool IsSplineUpdated = true;  // true until the first step on this spline has been prepared
};

// Lays the line along which the character walks through the tiles of a roll. The line ends where the roll ends, or
// earlier if the character has to stop: at a fork, at a boss, or at the prize at the end of a fork's way.
class PathSplineProvider : public IDisposable {
 public:
  PathSplineProvider(Shared::IUser& user, PathViewManager& views) : _user(user), _views(views) {}

  // Null until UpdateSpline has been called. Each new line is a new object.
  const Tools::Property<std::shared_ptr<PathSplineData>>& SplineData() const { return _splineData; }
  // Lays a new line for the character's walk, if one is needed. Call this before each step.
  void UpdateSpline();
  void Dispose() override { _watch.reset(); }

 private:
  // Observes everything after which the character may need a new line.
  struct Watch {
    std::optional<Shared::SharedDataObserver> Steps, Tile;
    Framework::Subscription Left, Right;
  };

  void Initialize();
  void BuildPathSpline(int steps);
  void AddTilesBehind(Engine::Spline& line) const;
  void AddSteps(PathSplineData& walk, int steps) const;
  void OnStepsCountChanged();
  void OnTileIndexChanged();
  void OnLeftDecision(const Shared::ActionDescription&, Shared::IUser&) { HandleForkDecision(ForkSelectedSide::Left); }
  void OnRightDecision(const Shared::ActionDescription&, Shared::IUser&) {
    HandleForkDecision(ForkSelectedSide::Right);
  }
  void HandleForkDecision(ForkSelectedSide side);
  int StepsLeft() const;
  Shared::PathGraphData& Graph() const;

  Shared::IUser& _user;
  PathViewManager& _views;
  Tools::Property<std::shared_ptr<PathSplineData>> _splineData;
  std::unique_ptr<Watch> _watch;                                // null until the first call of UpdateSpline
  ForkSelectedSide _selectedForkSide = ForkSelectedSide::None;  // the way chosen at a fork, for the next line
  int _lastStepsCount = 0;             // how many steps were left before the last change; 0 before a new roll
  std::optional<int> _stepsToRebuild;  // the length of the line that UpdateSpline has to lay; empty if none is needed
};

}  // namespace Zendrik::Game
