#pragma once

#include "Orvane.DataBinding/Tweens/Tween.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Shared {
class IUser;
class PathGraphData;
}  // namespace Zendrik::Shared

// The numbers that tell which tile each throw of the dice would reach. It is the veil over a number that fades: in to
// hide it, out to show it.
namespace Zendrik::Game {

class PathViewManager;

class DiceValueMono : public Engine::Component {
 public:
  Ref<DataBinding::TweenAnimation> Animation;  // ends hidden
  Ref<Engine::Object> DiceValueGameObject;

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
  // From the 1 up; the second list is for the right branch of a fork.
  std::vector<Ref<DiceValueMono>> DiceFirstVariantValues, DiceSecondVariantValues;
  Vector3 OffsetPos;  // to the tile's right and ahead of it

  // On the tiles that follow this one. On a fork whose way is chosen, the other branch shows none.
  void DrawingPathDice(const PathViewManager& views, Shared::IUser& user, int tileId) const;
  // All, or all but one value.
  void FadeIn(int diceNumberExclude = 0) const;
  void FadeInFork(int forkDirection) const;

  using Self = DrawPath;
  static constexpr Members<&Self::DiceFirstVariantValues, &Self::DiceSecondVariantValues, &Self::OffsetPos>
      DeclareFields;

 private:
  const std::vector<Ref<DiceValueMono>>& ValuesOf(int branch) const {
    return branch == 0 ? DiceFirstVariantValues : DiceSecondVariantValues;
  }
  void PlaceValues(const PathViewManager& views, const Shared::PathGraphData& graph, int tileId, std::size_t depth,
                   int branch, int chosenBranch) const;
};

}  // namespace Zendrik::Game
