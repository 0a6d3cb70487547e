#include "Engine/Interface/Text.h"

#include <limits>

#include "Engine/Text/Font.h"
#include "Engine/Text/Paragraph.h"
#include "Orvane.Framework/Text/Utf8.h"

namespace Engine {
namespace {

const Register<Text> classes;

constexpr float Unbounded = std::numeric_limits<float>::infinity();
// A text still fits if it is a little higher than its rectangle, because there is nothing to see above the capitals of
// the first line and below the last line. This is how much higher it may be, as a share of its size.
constexpr float SpareHeight = 0.2f;
// These lengths are shares of the text's size: if it is 40, 0.1 means 4 units. Heights are counted from the baseline,
// on which the letters stand.
constexpr float CaretWidth = 0.07f, CaretFoot = -0.16f, CaretHead = 0.88f;
constexpr float HeightOfUnderline = -0.14f, HeightOfStrikethrough = 0.3f, HalfBarThickness = 0.04f;
constexpr float MiddleOfCapitals = 0.36f;

}  // namespace

// Turns the lines of a paragraph into quads, the rectangles that are drawn.
struct Typesetter {
  Quads& Mesh;
  const Paragraph& Wrapped;  // its lengths are shares of TextSize
  std::size_t ByteCount;     // of the text
  Font& LetterFont;
  float TextSize;
  Rect Area;       // the text is aligned in this
  Vector2 Anchor;  // how: (0, 0) is lower left, (0.5, 0.5) centred, (1, 1) upper right

  // Passes the line, and the point where its first letter stands.
  template <class Call>
  void ForEachLine(const Call& call) const {
    // The text may be less high than the area. If it is centred, half of the free room is above it.
    const float freeHeight = Area.Height() - Wrapped.Size().Y * TextSize;
    float top = Area.Max.Y - freeHeight * (1 - Anchor.Y);
    for (const Paragraph::Line& line : Wrapped.Lines()) {
      const float freeWidth = Area.Width() - line.Width * TextSize;
      const float left = Area.Min.X + freeWidth * Anchor.X;
      const float baseline = top - Paragraph::Baseline * line.Scale * TextSize;
      call(line, Vector2{left, baseline});
      top -= Paragraph::LineHeight * line.Scale * TextSize;
    }
  }

  // Passes the piece, and the point of the baseline where it begins.
  template <class Call>
  void ForEachPiece(const Call& call) const {
    ForEachLine([&](const Paragraph::Line& line, Vector2 start) {
      Vector2 next = start;
      for (const Paragraph::Piece& piece : Wrapped.Pieces().subspan(line.First, line.End - line.First)) {
        call(piece, next + piece.Offset * TextSize);
        next.X += piece.Advance * TextSize;
      }
    });
  }

  // If `outline` is above 0, adds only the outlines of the letters, in this width. What is added later covers what was
  // added before, so add the outlines first.
  void AddLetters(Color32 color, float outline, const CornerColors* gradient) const {
    Font::PictureSet* pictures = nullptr;
    float scaleOfPictures = 0;
    ForEachPiece([&](const Paragraph::Piece& piece, Vector2 place) {
      if (piece.Is != Paragraph::Kind::Letter) return;

      // Finding the pictures for a size takes longer than the rest of this loop, so this is only done when the size
      // changes.
      if (piece.Scale != scaleOfPictures) {
        pictures = &FindPictures(TextSize * piece.Scale, outline);
        scaleOfPictures = piece.Scale;
      }
      const Font::Picture& picture = LetterFont.PictureOf(piece.Id, *pictures);
      const bool isVisible = picture.Region.Texture != nullptr;
      if (isVisible) AddLetter(piece, picture, place, ColorOf(piece, color, outline > 0), gradient);
    });
  }

