#pragma once

#include "Orvane.Tools/Reactive/Property.h"

namespace Zendrik::Game {

// Says how a story line hides the building cards in the base.
struct StoryLinesData {
  // Only matters when the screen of the base is created.
  Tools::Property<bool> DoNotShowCardsInBuilder{false};
  // Hides the cards without an animation.
  Tools::Property<bool> LockCardsImmediately{false};

  void Clear() {
    DoNotShowCardsInBuilder.SetValue(false);
    LockCardsImmediately.SetValue(false);
  }
};

}  // namespace Zendrik::Game
