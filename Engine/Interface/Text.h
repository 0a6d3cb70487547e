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

// Bits of a text's style. The font is bold as it is.
struct FontStyle {
  static constexpr int Bold = 1, Italic = 2, Underline = 4, LowerCase = 8, UpperCase = 16, Strikethrough = 64;
};

struct CornerColors {
  Color TopLeft, TopRight, BottomLeft, BottomRight;

  using Self = CornerColors;
  static constexpr Framework::Members<&Self::TopLeft, &Self::TopRight, &Self::BottomLeft, &Self::BottomRight>
      DeclareFields;
};

// Text on the screen: wrapped between words, and shrunk, down to MinSize or else half its size, where it wouldn't fit.
//
//   "Text": "3 of 5"        "Text": { "Size": 64, "Color": "#FFC83D", "Align": "Left", "Outline": 4 }
//
// It may hold emoji and these tags: <color=#FFC83D>, <color=Gold> or <color=red>, <size=64> or <size=150%>, <i>, <b>
// and <noparse>, each with its end (</color>), <br>, and <sprite name="coin">. What is no tag is shown as it stands.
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
  // Off for what players have typed: tags are shown as they stand.
  void SetRichText(bool isRich) { Change(_richText, isRich); }
  // Colours each letter.
  bool UseGradient() const { return _useGradient; }
  void SetUseGradient(bool use) { Change(_useGradient, use); }
  const CornerColors& Gradient() const { return _gradient; }
  void SetGradient(const CornerColors& gradient);
  // Draws a caret before this byte of the text, and moves a line that is too long so that the caret is in sight.
  void SetCaret(std::optional<std::size_t> place);
  // How far to the right a caret before this byte stands, in the object's space.
  float CaretAt(std::size_t place);
  // The ground of a line that is marked.
  void SetMark(std::optional<Engine::Color> color);

  const IFont& Font() const;
  // At its full size: the width without wrapping, and the height at the rectangle's width.
  float PreferredWidth();
  float PreferredHeight();
  float PreferredSize(int axis) override { return axis == 0 ? PreferredWidth() : PreferredHeight(); }
  // After shrinking.
  float ShownSize();
  int LineCount();
  // Even at its least size it reaches out of its rectangle.
  bool Overflows();

  // Its quads have been built and may still be changed.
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
  float _shift = 0;  // of a line that is too long for its field
  std::unique_ptr<Paragraph> _paragraph;
};

}  // namespace Engine
