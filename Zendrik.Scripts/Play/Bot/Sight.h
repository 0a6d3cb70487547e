#pragma once

#include <string_view>
#include <vector>

#include "Engine/Objects/Object.h"

namespace Zendrik::Game {

// One look at all that is shown, but for the board's own world. It holds until the next frame. Names are those of
// scripts: "Claim", "GiftPopup/Claim", "Title=ROLL".
class Sight {
 public:
  Sight();

  // Null when none of the name is shown.
  const Engine::Object* Find(std::string_view name) const;
  std::vector<const Engine::Object*> FindAll(std::string_view name) const;
  // Those of them that a press would reach, and that are no button which is switched off.
  std::vector<const Engine::Object*> Pressable(std::string_view name) const;
  // What the first of the name says, without marks; empty when there is none.
  std::string WordsOn(std::string_view name) const;
  // That a press would reach.
  std::vector<const Engine::Object*> Buttons() const;

  std::vector<const Engine::Object*> HudScreens() const;
  // These two tell what is a fault if it stays, and are empty otherwise: that a screen of the HUD's layer lies over
  // another's button there, as only the menu may; and that the guide's hand points at what can't be pressed, unless a
  // window covers the hand.
  std::string CoveredButton() const;
  std::string VainHand() const;

 private:
  std::vector<const Engine::Object*> _shown;
};

}  // namespace Zendrik::Game
