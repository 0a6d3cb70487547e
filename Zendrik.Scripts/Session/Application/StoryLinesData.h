#pragma once

#include "Orvane.Tools/Reactive/Property.h"

namespace Zendrik::Game {

// How the commands of story lines hold back the cards of the base's screen. Neither saved nor told to the server.
struct StoryLinesData {
  // The cards are not brought into view once they are built.
  Tools::Property<bool> DoNotShowCardsInBuilder{false};
  // They are all hidden at once, without an animation.
  Tools::Property<bool> LockCardsImmediately{false};

  void Clear() {
    DoNotShowCardsInBuilder.SetValue(false);
    LockCardsImmediately.SetValue(false);
  }
};

}  // namespace Zendrik::Game
