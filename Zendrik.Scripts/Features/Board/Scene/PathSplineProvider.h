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

// The way of one walk. It begins a few tiles behind the player, so that it bends smoothly through the first.
struct PathSplineData {
  Engine::Spline PathSpline;
  int Length = 0;  // in steps
  // The shares of the spline at which the walk begins and ends.
  float StartPosValue = 0, LastStepValue = 0;
  std::shared_ptr<TileView> LastStepTile;
  bool IsSplineUpdated = true;  // until a move has been prepared on it
};

// Lays the spline through the tiles that the steps of a roll lead over, up to where the character has to stop: at a
// fork without a choice, a boss, or the prize at the end of a way.
class PathSplineProvider : public IDisposable {
 public:
  PathSplineProvider(Shared::IUser& user, PathViewManager& views) : _user(user), _views(views) {}

  // Null before the first update; every spline is a new object.
  const Tools::Property<std::shared_ptr<PathSplineData>>& SplineData() const { return _splineData; }
  // Before each step. The choice at a fork lays a new spline by itself.
  void UpdateSpline();
  void Dispose() override { _watch.reset(); }

 private:
  struct Watch {
    std::optional<Shared::SharedDataObserver> Steps, Tile;
    Framework::Subscription Left, Right;
  };

  void Initialize();
  void BuildPathSpline(int steps);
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
  std::unique_ptr<Watch> _watch;
  ForkSelectedSide _selectedForkSide = ForkSelectedSide::None;
  int _lastStepsCount = 0;
  std::optional<int> _stepsToRebuild;
};

}  // namespace Zendrik::Game
