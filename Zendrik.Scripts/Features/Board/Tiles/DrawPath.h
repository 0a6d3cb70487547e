#pragma once

#include <optional>

#include "Orvane.DataBinding/Tweens/Tween.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Shared {
class IUser;
class PathGraphData;
}  // namespace Zendrik::Shared

// The numbers on the tiles ahead of the player. The 3 lies on the tile that the character reaches with a throw of 3.
// Despite their names, FadeIn hides a number, and FadeOut shows it.
namespace Zendrik::Game {

class PathViewManager;
class TileView;

// One of the numbers on the tiles ahead.
class DiceValueMono : public Engine::Component {
 public:
  Ref<DataBinding::TweenAnimation> Animation;  // hides the number; played backwards, it shows the number
  Ref<Engine::Object> DiceValueGameObject;

  // Hides the number at once.
  void Disable();
  void FadeOut();
  void FadeIn();
  bool IsShown() const { return _isShown; }

  static constexpr Members<&DiceValueMono::Animation, &DiceValueMono::DiceValueGameObject> DeclareFields;

 private:
  bool _isShown = false;
};

class DrawPath : public Engine::Component {
 public:
  // The numbers 1, 2, 3 and so on. If there is a fork ahead, the first list is for the left way, and the second list
  // for the right way.
  std::vector<Ref<DiceValueMono>> DiceFirstVariantValues, DiceSecondVariantValues;
  Vector3 OffsetPos;  // from the middle of the tile to the number: X to the right, Z ahead

  void DrawingPathDice(const PathViewManager& views, Shared::IUser& user, int tileId) const;
  // Hides all numbers, except `diceNumberExclude`. There is no number 0, so 0 hides all.
  void FadeIn(int diceNumberExclude = 0) const;
  // Hides the numbers on one way of a fork: 0 is left, 1 is right.
  void FadeInFork(int forkDirection) const;

  using Self = DrawPath;
  static constexpr Members<&Self::DiceFirstVariantValues, &Self::DiceSecondVariantValues, &Self::OffsetPos>
      DeclareFields;

 private:
  const std::vector<Ref<DiceValueMono>>& ValuesOf(int way) const {
    return way == 0 ? DiceFirstVariantValues : DiceSecondVariantValues;
  }
  void PlaceValues(const PathViewManager& views, const Shared::PathGraphData& graph, int tileId, std::size_t number,
                   bool isOnRightWay, std::optional<int> chosenWay) const;
  void PlaceOnTile(const DiceValueMono& value, const TileView& tile) const;
};

}  // namespace Zendrik::Game
