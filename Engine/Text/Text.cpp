#include "Engine/Interface/Text.h"

#include <limits>

#include "Engine/Text/Font.h"
#include "Engine/Text/Paragraph.h"
#include "Orvane.Framework/Text/Utf8.h"

namespace Engine {
namespace {

const Register<Text> classes;

constexpr float Unbounded = std::numeric_limits<float>::infinity();
// The room above the first line's capitals and below the last one's tails may be missing.
constexpr float SpareHeight = 0.2f;
constexpr float CaretWidth = 0.07f, CaretFoot = -0.16f, CaretHead = 0.88f;

}  // namespace

// Turns a paragraph into quads.
struct Typesetter {
  Quads& Mesh;
  const Paragraph& Set;
  std::size_t Length;  // of the text, in bytes
  Font& Letters;
  float Size;
  Rect Area;
  Vector2 Share;

  // Calls with each line and the start of its baseline.
  template <class Call>
  void ForLines(const Call& call) const {
    float top = Area.Max.Y - (Area.Height() - Set.Size().Y * Size) * (1 - Share.Y);
    for (const Paragraph::Line& line : Set.Lines()) {
      call(line, Vector2{Area.Min.X + (Area.Width() - line.Width * Size) * Share.X,
                         top - Paragraph::Baseline * line.Scale * Size});
      top -= Paragraph::LineHeight * line.Scale * Size;
    }
  }
  // Calls with each piece and its place on the baseline.
  template <class Call>
  void ForPieces(const Call& call) const {
    ForLines([&](const Paragraph::Line& line, Vector2 pen) {
      for (const Paragraph::Piece& piece : Set.Pieces().subspan(line.First, line.End - line.First)) {
        call(piece, pen + piece.Offset * Size);
        pen.X += piece.Advance * Size;
      }
    });
  }

  // With an outline, that alone.
  void AddLetters(Color32 color, float outline, const CornerColors* gradient) const {
    Font::Strike* strike = nullptr;
    float strikeScale = 0;
    ForPieces([&](const Paragraph::Piece& piece, Vector2 pen) {
      if (piece.Is != Paragraph::Kind::Letter) return;
      const float size = Size * piece.Scale;
      if (std::exchange(strikeScale, piece.Scale) != piece.Scale) {
        // Small letters are drawn larger than they are shown: they stay sharp between the screen's pixels.
        const float shown = size * Mesh.Magnification;
        const float pixels = std::round(std::clamp(shown < 40 ? shown * 1.5f : shown, 6.f, 256.f));
        const float width = std::ceil(std::clamp(outline * pixels / size - 0.25f, 0.f, 64.f));
        strike = &Letters.StrikeOf(static_cast<int>(pixels), static_cast<int>(width));
      }
      const Font::Picture& picture = Letters.PictureOf(piece.Id, *strike);
      if (!picture.Region.Texture) return;
      Color32 own = piece.HasColor && outline == 0 ? piece.Color : color;
      if (piece.HasColor) own.A = static_cast<std::uint8_t>(piece.Color.A * color.A / 255);
      Mesh.Add({pen + picture.Box.Min * size, pen + picture.Box.Max * size}, picture.Region, own);
      const std::span<InterfaceVertex> quad = std::span(Mesh.Vertices).last(4);
      if (piece.IsItalic) {
        for (InterfaceVertex& vertex : quad) vertex.Position.X += (vertex.Position.Y - pen.Y) * 0.2f;
      }
      if (gradient && !piece.HasColor) Tint(quad, *gradient);
    });
  }

  static void Tint(std::span<InterfaceVertex> quad, const CornerColors& gradient) {
    const Color corners[] = {gradient.BottomLeft, gradient.TopLeft, gradient.TopRight, gradient.BottomRight};
    for (std::size_t i = 0; i < 4; ++i) {
      const Color own = quad[i].Color.ToColor(), &by = corners[i];
      quad[i].Color = Color32::Of({own.R * by.R, own.G * by.G, own.B * by.B, own.A * by.A});
    }
  }

  void AddIcons(std::uint8_t alpha) const {
    ForPieces([&](const Paragraph::Piece& piece, Vector2 pen) {
      const Sprite* const sprite = piece.Is == Paragraph::Kind::Sprite ? Set.SpriteOf(piece) : nullptr;
      if (!sprite && piece.Is != Paragraph::Kind::Emoji) return;
      const Vector2 pixels = sprite ? sprite->Size : Font::EmojiSize;
      const float width = piece.Advance * Size, scale = width / std::max({pixels.X, pixels.Y, 1.f});
      const Vector2 center = pen + Vector2{width / 2, 0.36f * piece.Scale * Size}, half = pixels * (scale / 2);
      const float magnification = scale * Mesh.Magnification;
      Mesh.Add({center - half, center + half},
               sprite ? sprite->Region(magnification) : Font::Emoji().EmojiRegion(piece.Id, pixels.Y * magnification),
               {.A = alpha});
    });
  }

  // Through each line, so high above its baseline.
  void AddRules(float height, Color32 color) const {
    ForLines([&](const Paragraph::Line& line, Vector2 start) {
      Mesh.Add({start + Vector2{0, height - 0.04f} * Size, start + Vector2{line.Width, height + 0.04f} * Size}, color);
    });
  }

  Vector2 FootOfCaret(std::size_t place) const {
    Vector2 foot = Area.At(Share) + Vector2{0, (1 - Share.Y) * Paragraph::LineHeight - Paragraph::Baseline} * Size;
    ForPieces([&](const Paragraph::Piece& piece, Vector2 pen) {
      if (&piece == &Set.Pieces().front()) foot = pen;
      if (piece.Byte >= place) return;
      // Some letters, such as "fi", are one picture, of which each has its share.
      const std::size_t end = &piece == &Set.Pieces().back() ? Length : (&piece)[1].Byte;
      const float share =
          place < end ? static_cast<float>(place - piece.Byte) / static_cast<float>(end - piece.Byte) : 1;
      foot = pen + Vector2{piece.Advance * Size * share, 0};
    });
    return foot;
  }

