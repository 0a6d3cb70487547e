#pragma once

#include <memory>
#include <optional>
#include <string>

#include "Engine/Interface/Graphic.h"
#include "Engine/Interface/IFont.h"
#include "Engine/Log/Log.h"

namespace Engine {

class Font;
class Paragraph;
struct Typesetter;

// The styles of a text, which can be added up. Bold changes nothing, because the font is always bold.
struct FontStyle {
  static constexpr int Bold = 1, Italic = 2, Underline = 4, LowerCase = 8, UpperCase = 16, Strikethrough = 64;
};

// The colours of a letter in its four corners. Between them, they blend into each other.
struct CornerColors {
  Color TopLeft, TopRight, BottomLeft, BottomRight;

  using Self = CornerColors;
  static constexpr Framework::Members<&Self::TopLeft, &Self::TopRight, &Self::BottomLeft, &Self::BottomRight>
      DeclareFields;
};

// Shows text. Lines are wrapped between words. If the text doesn't fit into its rectangle, it gets smaller, down to
// MinSize, or to half its size if MinSize isn't set.
//
//   "Text": "3 of 5"        "Text": { "Size": 64, "Color": "#FFC83D", "Align": "Left", "Outline": 4 }
//
// A text may contain emoji, and these tags: <color=#FFC83D>, <color=Gold> or <color=red>, <size=64> or <size=150%>,
// <i>, <b> and <noparse>, each of which ends by a tag such as </color>, <br> for a new line, and <sprite name="coin">.
// Anything else in angle brackets is shown as it is.
class Text : public Graphic {
 public:
  Text();
  ~Text() override;

  const std::string& Value() const { return _text; }
  void SetText(std::string_view text);
  float Size() const { return _size; }
  void SetSize(float size) { Change(_size, size); }
  Alignment Align() const { return _align; }
  void SetAlign(Alignment align) { Change(_align, align); }
  int Style() const { return _style; }
  void SetStyle(int style) { Change(_style, style); }
  // Pass false for texts that players have typed. Tags in them are then shown as text, and have no effect.
  void SetRichText(bool isRich) { Change(_richText, isRich); }
  // Gives each letter the four colours of Gradient() in its corners.
  bool UseGradient() const { return _useGradient; }
  void SetUseGradient(bool use) { Change(_useGradient, use); }
  const CornerColors& Gradient() const { return _gradient; }
  void SetGradient(const CornerColors& gradient);
  // Shows a caret in front of this byte of the text; pass std::nullopt to hide it. If the line is too long for the
  // rectangle, it is moved so that the caret can be seen.
  void SetCaret(std::optional<std::size_t> place);
  // Returns where a caret in front of this byte would be, as an X position in the object's own space.
  float CaretAt(std::size_t place);
  // Draws this colour behind the text, which shows that it is selected. Pass std::nullopt to remove it.
  void SetMark(std::optional<Engine::Color> color);

  const IFont& Font() const;
  // Return how large the text is at its full size: its width if no line is wrapped, and its height if lines are wrapped
  // at the width of the rectangle.
  float PreferredWidth();
  float PreferredHeight();
  float PreferredSize(int axis) override { return axis == 0 ? PreferredWidth() : PreferredHeight(); }
  // Returns the size of the letters after the text was made small enough to fit.
  float ShownSize();
  int LineCount();
  // Returns true if the text is too large for its rectangle even at its smallest size.
  bool Overflows();

  // Raised when the quads of the letters have been made. Listeners may change them.
  Signal<Quads&> Populated;

  void SetAllDirty() override;
  static void DeclareFields(Framework::Fields<Text> fields);

 protected:
  void PopulateMesh(Quads& quads) override;

 private:
  template <class T>
  void Change(T& member, T value) {
    if (std::exchange(member, value) != value) SetAllDirty();
  }
  Typesetter Typeset(Quads& quads);
  Paragraph& Shaped();
  bool FitsAt(float size);

  std::string _text;
  float _size = 44, _minSize = 0;
  Alignment _align = Alignment::Center;
  float _outline = 0;
  Engine::Color _outlineColor{0.06f, 0.08f, 0.15f, 1};
  int _style = 0;
  bool _wrap = true, _richText = true, _useGradient = false;
  bool _isShaped = false;
  CornerColors _gradient;
  Ref<Engine::Font> _font;
  std::optional<std::size_t> _caret;
  std::optional<Engine::Color> _mark;
  float _shift = 0;  // how far a line that is too long is moved to the side
  std::unique_ptr<Paragraph> _paragraph;
};

}  // namespace Engine
