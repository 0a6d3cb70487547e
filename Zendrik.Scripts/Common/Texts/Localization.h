#pragma once

#include <string>
#include <string_view>

namespace Zendrik::Game {

// Returns the text with this key in the player's language: "ROLL" for "hud_roll". If there is no such text, reports
// this and returns the key itself.
std::string Translate(std::string_view term);

// Changes the language, such as to "de", and stores the choice on the device. Does nothing if the game doesn't know
// this language.
void ChooseLanguage(std::string_view code);
// Sets the language that the player has chosen in an earlier run. If there is none, takes the device's language.
void RestoreLanguage();

}  // namespace Zendrik::Game
