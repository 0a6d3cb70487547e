#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Interface/IFont.h"
#include "Engine/Rendering/Sprite.h"

namespace Engine {

// A TrueType or OpenType file of the content, or one of the two that the system has. Lengths are shares of the font's
// size.
class Font : public DataAsset, public IFont {
 public:
  struct Glyph {
    std::uint32_t Id = 0;
    std::uint32_t Byte = 0;  // where its character begins in the word
    float Advance = 0;
    Vector2 Offset;
  };
  // In the atlas, with its box around the pen.
  struct Picture {
    TextureRegion Region;
    Rect Box;
    bool IsDrawn = false;
  };
  // The pictures of one size in pixels, and one width of outline.
  struct Strike {
    int Pixels = 0, Outline = 0;
    std::vector<Picture> Pictures;
  };

  // A file of these that is missing or broken is reported once, and has no characters.
  static Font& Default();
  static Font& Emoji();

  Font();
  ~Font() override;
  bool ReadBytes(std::string_view bytes) override;

  // The emoji belong to every font.
  bool HasCharacter(char32_t character, bool searchFallbacks = false) const override;
  bool HasLetter(char32_t character) const;
  // Valid text; good until the next call. A word is shaped once.
  std::span<const Glyph> Shape(std::string_view word);

  // Good until the atlas is emptied. A glyph is drawn when it is first asked for.
  Strike& StrikeOf(int pixels, int outline);
  const Picture& PictureOf(std::uint32_t glyph, Strike& strike) {
    return glyph < strike.Pictures.size() && strike.Pictures[glyph].IsDrawn ? strike.Pictures[glyph]
                                                                            : Draw(glyph, strike);
  }
  // Of the emoji font, about so many pixels high.
  static constexpr Vector2 EmojiSize{136, 128};
  TextureRegion EmojiRegion(std::uint32_t glyph, float pixels);

 private:
  struct Faces;

  static Font& OfSystem(const char* path);
  void ShapeAnew(std::string_view word, std::vector<Glyph>& glyphs) const;
  bool ShapeNumber(std::string_view word);
  const Picture& Draw(std::uint32_t glyph, Strike& strike);

  std::unique_ptr<Faces> _faces;
  std::map<std::string, std::vector<Glyph>, std::less<>> _words;
  std::array<Glyph, 13 * 14> _numberPairs{};
  std::vector<Glyph> _number;
  std::map<std::pair<int, int>, Strike> _strikes;
  std::uint32_t _atlasGeneration = 0;
};

}  // namespace Engine
