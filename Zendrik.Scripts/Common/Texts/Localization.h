#pragma once

#include <string>
#include <string_view>

namespace Zendrik::Game {

// The text of a term in the player's language. A term without one is reported and gives itself.
std::string Translate(std::string_view term);

// The language that the player chooses is kept on the device, and taken up again at the start. Until then the game
// speaks the device's own, if it can.
void ChooseLanguage(std::string_view code);
void RestoreLanguage();

}  // namespace Zendrik::Game
