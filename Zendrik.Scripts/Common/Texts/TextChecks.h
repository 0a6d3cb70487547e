#pragma once

#include <cstddef>
#include <string>
#include <string_view>

#include "Engine/Interface/IFont.h"

// What players type, and what servers send, made fit to show: only characters that the font has, and no breaks or tabs.
namespace Zendrik::Game::TextHelper {

// The character itself, or NUL when the font lacks it.
char32_t CorrectChar(const Engine::IFont& font, char32_t addedChar, bool searchFallbacks = false);

// Checks of an input field: they give the character to insert at the place, or NUL to refuse it. Nothing can be put in
// front of a text, and none starts with a blank. A name has no blank at all.
char32_t ValidateSyncNameInput(const Engine::IFont& font, std::string_view text, std::size_t charIndex,
                               char32_t addedChar);
char32_t ValidateSyncTextInput(const Engine::IFont& font, std::string_view text, std::size_t charIndex,
                               char32_t addedChar);

// The text without breaks and tabs, typed ones ("\n") included; what the font lacks becomes NUL. Blanks alone are no
// text.
std::string CorrectString(const Engine::IFont& font, std::string_view baseString);
// The same without any blank, and with single blanks between the words.
std::string CorrectName(const Engine::IFont& font, std::string_view baseString);
std::string CorrectClanName(const Engine::IFont& font, std::string_view baseString);

// Removes the text wherever it stands, also where removing it brings it about.
std::string StringReplace(std::string_view text, std::string_view removed);
// Makes every run of white space one blank.
std::string FilterSpaces(std::string_view text);

// The sprite of this name within a text.
std::string ParseEmoji(std::string_view emojiSpriteName);

}  // namespace Zendrik::Game::TextHelper

namespace Zendrik::Game::TextBeautifyHelper {

// Shows '*' for what the font lacks.
std::string Beautify(const Engine::IFont& font, std::string_view text);
char32_t Beautify(const Engine::IFont& font, char32_t character);

}  // namespace Zendrik::Game::TextBeautifyHelper
