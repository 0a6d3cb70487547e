#pragma once

namespace Engine {

class IFont {
 public:
  virtual ~IFont() = default;
  // With `searchFallbacks`, it is enough if one of the other fonts has the character, from which missing characters are
  // taken.
  virtual bool HasCharacter(char32_t character, bool searchFallbacks = false) const = 0;
};

}  // namespace Engine
