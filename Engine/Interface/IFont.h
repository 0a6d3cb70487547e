#pragma once

namespace Engine {

class IFont {
 public:
  virtual ~IFont() = default;
  // Whether the font can draw the character, by itself or with the help of its fallback fonts.
  virtual bool HasCharacter(char32_t character, bool searchFallbacks = false) const = 0;
};

}  // namespace Engine
