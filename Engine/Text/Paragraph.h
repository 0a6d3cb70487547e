#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "Engine/Interface/Batches.h"
#include "Engine/Rendering/Sprite.h"

namespace Engine {

class Font;

// A text as glyphs in lines. Lengths are shares of the text's size, so that shrinking it shapes nothing anew.
class Paragraph {
 public:
  static constexpr float LineHeight = 1.2f;
  // Below the top of the line: capitals stand in its middle.
  static constexpr float Baseline = 0.96f;
  static constexpr float IconWidth = 1.16f;

  enum class Kind : std::uint8_t { Letter, Emoji, Sprite, Blank, Break };
  struct Piece {
    Kind Is;
    bool IsItalic, HasColor;
    Color32 Color;
    std::uint32_t Id;    // of the glyph, or among the sprites
    std::uint32_t Byte;  // in the text
    float Scale, Advance;
    Vector2 Offset;
  };
  struct Line {
    std::uint32_t First, End;  // pieces
    float Width, Scale;
  };
  struct Options {
    float Size;  // what the sizes of marks are measured against
    int Style;
    bool HasMarks;
  };

  void Shape(std::string_view text, Font& font, const Options& options);
  // Between words, and within one that is too long by itself.
  void Wrap(float width);
  // Evens out the lines of the last wrapping, as far as their number allows: no word stands alone below a full line.
  void Balance();

  std::span<const Piece> Pieces() const { return _pieces; }
  Engine::Sprite* SpriteOf(const Piece& piece) const { return _sprites[piece.Id].Get(); }
  // Of the longest line, without wrapping.
  float FullWidth() const { return _fullWidth; }
  // As last wrapped.
  std::span<const Line> Lines() const { return _lines; }
  Vector2 Size() const { return _size; }
  bool HasBrokenWord() const { return _hasBrokenWord; }

 private:
  class Shaper;

  std::vector<Piece> _pieces;
  std::vector<Ref<Engine::Sprite>> _sprites;
  std::vector<Line> _lines;
  std::optional<float> _wrappedAt;
  float _fullWidth = 0;
  Vector2 _size;
  bool _hasBrokenWord = false;
};

}  // namespace Engine
