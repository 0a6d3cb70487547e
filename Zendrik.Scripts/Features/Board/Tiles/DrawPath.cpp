#include "Zendrik.Scripts/Features/Board/Tiles/DrawPath.h"

#include <utility>

#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Board/Chunks/PathViewManager.h"

namespace Zendrik::Game {

const Engine::Register<DiceValueMono, DrawPath> classes;

void DiceValueMono::Disable() {
  Animation->Play(/*immediately=*/true);
  DiceValueGameObject->SetActive(false);
  _isShown = false;
}

// Shows the number.
void DiceValueMono::FadeOut() {
  DiceValueGameObject->SetActive(true);
  if (_isShown) return;
  _isShown = true;
  Animation->PlayInvert();
}

// Hides the number.
void DiceValueMono::FadeIn() {
  if (!_isShown) return;
  _isShown = false;
  Animation->Play();
}

// Shows on each tile ahead the number that the player has to roll to get there. The player stands on the tile `tileId`.
void DrawPath::DrawingPathDice(const PathViewManager& views, Shared::IUser& user, int tileId) const {
  // Hide the old numbers.
  for (const int way : {0, 1}) {
    for (const Ref<DiceValueMono>& value : ValuesOf(way)) value->Disable();
  }

  // If the player stands at a fork and has chosen a way there, only this way gets numbers.
  std::optional<int> chosenWay;
  if (user.GetCurrentTile().AsFork()) {
    const int direction = static_cast<int>(user.GetCounter("path_direction").Amount());
    const bool hasChosen = direction >= 0;  // 0 is left, 1 is right, and -1 means that the player hasn't chosen yet
    if (hasChosen) chosenWay = direction;
  }

  // The 1 goes on the tile after the player's own. PlaceValues itself goes on from there, on both ways of a fork.
  PlaceValues(views, user.CurrentPath().GraphData, tileId, /*number=*/1, /*isOnRightWay=*/false, chosenWay);
}

// Shows the numbers of the die on the tiles ahead: `number` on the tile after `tileId`, the next number on the tile
// after that, and so on up to 6. After a fork, both ways go on with the same number. But if the player stands at the
// fork and has chosen a way (`chosenWay`: 0 is left, 1 is right), the other one gets no numbers.
void DrawPath::PlaceValues(const PathViewManager& views, const Shared::PathGraphData& graph, int tileId,
                           std::size_t number, bool isOnRightWay, std::optional<int> chosenWay) const {
  const bool isOnDie = number <= DiceFirstVariantValues.size() && number <= DiceSecondVariantValues.size();
  if (!isOnDie) return;

  const auto& nextTiles = graph.Tiles[tileId].Children;  // one tile, or at a fork the left and then the right one
  for (int i = 0; i < nextTiles.Count(); ++i) {
    const bool isNextOnRightWay = isOnRightWay || i > 0;
    const int way = isNextOnRightWay ? 1 : 0;
    const TileViewPtr tile = views.TryGetTileView(nextTiles[i].Value());
    if (!tile) continue;  // the tile is too far ahead to be shown

    // There are two labels for each number: one for the right way of a fork (1), and one for all other tiles (0).
    DiceValueMono& value = *ValuesOf(way)[number - 1];
    PlaceOnTile(value, *tile);
    const bool isShown = !chosenWay || chosenWay == way;
    if (isShown) value.FadeOut();  // FadeOut shows the number, despite its name
    PlaceValues(views, graph, tile->TileId(), number + 1, isNextOnRightWay, chosenWay);  // the tiles after this one
  }
}

void DrawPath::PlaceOnTile(const DiceValueMono& value, const TileView& tile) const {
  value.Owner().SetPosition(tile.Position() + tile.Rotation() * Vector3{OffsetPos.X, 0, OffsetPos.Z});
  value.Owner().SetRotation(tile.Rotation());
}

// On each tile ahead lies the number that the player has to roll to get there. Hides these numbers, except
// `diceNumberExclude`.
void DrawPath::FadeIn(int diceNumberExclude) const {
  // After a fork, each way has numbers of its own.
  for (const int way : {0, 1}) {
    int number = 0;
    for (const Ref<DiceValueMono>& value : ValuesOf(way)) {
      ++number;
      if (number != diceNumberExclude) value->FadeIn();  // hides this number
    }
  }
}

void DrawPath::FadeInFork(int forkDirection) const {
  for (const Ref<DiceValueMono>& value : ValuesOf(forkDirection)) value->FadeIn();  // hides it
}

}  // namespace Zendrik::Game
