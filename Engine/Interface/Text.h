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

// The colours of a letter in its four corners. Towards the middle, they are mixed.
struct CornerColors {
  Color TopLeft, TopRight, BottomLeft, BottomRight;

  using Self = CornerColors;
  static constexpr Framework::Members<&Self::TopLeft, &Self::TopRight, &Self::BottomLeft, &Self::BottomRight>
      DeclareFields;
};

// Shows text. Lines are wrapped between words. If the text doesn't fit into its rectangle, it gets smaller, down to
// MinSize. If MinSize isn't set, it gets down to half of its size.
//
//   "Text": "3 of 5"        "Text": { "Size": 64, "Color": "#FFC83D", "Align": "Left", "Outline": 4 }
//
// A text may contain emoji and tags:
//
//   <color=#FFC83D>, <color=Gold> or <color=red>     up to </color>
//   <size=64> or <size=150%>                         up to </size>
//   <i> and <b>                                      italic and bold, up to </i> and </b>
//   <noparse>                                        tags are shown as they stand, up to </noparse>
//   <br>                                             a new line
//   <sprite name="coin">                             a picture
//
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
  // Pass false for texts that players have typed. Tags in them then have no effect, and are shown as they were typed.
  void SetRichText(bool isRich) { Change(_richText, isRich); }
  // If true, each letter has the colours of Gradient() in its corners.
  bool UseGradient() const { return _useGradient; }
  void SetUseGradient(bool use) { Change(_useGradient, use); }
  const CornerColors& Gradient() const { return _gradient; }
  void SetGradient(const CornerColors& gradient);
  // Shows a caret in front of the byte with this number. Pass std::nullopt to hide the caret. If the line is too long
  // for the rectangle, it is moved so that the caret can be seen.
  void SetCaret(std::optional<std::size_t> place);
  // Returns how far to the right a caret in front of this byte would stand, as seen from the object's position.
  float CaretAt(std::size_t place);
  // Shows that the text is selected, by this colour behind it. Pass std::nullopt if it isn't selected any more.
  void SetMark(std::optional<Engine::Color> color);

  const IFont& Font() const;
  // Return how large the text is before it is made smaller to fit. PreferredWidth is the width of the text without
  // wrapped lines. PreferredHeight is its height if lines are wrapped at the width of the rectangle.
  float PreferredWidth();
  float PreferredHeight();
  float PreferredSize(int axis) override { return axis == 0 ? PreferredWidth() : PreferredHeight(); }
  // Smaller than Size() if the text had to be made smaller to fit.
  float ShownSize();
  int LineCount();
  // Returns true if the text is too large for its rectangle even at its smallest size.
  bool Overflows();

  // Raised when the text has been turned into quads, the rectangles that are drawn. Listeners may change them.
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
