#pragma once

#include <string_view>
#include <vector>

#include "Engine/Objects/Object.h"

namespace Zendrik::Game {

// What the bot sees on the screen at this moment, except for the board's landscape. It is out of date as soon as the
// next frame begins. Objects are found by name, as in scripts (Engine/Play/Player.h): "Claim", "GiftPopup/Claim" for a
// Claim inside a GiftPopup, and "Title=ROLL" for a Title with this text.
class Sight {
 public:
  Sight();

  // Returns the first object with this name that is shown, or null if there is none.
  const Engine::Object* Find(std::string_view name) const;
  std::vector<const Engine::Object*> FindAll(std::string_view name) const;
  // Returns all objects with this name that the player can press: they aren't covered, and they aren't buttons that are
  // switched off.
  std::vector<const Engine::Object*> Pressable(std::string_view name) const;
  // Returns the text of the first object with this name, without tags such as "<b>". Returns an empty text if there is
  // none.
  std::string WordsOn(std::string_view name) const;
  // Returns all buttons that the player can press.
  std::vector<const Engine::Object*> Buttons() const;

  // Returns the screens on the lowest layer, such as the panel with the dice. The windows above them don't count.
  std::vector<const Engine::Object*> HudScreens() const;

  // Returns a text that describes a button of the board that another screen covers, or an empty text if there is none.
  // Buttons under the menu don't count. This is only a fault if the button stays covered for some seconds, because a
  // screen may just be opening or closing.
  std::string CoveredButton() const;
  // Returns an empty text if the hand of the tutorial points at something that can be pressed, or if a window lies over
  // the hand. Otherwise, returns a text that says where the hand points. This is only a fault if it goes on for some
  // seconds, because a screen may just be opening or closing.
  std::string MisplacedHand() const;

 private:
  std::vector<const Engine::Object*> _shown;
};

}  // namespace Zendrik::Game
