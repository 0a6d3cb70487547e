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

// A font: a TrueType or OpenType file in the content, or one of the two fonts that are installed on the system. All
// lengths are relative to the size of the text: if it is 40, an Advance of 0.5 means 20.
class Font : public DataAsset, public IFont {
 public:
  struct Glyph {
    std::uint32_t Id = 0;
    std::uint32_t ByteInWord = 0;  // the index in the word at which its character begins
    float Advance = 0;             // from this glyph to the next
    Vector2 Offset;
  };
  // A glyph that has been drawn into the atlas.
  struct Picture {
    TextureRegion Region;  // without a texture if there is nothing to see, as for a blank
    Rect Box;              // where to show it, seen from the glyph's place on the baseline
    bool IsDrawn = false;
  };
  // The pictures of all glyphs that were drawn in the same size and with the same width of outline, both in pixels.
  struct PictureSet {
    int Size = 0, Outline = 0;
    std::vector<Picture> Pictures;  // by the glyph's Id
  };

  // The two fonts that are installed on the system. If the file of one is missing or broken, an error is logged once,
  // and the font has no characters.
  static Font& Default();
  static Font& Emoji();

  Font();
  ~Font() override;
  bool ReadBytes(std::string_view bytes) override;

  // These characters are never drawn themselves. They change the look of the emoji beside them.
  static constexpr char32_t EmojiJoiner = 0x200D, EmojiSelector = 0xFE0F;

  // Also true for all emoji, which are taken from the font Emoji().
  bool HasCharacter(char32_t character, bool searchFallbacks = false) const override;
  // Returns true if the font's own file has the character.
  bool HasLetter(char32_t character) const;
  // The word must be valid UTF-8. The result is valid until the next call.
  std::span<const Glyph> Shape(std::string_view word);

  // Returns the pictures of letters in this size and with this width of outline, both in pixels. Don't keep them for
  // the next frame, because they are lost when the atlas is emptied.
  PictureSet& PicturesOfSize(int size, int outline);
  // The result is valid until the next call.
  const Picture& PictureOf(std::uint32_t glyph, PictureSet& set) {
    const bool isDrawn = glyph < set.Pictures.size() && set.Pictures[glyph].IsDrawn;
    return isDrawn ? set.Pictures[glyph] : Draw(glyph, set);
  }
  static constexpr Vector2 EmojiSize{136, 128};  // of the pictures in the emoji font, in pixels
  // Returns the picture of an emoji that is shown `pixels` high. The picture itself is 32, 64 or 128 pixels high: the
  // smallest of these sizes that is large enough. Call this only for the font Emoji().
  TextureRegion EmojiRegion(std::uint32_t glyph, float pixels);

 private:
  struct Faces;

  static constexpr std::string_view NumberCharacters = "0123456789.,:";

  static Font& OfSystem(const char* path);
  void ShapeWithHarfBuzz(std::string_view word, std::vector<Glyph>& glyphs) const;
  bool ShapeNumber(std::string_view word);
  const Glyph* FirstOfPair(std::string_view pair);
  const Picture& Draw(std::uint32_t glyph, PictureSet& set);

  std::unique_ptr<Faces> _faces;
  std::map<std::string, std::vector<Glyph>, std::less<>> _shapedWords;  // so that each word is shaped only once
  // The glyphs of the characters in numbers. They depend on the character that follows: _numberPairs[1][2] is the "1"
  // of "12". The last glyph in each row is used at the end of a number. A glyph whose Advance is 0 hasn't been looked
  // up yet.
  std::array<std::array<Glyph, NumberCharacters.size() + 1>, NumberCharacters.size()> _numberPairs{};
  std::vector<Glyph> _number;
  std::map<std::pair<int, int>, PictureSet> _pictureSets;  // by size and outline
  std::uint32_t _atlasGeneration = 0;
};

}  // namespace Engine
