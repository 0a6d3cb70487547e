#include "Zendrik.Scripts/Features/Board/Tiles/DrawPath.h"

#include <algorithm>
#include <utility>

#include "Engine/Rendering/Camera.h"
#include "Orvane.Local.Shared/Counters/CounterData.h"
#include "Orvane.Local.Shared/Paths/CurrentPathData.h"
#include "Orvane.Local.Shared/Tiles/TileDescription.h"
#include "Orvane.Local.Shared/Users/IUser.h"
#include "Zendrik.Scripts/Features/Board/Chunks/PathViewManager.h"

namespace Zendrik::Game {

const Engine::Register<DiceValueMono, DrawPath> classes;

namespace {

// To the right, where icons line the screen, once the camera's hand is back in its place.
bool WillBeAtTheEdge(const Vector3& place, const Engine::Object& hand) {
  constexpr float phone = 1080.0f / 1920, free = 0.54f;
  const Engine::Camera* const camera = Engine::Camera::Main();
  if (!camera) return false;
  const Vector3 seen = hand.ToWorld().Point(hand.Parent()->ToWorld().Inverse().Point(place));
  const auto [width, height] = camera->PixelSize();
  return camera->WorldToScreenPoint(seen).X - width / 2 > free * std::min(width, height * phone) / 2;
}

}  // namespace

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

void DrawPath::DrawingPathDice(const PathViewManager& views, Shared::IUser& user, int tileId,
                               std::size_t onlyNumber) const {
  for (const int branch : {0, 1}) {
    for (const Ref<DiceValueMono>& value : ValuesOf(branch)) value->Disable();
  }
  const bool isOnFork = user.GetCurrentTile().AsFork();
  const int chosenBranch = isOnFork ? static_cast<int>(user.GetCounter("path_direction").Amount()) : -1;
  PlaceValues(views, user.CurrentPath().GraphData, tileId, 0, 0, chosenBranch, onlyNumber);
}

void DrawPath::PlaceValues(const PathViewManager& views, const Shared::PathGraphData& graph, int tileId,
                           std::size_t depth, int branch, int chosenBranch, std::size_t onlyNumber) const {
  if (depth >= DiceFirstVariantValues.size() || depth >= DiceSecondVariantValues.size()) return;
  const auto& children = graph.Tiles[tileId].Children;
  for (int i = 0; i < children.Count(); ++i) {
    if (i > 0) branch = 1;
    const TileViewPtr tile = views.TryGetTileView(children[i].Value());
    if (!tile) continue;
    DiceValueMono& value = *ValuesOf(branch)[depth];
    const auto beside = [&](float side) {
      return tile->Position() + tile->Rotation() * Vector3{side * OffsetPos.X, 0, OffsetPos.Z};
    };
    // Those of a fork lie between its branches, where they can stay once the way is chosen.
    value.Owner().SetPosition(branch == 1 || WillBeAtTheEdge(beside(1), *CameraHand) ? beside(-1) : beside(1));
    value.Owner().SetRotation(tile->Rotation());
    const bool isDue = onlyNumber == 0 || onlyNumber == depth + 1;
    if (isDue && (chosenBranch < 0 || chosenBranch == branch)) value.FadeOut();
    PlaceValues(views, graph, tile->TileId(), depth + 1, branch, chosenBranch, onlyNumber);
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
