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
  Animation->Play(true);
  DiceValueGameObject->SetActive(false);
  _isShown = false;
}

void DiceValueMono::FadeOut() {
  DiceValueGameObject->SetActive(true);
  if (!std::exchange(_isShown, true)) Animation->PlayInvert();
}

void DiceValueMono::FadeIn() {
  if (std::exchange(_isShown, false)) Animation->Play();
}

void DrawPath::DrawingPathDice(const PathViewManager& views, Shared::IUser& user, int tileId) const {
  for (const int branch : {0, 1}) {
    for (const Ref<DiceValueMono>& value : ValuesOf(branch)) value->Disable();
  }
  const bool isOnFork = user.GetCurrentTile().AsFork();
  const int chosenBranch = isOnFork ? static_cast<int>(user.GetCounter("path_direction").Amount()) : -1;
  PlaceValues(views, user.CurrentPath().GraphData, tileId, 0, 0, chosenBranch);
}

void DrawPath::PlaceValues(const PathViewManager& views, const Shared::PathGraphData& graph, int tileId,
                           std::size_t depth, int branch, int chosenBranch) const {
  if (depth >= DiceFirstVariantValues.size() || depth >= DiceSecondVariantValues.size()) return;
  const auto& children = graph.Tiles[tileId].Children;
  for (int i = 0; i < children.Count(); ++i) {
    if (i > 0) branch = 1;
    const TileViewPtr tile = views.TryGetTileView(children[i].Value());
    if (!tile) continue;
    DiceValueMono& value = *ValuesOf(branch)[depth];
    value.Owner().SetPosition(tile->Position() + tile->Rotation() * Vector3{OffsetPos.X, 0, OffsetPos.Z});
    value.Owner().SetRotation(tile->Rotation());
    if (chosenBranch < 0 || chosenBranch == branch) value.FadeOut();
    PlaceValues(views, graph, tile->TileId(), depth + 1, branch, chosenBranch);
  }
}

void DrawPath::FadeIn(int diceNumberExclude) const {
  for (const int branch : {0, 1}) {
    int number = 0;
    for (const Ref<DiceValueMono>& value : ValuesOf(branch)) {
      if (++number != diceNumberExclude) value->FadeIn();
    }
  }
}

void DrawPath::FadeInFork(int forkDirection) const {
  for (const Ref<DiceValueMono>& value : ValuesOf(forkDirection)) value->FadeIn();
}

}  // namespace Zendrik::Game
