#pragma once

#include <string_view>
#include <vector>

#include "Engine/Objects/Object.h"

namespace Zendrik::Game {

// What the bot sees on the screen at this moment, except for the board's landscape. It is out of date as soon as the
// next frame begins. Objects are found by name, as in scripts (Engine/Play/Player.h): "Claim", "GiftPopup/Claim" for a
// Claim inside a GiftPopup, and "Title=ROLL" for a Title with this text.
class BotSight {
 public:
  BotSight();

  const Engine::Object* Find(std::string_view name) const;
  std::vector<const Engine::Object*> FindAll(std::string_view name) const;
  // Returns only objects that aren't covered, and no buttons that are switched off.
  std::vector<const Engine::Object*> Pressable(std::string_view name) const;
  // Returns the text of the first such object, without tags such as "<b>".
  std::string WordsOn(std::string_view name) const;
  // Only those that the player can press.
  std::vector<const Engine::Object*> Buttons() const;

  // The screens on the layer of the HUD, such as the panel with the dice.
  std::vector<const Engine::Object*> HudScreens() const;

  // Describes a button of the board that another screen covers, except for the menu. This is only a fault if the button
  // stays covered for some seconds, because a screen may just be opening or closing.
  std::string CoveredButton() const;
  // Describes where the hand of the tutorial points, unless something can be pressed there or a window lies over the
  // hand. This, too, is only a fault if it goes on for some seconds.
  std::string MisplacedHand() const;

 private:
  std::vector<const Engine::Object*> _shown;
};

}  // namespace Zendrik::Game
