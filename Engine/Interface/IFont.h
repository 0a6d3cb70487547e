#pragma once

namespace Engine {

class IFont {
 public:
  virtual ~IFont() = default;
  // Returns whether the font has the character. With `searchFallbacks`, the character may also be in one of the fonts
  // that step in for missing characters.
  virtual bool HasCharacter(char32_t character, bool searchFallbacks = false) const = 0;
};

}  // namespace Engine
