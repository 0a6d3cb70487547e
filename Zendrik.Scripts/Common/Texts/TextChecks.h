#pragma once

#include <cstddef>
#include <string>
#include <string_view>

#include "Engine/Interface/IFont.h"

// Cleans texts that players have typed or that servers have sent, so that they can be shown. Line breaks and tabs are
// removed, and characters that the font doesn't have are replaced.
namespace Zendrik::Game::TextHelper {

// Returns 0 if the font can't show the character. Fallbacks are other fonts, from which missing characters are taken.
char32_t CorrectChar(const Engine::IFont& font, char32_t addedChar, bool searchFallbacks = false);

// An input field calls these for every character that the player types. `charIndex` is the place at which the character
// would be inserted into `text`. They return the character, or 0 if it isn't allowed: nothing can be inserted in front
// of a text, and a text can't begin with a space. A name can't contain spaces at all.
char32_t ValidateSyncNameInput(const Engine::IFont& font, std::string_view text, std::size_t charIndex,
                               char32_t addedChar);
char32_t ValidateSyncTextInput(const Engine::IFont& font, std::string_view text, std::size_t charIndex,
                               char32_t addedChar);

// Removes line breaks and tabs, also if they are written as "\n" or "\t". Characters that the font doesn't have become
// 0. If the text consists of spaces alone, returns an empty text.
std::string CorrectString(const Engine::IFont& font, std::string_view baseString);
// Cleans the text like CorrectString, and also removes all spaces.
std::string CorrectName(const Engine::IFont& font, std::string_view baseString);
// Cleans the text like CorrectString, but leaves single spaces between the words.
std::string CorrectClanName(const Engine::IFont& font, std::string_view baseString);

// Removes `removed` again and again, until the text doesn't contain it any more: "aabb" without "ab" is an empty text.
std::string StringReplace(std::string_view text, std::string_view removed);
// Replaces spaces, tabs and line breaks that follow each other by a single space.
std::string FilterSpaces(std::string_view text);

// Returns the tag that shows the sprite with this name inside a text.
std::string ParseEmoji(std::string_view emojiSpriteName);

}  // namespace Zendrik::Game::TextHelper

namespace Zendrik::Game::TextBeautifyHelper {

// Replaces characters that the font doesn't have by '*'.
std::string Beautify(const Engine::IFont& font, std::string_view text);
char32_t Beautify(const Engine::IFont& font, char32_t character);

}  // namespace Zendrik::Game::TextBeautifyHelper
