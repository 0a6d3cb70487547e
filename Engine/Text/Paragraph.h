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

// A text that has been split into letters and icons, which are arranged in lines. All lengths are relative to the size
// of the text. So the text can be made smaller until it fits, without being split again.
class Paragraph {
 public:
  static constexpr float LineHeight = 1.2f;
  // How far the baseline, on which the letters stand, is below the top of the line. With this value, capital letters
  // are in the middle of the line.
  static constexpr float Baseline = 0.96f;
  static constexpr float IconWidth = 1.16f;

  enum class Kind : std::uint8_t { Letter, Emoji, Sprite, Blank, Break };
  struct Piece {
    Kind Is;
    bool IsItalic, HasColor;
    Color32 Color;
    std::uint32_t Id;          // of a letter or emoji: its glyph. Of a sprite: its index in _sprites
    std::uint32_t ByteInText;  // the index in the text at which its character begins
    float Scale;               // 2 within <size=200%>
    float Advance;             // how far it is to the next piece
    Vector2 Offset;
  };
  struct Line {
    std::uint32_t First, End;  // the indices of its first piece and of the one behind its last
    float Width;               // without blanks at its end
    float Scale;               // of its largest piece
  };
  struct Options {
    float Size;    // needed for tags with a fixed size, such as <size=64>
    int Style;     // of FontStyle
    bool HasTags;  // if false, "<b>" is shown as it stands
  };

  void Shape(std::string_view text, Font& font, const Options& options);
  // Breaks the text into lines that are at most this wide. Lines end between words. Only a word that is too long for a
  // whole line is broken.
  void Wrap(float maxWidth);
  // Makes the lines about equally long, so that no single word stands below a full line. Call this after Wrap. The
  // number of lines stays the same.
  void Balance();

  std::span<const Piece> Pieces() const { return _pieces; }
  Engine::Sprite* SpriteOf(const Piece& piece) const { return _sprites[piece.Id].Get(); }
  float FullWidth() const { return _fullWidth; }  // if no line is wrapped
  // Lines, Size and HasBrokenWord return the result of the last call of Wrap or Balance.
  std::span<const Line> Lines() const { return _lines; }
  Vector2 Size() const { return _size; }
  bool HasBrokenWord() const { return _hasBrokenWord; }

 private:
  class Shaper;

  Line LineFrom(std::uint32_t first, float maxWidth) const;
  void AddLine(const Line& line);

  std::vector<Piece> _pieces;
  std::vector<Ref<Engine::Sprite>> _sprites;
  std::vector<Line> _lines;
  std::optional<float> _wrappedAt;
  float _fullWidth = 0;
  Vector2 _size;
  bool _hasBrokenWord = false;
};

}  // namespace Engine
