#pragma once

namespace Engine {

class IFont {
 public:
  virtual ~IFont() = default;
  // Returns true if the font has the character. With `searchFallbacks`, it is enough if one of the other fonts has it,
  // from which missing characters are taken.
  virtual bool HasCharacter(char32_t character, bool searchFallbacks = false) const = 0;
};

}  // namespace Engine