  void AddCaret(std::size_t place, Color32 color) const {
    const Vector2 foot = FootOfCaret(place);
    Mesh.Add({foot + Vector2{0, CaretFoot} * Size, foot + Vector2{CaretWidth, CaretHead} * Size}, color);
  }

  void AddMark(Color32 color) const {
    Mesh.Add({FootOfCaret(0) + Vector2{0, CaretFoot} * Size, FootOfCaret(Length) + Vector2{0, CaretHead} * Size},
             color);
  }

  // Moves a line that is too long for the area, so that the caret stands in its middle or an end at its edge. Moved so
  // far before, it stays where the caret is in sight. Returns how far it is moved.
  float BringIn(std::size_t caret, float before) {
    const float start = FootOfCaret(0).X, foot = FootOfCaret(caret).X, width = CaretWidth * Size;
    const float toStart = Area.Min.X - start, spare = Area.Width() - (FootOfCaret(Length).X + width - start);
    if (Area.Width() <= 0 || spare >= 0) return 0;
    const bool isInSight = foot + before >= Area.Min.X && foot + before + width <= Area.Max.X;
    const float way = std::clamp(isInSight ? before : Area.Center().X - foot, toStart + spare, toStart);
    Area = {Area.Min + Vector2{way, 0}, Area.Max + Vector2{way, 0}};
    return way;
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

void Text::SetText(std::string_view text) {
  if (text == _text) return;
  if (Framework::IsValidUtf8(text)) {
    _text = text;
  } else {
    _text = Framework::DecodeUtf8(text);
  }
  SetAllDirty();
}

void Text::SetGradient(const CornerColors& gradient) {
  _gradient = gradient;
  SetVerticesDirty();
}

void Text::SetCaret(std::optional<std::size_t> place) {
  if (std::exchange(_caret, place) != place) SetVerticesDirty();
}

void Text::SetMark(std::optional<Engine::Color> color) {
  if (std::exchange(_mark, color) != color) SetVerticesDirty();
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

Paragraph& Text::Shaped() {
  if (!_paragraph) _paragraph = std::make_unique<Paragraph>();
  if (!std::exchange(_isShaped, true)) {
    _paragraph->Shape(_text, _font ? *_font : Font::Default(), {_size, _style, _richText});
  }
  return *_paragraph;
}

float Text::PreferredWidth() {
  return std::ceil(Shaped().FullWidth() * _size);
}

float Text::PreferredHeight() {
  const float width = Rectangle().Area().Width();
  Shaped().Wrap(_wrap && width > 0 ? width / _size : Unbounded);
  return std::round(_paragraph->Size().Y * _size);
}

// Wraps it for the size. A side of the rectangle that has no length sets no limit.
bool Text::FitsAt(float size) {
  const Vector2 room = Rectangle().Area().Size() / size;
  Paragraph& paragraph = Shaped();
  paragraph.Wrap(_wrap && room.X > 0 ? room.X : Unbounded);
  return (room.X <= 0 || paragraph.Size().X <= room.X + 0.01f) &&
         (room.Y <= 0 || paragraph.Size().Y - SpareHeight <= room.Y);
}

// It rather shrinks than breaks a word, and by whole units, so that few sizes of letters are drawn.
float Text::ShownSize() {
  const auto fits = [&](float size) { return FitsAt(size) && !_paragraph->HasBrokenWord(); };
  if (fits(_size)) return _size;
  float fitting = std::min(_minSize > 0 ? _minSize : std::ceil(_size / 2), _size), tooLarge = _size;
  if (!fits(fitting)) return fitting;
  while (tooLarge - fitting >= 2) {
    const float middle = fitting + std::floor((tooLarge - fitting) / 2);
    if (middle <= fitting || middle >= tooLarge) break;
    (fits(middle) ? fitting : tooLarge) = middle;
  }
  FitsAt(fitting);
  return fitting;
}

int Text::LineCount() {
  ShownSize();
  return static_cast<int>(_paragraph->Lines().size());
}

bool Text::Overflows() {
  return !FitsAt(ShownSize());
}

Typesetter Text::Typeset(Quads& quads) {
  const float size = ShownSize();
  _paragraph->Balance();
  Typesetter setter{quads, *_paragraph,        _text.size(),   _font ? *_font : Font::Default(),
                    size,  Rectangle().Area(), ShareOf(_align)};
  _shift = _caret ? setter.BringIn(*_caret, _shift) : 0;
  return setter;
}

void Text::PopulateMesh(Quads& quads) {
  if (!(_size > 0)) return;
  const Typesetter setter = Typeset(quads);
  const Color32 color = Color32::Of(Color());
  if (_mark) setter.AddMark(Color32::Of(*_mark));
  if (_outline > 0) {
    Engine::Color outline = _outlineColor;
    outline.A *= Color().A;
    setter.AddLetters(Color32::Of(outline), _outline * setter.Size / _size, nullptr);
  }
  setter.AddLetters(color, 0, _useGradient ? &_gradient : nullptr);
  setter.AddIcons(color.A);
  if (_style & FontStyle::Underline) setter.AddRules(-0.14f, color);
  if (_style & FontStyle::Strikethrough) setter.AddRules(0.3f, color);
  if (_caret) setter.AddCaret(*_caret, color);
  Populated.Raise(quads);
}

}  // namespace Engine
