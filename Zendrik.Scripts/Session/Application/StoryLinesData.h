#pragma once

#include "Orvane.Tools/Reactive/Property.h"

namespace Zendrik::Game {

// Says how a story line hides the building cards in the base. This is neither saved nor sent to the server.
struct StoryLinesData {
  // If true, the cards don't appear when the screen of the base has been created.
  Tools::Property<bool> DoNotShowCardsInBuilder{false};
  // If true, all cards are hidden at once, without an animation.
  Tools::Property<bool> LockCardsImmediately{false};

  void Clear() {
    DoNotShowCardsInBuilder.SetValue(false);
    LockCardsImmediately.SetValue(false);
  }
};

}  // namespace Zendrik::Game
