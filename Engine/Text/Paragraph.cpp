#include "Engine/Text/Paragraph.h"

#include <charconv>
#include <clocale>
#include <cwctype>
#include <limits>

#include "Engine/Content/Assets.h"
#include "Engine/Content/Palette.h"
#include "Engine/Interface/Text.h"
#include "Engine/Text/Font.h"
#include "Orvane.Framework/Text/Utf8.h"

namespace Engine {
namespace {

std::optional<Color32> ReadMarkedColor(std::string_view text) {
  constexpr struct {
    std::string_view Name, Digits;
  } named[] = {{"white", "#FFFFFF"}, {"black", "#000000"},  {"red", "#F0544F"},    {"green", "#4CC94F"},
               {"blue", "#3D9BF0"},  {"yellow", "#FFC83D"}, {"orange", "#FF9A3D"}, {"grey", "#A0A8BC"}};
  for (const auto& [name, digits] : named) {
    if (text == name) text = digits;
  }
  if (text.find('/') != text.npos) return std::nullopt;  // no other palette: see FindMarkedSprite
  const std::optional<Color> color = ParseColor(text);
  return color ? std::optional(Color32::Of(*color)) : std::nullopt;
}

// As a share of the text's size.
std::optional<float> ReadMarkedSize(std::string_view text, float size) {
  const bool isShare = text.ends_with('%');
  if (isShare) text.remove_suffix(1);
  float number = 0;
  if (std::from_chars(text.data(), text.data() + text.size(), number).ptr != text.data() + text.size()) return {};
  const float scale = number / (isShare ? 100 : size);
  return scale > 0 ? std::optional(std::min(scale, 10.f)) : std::nullopt;
}

// Players' words reach labels, so a mark can't have just any address loaded: only what has the label "Icons".
Sprite* FindMarkedSprite(std::string_view name) {
  if (Sprite* const named = Sprite::Named(name)) return named;
  if (!Assets::Exists() || std::ranges::count(Assets::Current().Labelled("Icons"), name) == 0) return nullptr;
  return dynamic_cast<Sprite*>(Assets::Current().LoadForGood(name, &Class::Of<Sprite>()));
}

std::string InCase(std::string_view text, bool isUpper) {
  static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  std::string changed;
  while (!text.empty()) {
    wint_t character = Framework::TakeCharacter(text);
    if (unicode) character = isUpper ? towupper_l(character, unicode) : towlower_l(character, unicode);
    Framework::AppendCharacter(changed, character);
  }
  return changed;
}

}  // namespace

// Goes through a text, word by word and mark by mark.
class Paragraph::Shaper {
 public:
  Shaper(Paragraph& paragraph, std::string_view text, Font& font, const Options& options)
      : _paragraph(paragraph), _text(text), _font(font), _options(options) {
    _look.IsItalic = options.Style & FontStyle::Italic;
    _look.Scale = 1;
  }

  void Run() {
    while (_at < _text.size()) {
      const char first = _text[_at];
      if (first == '<' && _options.HasMarks && TakeMark()) continue;
      if (static_cast<unsigned char>(first) > ' ') {
        TakeWord();
        continue;
      }
      if (first == '\n') Add(Kind::Break, 0, 0);
      if (first == ' ' || first == '\t') Add(Kind::Blank, 0, first == ' ' ? 0.24f : 1);
      ++_at;
    }
  }

 private:
  void Add(Kind kind, std::uint32_t id, float advance, Vector2 offset = {}, std::size_t byte = 0) {
    Piece& piece = _paragraph._pieces.emplace_back(_look);
    piece.Is = kind;
    piece.Id = id;
    piece.Byte = static_cast<std::uint32_t>(_at + byte);
    piece.Advance = advance * _look.Scale;
    piece.Offset = offset * _look.Scale;
  }

  // Takes the first character off; joiners, selectors and key caps go with what they follow.
  bool TakeIsEmoji(std::string_view& rest, bool followsEmoji) const {
    if (static_cast<unsigned char>(rest[0]) < 0x80 && (rest.size() < 2 || rest[1] != '\xEF')) {
      return rest.remove_prefix(1), false;
    }
    const char32_t character = Framework::TakeCharacter(rest);
    if (character == 0x200D || character == 0xFE0F || character == 0x20E3) return followsEmoji;
    return (rest.starts_with("\uFE0F") || !_font.HasLetter(character)) && Font::Emoji().HasLetter(character);
  }

  // Up to a blank, a mark, or the change between letters and emoji.
  void TakeWord() {
    std::string_view rest = _text.substr(_at);
    const bool isEmoji = TakeIsEmoji(rest, false);
    while (!rest.empty() && static_cast<unsigned char>(rest[0]) > ' ' && rest[0] != '<') {
      std::string_view after = rest;
      if (TakeIsEmoji(after, isEmoji) != isEmoji) break;
      rest = after;
    }
    const std::string_view word = _text.substr(_at, _text.size() - rest.size() - _at);
    if (isEmoji) {
      for (const Font::Glyph& glyph : Font::Emoji().Shape(word)) {
        if (glyph.Advance > 0) Add(Kind::Emoji, glyph.Id, IconWidth, {}, glyph.Byte);
      }
    } else {
      const bool isUpper = _options.Style & FontStyle::UpperCase, isLower = _options.Style & FontStyle::LowerCase;
      for (const Font::Glyph& glyph : isUpper || isLower ? _font.Shape(InCase(word, isUpper)) : _font.Shape(word)) {
        Add(Kind::Letter, glyph.Id, glyph.Advance, glyph.Offset, glyph.Byte);
      }
    }
    _at += word.size();
  }

