#pragma once

#include <string>
#include <string_view>

namespace Zendrik::Game {

// Returns the text with this key in the player's language: "ROLL" for "hud_roll". If there is no such text, reports
// this and returns the key itself.
std::string Translate(std::string_view term);

// Also stores the choice, such as "de", on the device. Does nothing if the game doesn't know this language.
void ChooseLanguage(std::string_view code);
// If the player hasn't chosen a language in an earlier run, takes the device's language.
void RestoreLanguage();

}  // namespace Zendrik::Game
