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

// Shows the number: the cover over it fades out.
void DiceValueMono::FadeOut() {
  DiceValueGameObject->SetActive(true);
  if (_isShown) return;
  _isShown = true;
  Animation->PlayInvert();
}

// Hides the number: the cover over it fades in.
void DiceValueMono::FadeIn() {
  if (!_isShown) return;
  _isShown = false;
  Animation->Play();
}

// Shows on each tile after the given one the number that the player has to roll to get there.
void DrawPath::DrawingPathDice(const PathViewManager& views, Shared::IUser& user, int tileId) const {
  for (const int branch : {0, 1}) {
    for (const Ref<DiceValueMono>& value : ValuesOf(branch)) value->Disable();
  }

  // At a fork, the counter "path_direction" holds the way that the player has chosen: 0 is left, 1 is right, and -1
  // means none yet.
  const bool isOnFork = user.GetCurrentTile().AsFork() != nullptr;
  const int chosenBranch = isOnFork ? static_cast<int>(user.GetCounter("path_direction").Amount()) : -1;
  PlaceValues(views, user.CurrentPath().GraphData, tileId, /*index=*/0, /*branch=*/0, chosenBranch);
}

// Places a number on each tile ahead: `index` + 1 on the tile after `tileId`, the next number on the tile after that,
// and so on. After a fork, each way has numbers of its own: `branch` is 1 on the right way, and 0 on the left way or
// where there is no fork. If the player has already chosen a way, `chosenBranch` is that way, and the numbers on the
// other way stay hidden. Before the choice, `chosenBranch` is -1.
void DrawPath::PlaceValues(const PathViewManager& views, const Shared::PathGraphData& graph, int tileId,
                           std::size_t index, int branch, int chosenBranch) const {
  // These lists have a number for each side of the die, so stop after the last one.
  if (index >= DiceFirstVariantValues.size() || index >= DiceSecondVariantValues.size()) return;
  const auto& nextTiles = graph.Tiles[tileId].Children;
  for (int way = 0; way < nextTiles.Count(); ++way) {
    if (way > 0) branch = 1;  // this is the right way of a fork, which has numbers of its own
    const TileViewPtr tile = views.TryGetTileView(nextTiles[way].Value());
    if (!tile) continue;  // the tile is too far ahead to be shown

    DiceValueMono& value = *ValuesOf(branch)[index];
    value.Owner().SetPosition(tile->Position() + tile->Rotation() * Vector3{OffsetPos.X, 0, OffsetPos.Z});
    value.Owner().SetRotation(tile->Rotation());
    const bool isShown = chosenBranch < 0 || chosenBranch == branch;
    if (isShown) value.FadeOut();  // fades out what covers the number
    PlaceValues(views, graph, tile->TileId(), index + 1, branch, chosenBranch);
  }
}

// Hides all numbers on the tiles ahead, except `diceNumberExclude`. There is no number 0, so 0 hides all. The function
// has this name because a cover over each number fades in.
void DrawPath::FadeIn(int diceNumberExclude) const {
  // After a fork, each way has numbers of its own.
  for (const int branch : {0, 1}) {
    int number = 0;
    for (const Ref<DiceValueMono>& value : ValuesOf(branch)) {
      ++number;
      if (number != diceNumberExclude) value->FadeIn();  // hides this number
    }
  }
}

// Hides the numbers on one way of a fork: 0 is left, 1 is right.
void DrawPath::FadeInFork(int forkDirection) const {
  for (const Ref<DiceValueMono>& value : ValuesOf(forkDirection)) value->FadeIn();  // hides it
}

}  // namespace Zendrik::Game
