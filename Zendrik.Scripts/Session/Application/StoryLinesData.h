#pragma once

#include "Orvane.Tools/Reactive/Property.h"

namespace Zendrik::Game {

// Says how a story line hides the building cards in the base.
struct StoryLinesData {
  // Keeps the cards hidden when the player enters the base.
  Tools::Property<bool> DoNotShowCardsInBuilder{false};
  // Keeps the cards from appearing, and lets them disappear without an animation.
  Tools::Property<bool> LockCardsImmediately{false};

  void Clear() {
    DoNotShowCardsInBuilder.SetValue(false);
    LockCardsImmediately.SetValue(false);
  }
};

}  // namespace Zendrik::Game