  bool TakeMark() {
    constexpr std::size_t longest = 80;
    const std::size_t length = _text.substr(_at, longest).find('>');
    if (length == _text.npos || !Obey(_text.substr(_at + 1, length - 1))) return false;
    _at += length + 1;
    return true;
  }

  bool Obey(std::string_view mark) {
    if (_isVerbatim || mark == "noparse") {
      if (_isVerbatim && mark != "/noparse") return false;
      _isVerbatim = !_isVerbatim;
      return true;
    }
    const std::size_t equals = std::min(mark.find('='), mark.size());
    const std::string_view name = mark.substr(0, equals);
    std::string_view value = mark.substr(std::min(equals + 1, mark.size()));
    if (value.size() >= 2 && value.front() == '"' && value.back() == '"') value = value.substr(1, value.size() - 2);

    if (name == "color") {
      const auto color = ReadMarkedColor(value);
      if (!color) return false;
      _colors.push_back(*color);
    } else if (name == "size") {
      const auto scale = ReadMarkedSize(value, _options.Size);
      if (!scale) return false;
      _scales.push_back(*scale);
    } else if (mark == "/color") {
      if (!_colors.empty()) _colors.pop_back();
    } else if (mark == "/size") {
      if (!_scales.empty()) _scales.pop_back();
    } else if (mark == "i" || mark == "/i") {
      _look.IsItalic = mark == "i" || (_options.Style & FontStyle::Italic);
    } else if (mark == "br") {
      Add(Kind::Break, 0, 0);
    } else if (name == "sprite name" || name == "sprite") {
      Engine::Sprite* const sprite = FindMarkedSprite(value);
      if (!sprite) return false;
      Add(Kind::Sprite, static_cast<std::uint32_t>(_paragraph._sprites.size()), IconWidth);
      _paragraph._sprites.emplace_back(sprite);
    } else if (mark != "b" && mark != "/b") {
      return false;
    }
    _look.HasColor = !_colors.empty();
    if (_look.HasColor) _look.Color = _colors.back();
    _look.Scale = _scales.empty() ? 1 : _scales.back();
    return true;
  }

  Paragraph& _paragraph;
  const std::string_view _text;
  Font& _font;
  const Options& _options;
  std::size_t _at = 0;
  Piece _look{};
  std::vector<Color32> _colors;
  std::vector<float> _scales;
  bool _isVerbatim = false;
};

void Paragraph::Shape(std::string_view text, Font& font, const Options& options) {
  _pieces.clear();
  _sprites.clear();
  Shaper(*this, text, font, options).Run();
  _wrappedAt.reset();
  Wrap(std::numeric_limits<float>::infinity());
  _fullWidth = _size.X;
}

void Paragraph::Wrap(float width) {
  if (_wrappedAt && (width == *_wrappedAt || std::min(width, *_wrappedAt) >= _fullWidth)) return;
  _wrappedAt = width;
  _lines.clear();
  _size = {};
  _hasBrokenWord = false;
  const auto count = static_cast<std::uint32_t>(_pieces.size());
  for (std::uint32_t first = 0; first < count || (first == count && count > 0 && _pieces.back().Is == Kind::Break);) {
    Line line{first, first, 0, first < count ? _pieces[first].Scale : 1};
    std::optional<Line> upToBlank;  // blanks at its end belong to a line, but not to its width
    float pen = 0;
    bool isFull = false;
    for (; line.End < count && _pieces[line.End].Is != Kind::Break; ++line.End) {
      const Piece& piece = _pieces[line.End];
      pen += piece.Advance;
      if (piece.Is == Kind::Blank) {
        if (line.Width > 0) upToBlank = Line{first, line.End + 1, line.Width, line.Scale};
        continue;
      }
      isFull = pen > width + 0.001f && line.Width > 0;
      if (isFull) break;
      line.Width = pen;
      line.Scale = std::max(line.Scale, piece.Scale);
    }
    if (isFull && upToBlank) line = *upToBlank;
    _hasBrokenWord |= isFull && !upToBlank;
    _lines.push_back(line);
    _size = {std::max(_size.X, line.Width), _size.Y + line.Scale * LineHeight};
    first = isFull ? line.End : line.End + 1;
  }
}

void Paragraph::Balance() {
  const std::size_t count = _lines.size();
  if (count < 2 || _hasBrokenWord) return;
  constexpr int Halvings = 6;
  float tooNarrow = 0, fitting = _size.X;
  for (int i = 0; i < Halvings; ++i) {
    const float middle = (tooNarrow + fitting) / 2;
    Wrap(middle);
    (_lines.size() > count || _hasBrokenWord ? tooNarrow : fitting) = middle;
  }
  Wrap(fitting);
}

}  // namespace Engine