  // `place` is where the letter begins on the baseline.
  void AddLetter(const Paragraph::Piece& letter, const Font::Picture& picture, Vector2 place, Color32 color,
                 const CornerColors* gradient) const {
    const float size = TextSize * letter.Scale;
    Mesh.Add({place + picture.Box.Min * size, place + picture.Box.Max * size}, picture.Region, color);

    const std::span<InterfaceVertex> corners = std::span(Mesh.Vertices).last(4);  // those that were just added
    if (letter.IsItalic) Slant(corners, place.Y);
    const bool hasOwnColor = letter.HasColor;  // within <color=...>
    if (gradient && !hasOwnColor) Tint(corners, *gradient);
  }

  // Makes a letter italic: the higher a corner is above the baseline, the farther it moves to the right.
  static void Slant(std::span<InterfaceVertex> corners, float baseline) {
    constexpr float slope = 0.2f;
    for (InterfaceVertex& corner : corners) {
      const float height = corner.Position.Y - baseline;
      corner.Position.X += height * slope;
    }
  }

  static void Tint(std::span<InterfaceVertex> corners, const CornerColors& gradient) {
    // The colours of the gradient, in the same order as `corners`.
    const Color tints[] = {gradient.BottomLeft, gradient.TopLeft, gradient.TopRight, gradient.BottomRight};
    for (std::size_t i = 0; i < 4; ++i) {
      const Color own = corners[i].Color.ToColor();
      const Color& tint = tints[i];
      corners[i].Color = Color32::Of({own.R * tint.R, own.G * tint.G, own.B * tint.B, own.A * tint.A});
    }
  }

  // Pictures are a whole number of pixels high, and are scaled to the exact size when they are shown.
  Font::PictureSet& FindPictures(float letterSize, float outline) const {
    // The pictures of small letters are 1.5 times as large as the letters on the screen. So the letters look sharp even
    // if they don't lie exactly on the pixels of the screen.
    constexpr float small = 40, smallest = 6, largest = 256;
    const float shownPixels = letterSize * Mesh.Magnification;
    const float drawnPixels = shownPixels < small ? shownPixels * 1.5f : shownPixels;
    const float pixels = std::round(std::clamp(drawnPixels, smallest, largest));

    // The outline in the picture must be a whole number of pixels wide. It is rounded up if it is more than 0.25 above
    // a whole number: 2.3 becomes 3, and 2.2 becomes 2.
    constexpr float roundedDown = 0.25f, widest = 64;
    const float exactOutline = outline * pixels / letterSize;
    const float outlinePixels = std::ceil(std::clamp(exactOutline - roundedDown, 0.f, widest));
    return LetterFont.PicturesOfSize(static_cast<int>(pixels), static_cast<int>(outlinePixels));
  }

  // A letter within <color=...> has its own colour. Its outline keeps the usual colour, but becomes as transparent as
  // the letter.
  static Color32 ColorOf(const Paragraph::Piece& letter, Color32 textColor, bool isOutline) {
    if (!letter.HasColor) return textColor;
    Color32 color = isOutline ? textColor : letter.Color;
    color.A = static_cast<std::uint8_t>(letter.Color.A * textColor.A / 255);
    return color;
  }

  // Emoji and sprites keep their own colours, and only become as transparent as the text.
  void AddIcons(std::uint8_t alpha) const {
    ForEachPiece([&](const Paragraph::Piece& piece, Vector2 place) {
      if (piece.Is == Paragraph::Kind::Emoji) {
        const auto [box, magnification] = PlaceIcon(piece, place, Font::EmojiSize);
        const float heightOnScreen = Font::EmojiSize.Y * magnification;
        Mesh.Add(box, Font::Emoji().EmojiRegion(piece.Id, heightOnScreen), {.A = alpha});
      }
      if (piece.Is == Paragraph::Kind::Sprite) {
        const Sprite* const sprite = Wrapped.SpriteOf(piece);
        if (!sprite) return;  // it has been destroyed since the text was set
        const auto [box, magnification] = PlaceIcon(piece, place, sprite->Size);
        Mesh.Add(box, sprite->Region(magnification), {.A = alpha});
      }
    });
  }

  struct PlacedIcon {
    Rect Box;
    float Magnification;  // how many pixels of the screen each pixel of the picture gets
  };

