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

  // Returns the screens that belong to the game's frame, such as the panel with the dice, and not windows above them.
  std::vector<const Engine::Object*> HudScreens() const;

  // CoveredButton and MisplacedHand describe what looks wrong, or return an empty text if nothing does. It is only a
  // fault if it stays, because a screen may just be opening or closing.
  //
  // Describes a button on one of the HudScreens that another of these screens covers. Only the menu may do so.
  std::string CoveredButton() const;
  // Describes where the hand of the tutorial points, if there is nothing that can be pressed. A hand behind a window is
  // no fault.
  std::string MisplacedHand() const;

 private:
  std::vector<const Engine::Object*> _shown;
};

}  // namespace Zendrik::Game
