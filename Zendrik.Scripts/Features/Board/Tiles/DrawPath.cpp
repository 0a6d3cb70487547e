#include "Zendrik.Scripts/Features/Board/Tiles/DrawPath.h"

#include <utility>

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Board/Chunks/PathViewManager.h"

namespace Zendrik::Game {

const Engine::Register<DiceValueMono, DrawPath> classes;

// Hides the number at once.
void DiceValueMono::Disable() {
  Animation->Play(/*immediately=*/true);
  DiceValueGameObject->SetActive(false);
  _isShown = false;
}

// Shows the number. What fades out is the cover over it.
void DiceValueMono::FadeOut() {
  DiceValueGameObject->SetActive(true);
  if (_isShown) return;
  _isShown = true;
  Animation->PlayInvert();
}

// Hides the number. What fades in is the cover over it.
void DiceValueMono::FadeIn() {
  if (!_isShown) return;
  _isShown = false;
  Animation->Play();
}

// Shows on the tiles after the given one which number of the die leads there.
void DrawPath::DrawingPathDice(const PathViewManager& views, Shared::IUser& user, int tileId) const {
  for (const int branch : {0, 1}) {
    for (const Ref<DiceValueMono>& value : ValuesOf(branch)) value->Disable();
  }

  // At a fork, the counter holds the way that the player has chosen: 0 is left, 1 is right, and -1 means none yet.
  const bool isOnFork = user.GetCurrentTile().AsFork() != nullptr;
  const int chosenBranch = isOnFork ? static_cast<int>(user.GetCounter("path_direction").Amount()) : -1;
  PlaceValues(views, user.CurrentPath().GraphData, tileId, /*index=*/0, /*branch=*/0, chosenBranch);
}

// Places a number on each tile that comes directly after the given one, and goes on from there with the next number.
// The number is `index` + 1. `branch` is 1 on the right way of a fork, otherwise 0. If `chosenBranch` isn't -1, only
// the numbers on this way are shown.
void DrawPath::PlaceValues(const PathViewManager& views, const Shared::PathGraphData& graph, int tileId,
                           std::size_t index, int branch, int chosenBranch) const {
  if (index >= DiceFirstVariantValues.size() || index >= DiceSecondVariantValues.size()) return;
  const auto& nextTiles = graph.Tiles[tileId].Children;
  for (int way = 0; way < nextTiles.Count(); ++way) {
    if (way > 0) branch = 1;
    const TileViewPtr tile = views.TryGetTileView(nextTiles[way].Value());
    if (!tile) continue;

    DiceValueMono& value = *ValuesOf(branch)[index];
    value.Owner().SetPosition(tile->Position() + tile->Rotation() * Vector3{OffsetPos.X, 0, OffsetPos.Z});
    value.Owner().SetRotation(tile->Rotation());
    const bool isShown = chosenBranch < 0 || chosenBranch == branch;
    if (isShown) value.FadeOut();
    PlaceValues(views, graph, tile->TileId(), index + 1, branch, chosenBranch);
  }
}

// Hides all numbers except this one. There is no 0 on the board, so 0 hides all.
void DrawPath::FadeIn(int diceNumberExclude) const {
  for (const int branch : {0, 1}) {
    int number = 0;
    for (const Ref<DiceValueMono>& value : ValuesOf(branch)) {
      ++number;
      if (number != diceNumberExclude) value->FadeIn();
    }
  }
}

// Hides the numbers on one way of a fork.
void DrawPath::FadeInFork(int forkDirection) const {
  for (const Ref<DiceValueMono>& value : ValuesOf(forkDirection)) value->FadeIn();
}

}  // namespace Zendrik::Game