  // Every icon has the same room in a line, and the longer side of its picture fills the width of this room. The middle
  // of the icon is as high as the middle of a capital letter. icon.Scale is 2 within <size=200%>.
  PlacedIcon PlaceIcon(const Paragraph::Piece& icon, Vector2 place, Vector2 pictureSize) const {
    const float width = icon.Advance * TextSize;
    const float longerSide = std::max({pictureSize.X, pictureSize.Y, 1.f});  // at least 1, to divide by it
    const float unitsPerPixel = width / longerSide;
    const Vector2 center = place + Vector2{width / 2, MiddleOfCapitals * icon.Scale * TextSize};
    const Vector2 halfSize = pictureSize * (unitsPerPixel / 2);
    return {.Box = {center - halfSize, center + halfSize}, .Magnification = unitsPerPixel * Mesh.Magnification};
  }

  // Draws a thin bar through or below each line. `height` says how far the bar is above the baseline, on which the
  // letters stand.
  void AddBars(float height, Color32 color) const {
    ForEachLine([&](const Paragraph::Line& line, Vector2 start) {
      const Vector2 lowerLeft = start + Vector2{0, height - HalfBarThickness} * TextSize;
      const Vector2 upperRight = start + Vector2{line.Width, height + HalfBarThickness} * TextSize;
      Mesh.Add({lowerLeft, upperRight}, color);
    });
  }

  // `caret` is the number of bytes in front of the caret: 0 is the start of the text.
  Vector2 FootOfCaret(std::size_t caret) const {
    Vector2 foot = StartOfEmptyText();
    ForEachPiece([&](const Paragraph::Piece& piece, Vector2 place) {
      const bool isFirst = &piece == &Wrapped.Pieces().front();
      if (isFirst) foot = place;
      // The caret stands behind the last piece that begins in front of it. But some fonts draw "fi" as one piece, and
      // then it may stand in the middle: ShareBefore returns 0.5 there, and usually 1.
      const bool beginsBeforeCaret = piece.ByteInText < caret;
      if (beginsBeforeCaret) foot = place + Vector2{piece.Advance * TextSize * ShareBefore(caret, piece), 0};
    });
    return foot;
  }

  // Returns the point of the baseline where the first letter would begin if there were one.
  Vector2 StartOfEmptyText() const {
    const float baseline = (1 - Anchor.Y) * Paragraph::LineHeight - Paragraph::Baseline;
    return Area.At(Anchor) + Vector2{0, baseline} * TextSize;
  }

  // Returns how much of a piece that begins before the caret is to the left of it. This is usually 1. But some fonts
  // draw two characters as one piece, such as "fi": if the caret is between the "f" and the "i", the result is 0.5.
  float ShareBefore(std::size_t caret, const Paragraph::Piece& piece) const {
    const bool isLast = &piece == &Wrapped.Pieces().back();
    const Paragraph::Piece* const next = &piece + 1;  // all pieces are in one array
    const std::size_t end = isLast ? ByteCount : next->ByteInText;
    if (caret >= end) return 1;
    return static_cast<float>(caret - piece.ByteInText) / static_cast<float>(end - piece.ByteInText);
  }

  void AddCaret(std::size_t caret, Color32 color) const {
    const Vector2 foot = FootOfCaret(caret);
    Mesh.Add({foot + Vector2{0, CaretFoot} * TextSize, foot + Vector2{CaretWidth, CaretHead} * TextSize}, color);
  }

  void AddSelection(Color32 color) const {
    const Vector2 lowerLeft = FootOfCaret(0) + Vector2{0, CaretFoot} * TextSize;
    const Vector2 upperRight = FootOfCaret(ByteCount) + Vector2{0, CaretHead} * TextSize;
    Mesh.Add({lowerLeft, upperRight}, color);
  }

  // Scrolls a line that is too long for its input field, so that the caret can be seen. Returns how far the line is
  // moved to the right, which is a negative number if it is moved to the left. `lastShift` is what the last call has
  // returned.
  float ScrollToCaret(std::size_t caret, float lastShift) {
    // Each Typesetter is used only once, so Area is still the whole input field. At the end, it is moved with the line.
    const Rect field = Area;
    const float caretWidth = CaretWidth * TextSize;
    const float lineStart = FootOfCaret(0).X, lineEnd = FootOfCaret(ByteCount).X + caretWidth;
    const float excess = (lineEnd - lineStart) - field.Width();
    if (excess <= 0 || field.Width() <= 0) return 0;  // there is no need to scroll, or no room to show anything

    const float caretLeft = FootOfCaret(caret).X;
    const bool isInSight = caretLeft + lastShift >= field.Min.X && caretLeft + lastShift + caretWidth <= field.Max.X;
    const float wantedShift = isInSight ? lastShift : field.Center().X - caretLeft;

    // The line must not be moved so far that there is a gap before its start or behind its end.
    const float shiftToShowStart = field.Min.X - lineStart;
    const float shiftToShowEnd = shiftToShowStart - excess;
    const float shift = std::clamp(wantedShift, shiftToShowEnd, shiftToShowStart);
    Area = {field.Min + Vector2{shift, 0}, field.Max + Vector2{shift, 0}};  // the letters are placed in this
    return shift;
  }
};

Text::Text() {
  RaycastTarget = false;
}

Text::~Text() = default;

void Text::DeclareFields(Framework::Fields<Text> fields) {
  fields("Text", &Text::_text);
  fields("Size", &Text::_size);
  fields("MinSize", &Text::_minSize);
  fields("Align", &Text::_align);
  fields("Outline", &Text::_outline);
  fields("OutlineColor", &Text::_outlineColor);
  fields("Style", &Text::_style);
  fields("Wrap", &Text::_wrap);
  fields("RichText", &Text::_richText);
  fields("UseGradient", &Text::_useGradient);
  fields("Gradient", &Text::_gradient);
  fields("Font", &Text::_font);
  Graphic::DeclareFields(fields);
}

// The text may come from outside the program, so it is made valid UTF-8 first.
void Text::SetText(std::string_view text) {
  if (text == _text) return;
  if (Framework::IsValidUtf8(text)) {
    _text = text;
  } else {
    _text = Framework::DecodeUtf8(text);  // what can't be read becomes "�"
  }
  SetAllDirty();
}

void Text::SetGradient(const CornerColors& gradient) {
  _gradient = gradient;
  SetVerticesDirty();
}

void Text::SetCaret(std::optional<std::size_t> place) {
  if (place == _caret) return;
  _caret = place;
  SetVerticesDirty();
}

void Text::SetMark(std::optional<Engine::Color> color) {
  if (color == _mark) return;
  _mark = color;
  SetVerticesDirty();
}

float Text::CaretAt(std::size_t place) {
  Quads unseen;
  return Typeset(unseen).FootOfCaret(place).X;
}

void Text::SetAllDirty() {
  _isShaped = false;
  Graphic::SetAllDirty();
}

const IFont& Text::Font() const {
  return _font ? *_font : Font::Default();
}

// Returns the text, split into letters and icons. This takes long, so it is only done after a change.
Paragraph& Text::Shaped() {
  if (!_paragraph) _paragraph = std::make_unique<Paragraph>();
  if (!_isShaped) {
    _isShaped = true;
    Engine::Font& font = _font ? *_font : Font::Default();
    _paragraph->Shape(_text, font, {.Size = _size, .Style = _style, .HasTags = _richText});
  }
  return *_paragraph;
}

float Text::PreferredWidth() {
  return std::ceil(Shaped().FullWidth() * _size);
}

float Text::PreferredHeight() {
  const float width = Rectangle().Area().Width();
  const bool isWrapped = _wrap && width > 0;
  Shaped().Wrap(isWrapped ? width / _size : Unbounded);
  return std::round(_paragraph->Size().Y * _size);
}

// Afterwards, the text is wrapped for this size. If the rectangle has no width, the text may have any width, and the
// same is true for the height.
bool Text::FitsAt(float size) {
  // A paragraph counts lengths as shares of the text's size: a width of 200 is 5 if the size is 40.
  const Vector2 room = Rectangle().Area().Size() / size;
  Paragraph& paragraph = Shaped();
  paragraph.Wrap(_wrap && room.X > 0 ? room.X : Unbounded);

  constexpr float tolerance = 0.01f;  // for rounding errors
  const bool fitsInWidth = room.X <= 0 || paragraph.Size().X <= room.X + tolerance;
  // Nothing is seen in the SpareHeight above the capitals and below the last line.
  const bool fitsInHeight = room.Y <= 0 || paragraph.Size().Y - SpareHeight <= room.Y;
  return fitsInWidth && fitsInHeight;
}

// Returns the largest size in which the text fits, but never less than MinSize. Afterwards, the text is wrapped for
// this size.
float Text::ShownSize() {
  const auto fits = [&](float size) { return FitsAt(size) && !_paragraph->HasBrokenWord(); };
  if (fits(_size)) return _size;
  const float minSize = _minSize > 0 ? _minSize : std::ceil(_size / 2);
  const float smallest = std::min(minSize, _size);
  if (!fits(smallest)) return smallest;

  // The sizes that are tried differ by whole numbers, because letters have to be drawn again for each new size.
  float fitting = smallest, tooLarge = _size;
  while (tooLarge - fitting >= 2) {
    const float middle = fitting + std::floor((tooLarge - fitting) / 2);
    if (middle <= fitting || middle >= tooLarge) break;  // between sizes of many millions there is no other number
    if (fits(middle)) {
      fitting = middle;
    } else {
      tooLarge = middle;
    }
  }
  FitsAt(fitting);  // the last step may have wrapped the text for another size
  return fitting;
}

int Text::LineCount() {
  ShownSize();
  return static_cast<int>(_paragraph->Lines().size());
}

bool Text::Overflows() {
  return !FitsAt(ShownSize());
}

// Decides how large the text is and where its lines end. By the result, the caller can add the letters, the icons and
// the caret to the quads.
Typesetter Text::Typeset(Quads& quads) {
  const float size = ShownSize();  // finds the size in which the text fits, and wraps the text for this size
  _paragraph->Balance();  // makes the lines about equally long, so that no single word is left for the last one
  Typesetter setter{.Mesh = quads,
                    .Wrapped = *_paragraph,
                    .ByteCount = _text.size(),
                    .LetterFont = _font ? *_font : Font::Default(),
                    .TextSize = size,
                    .Area = Rectangle().Area(),
                    .Anchor = AlignmentPoint(_align)};
  // Only the text of an input field has a caret. It may be longer than the field, and is then scrolled to the caret.
  _shift = _caret ? setter.ScrollToCaret(*_caret, _shift) : 0;
  return setter;
}

// What is added later covers what was added before.
void Text::PopulateMesh(Quads& quads) {
  const bool hasSize = _size > 0;  // false also for NaN
  if (!hasSize) return;
  const Typesetter setter = Typeset(quads);
  const Color32 color = Color32::Of(Color());

  if (_mark) setter.AddSelection(Color32::Of(*_mark));
  if (_outline > 0) {
    const float width = _outline * setter.TextSize / _size;  // if the text has been shrunk, the outline is thinner too
    Engine::Color outlineColor = _outlineColor;
    outlineColor.A *= Color().A;
    setter.AddLetters(Color32::Of(outlineColor), width, nullptr);
  }
  setter.AddLetters(color, 0, _useGradient ? &_gradient : nullptr);
  setter.AddIcons(color.A);
  if (_style & FontStyle::Underline) setter.AddBars(HeightOfUnderline, color);
  if (_style & FontStyle::Strikethrough) setter.AddBars(HeightOfStrikethrough, color);
  if (_caret) setter.AddCaret(*_caret, color);
  Populated.Raise(quads);  // listeners may still change the quads
}

}  // namespace Engine
