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

struct NamedColor {
  std::string_view Name, Code;
};
constexpr NamedColor NamedColors[] = {{"white", "#FFFFFF"},  {"black", "#000000"}, {"red", "#F0544F"},
                                      {"green", "#4CC94F"},  {"blue", "#3D9BF0"},  {"yellow", "#FFC83D"},
                                      {"orange", "#FF9A3D"}, {"grey", "#A0A8BC"}};

// Reads the colour in a tag such as <color=red>. This is one of NamedColors, a code such as "#FFC83D", or a colour of
// the game's palette.
std::optional<Color32> ReadColor(std::string_view value) {
  // Players can write tags too, and must not be able to load files. For a text such as "Forest/Leaf", ParseColor would
  // load the file "Forest".
  if (value.find('/') != value.npos) return std::nullopt;

  for (const auto& [name, code] : NamedColors) {
    if (value == name) value = code;  // "red" becomes "#F0544F"
  }
  const std::optional<Color> color = ParseColor(value);
  if (!color) return std::nullopt;
  return Color32::Of(*color);
}

// Reads the size in a tag such as <size=150%>, and returns how much larger the text becomes: 1.5 for "150%". If the
// text has the size 40, "60" gives 1.5 too.
std::optional<float> ReadScale(std::string_view value, float textSize) {
  constexpr float largestScale = 10;
  const bool isPercent = value.ends_with('%');
  if (isPercent) value.remove_suffix(1);

  float number = 0;
  const char* const end = value.data() + value.size();
  const bool isNumber = std::from_chars(value.data(), end, number).ptr == end;  // not "12abc"
  const float scale = isPercent ? number / 100 : number / textSize;
  if (isNumber && scale > 0) return std::min(scale, largestScale);
  return std::nullopt;
}

// Finds the picture for a tag such as <sprite name="coin">: an emoji, a shape, or a sprite that has the label "Icons"
// in the content.
Sprite* FindIcon(std::string_view name) {
  if (Sprite* const emojiOrShape = Sprite::Named(name)) return emojiOrShape;

  // Players can write tags too, and must not be able to load any file.
  const bool isIcon = Assets::Exists() && std::ranges::count(Assets::Current().Labelled("Icons"), name) > 0;
  if (!isIcon) return nullptr;
  return dynamic_cast<Sprite*>(Assets::Current().LoadForGood(name, &Class::Of<Sprite>()));
}

// Also changes letters such as "é", whatever language the system has.
std::string ChangeCase(std::string_view text, bool isUpper) {
  static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  if (!unicode) return std::string(text);  // the system can't do it

  std::string changed;
  while (!text.empty()) {
    const wint_t character = Framework::TakeCharacter(text);
    Framework::AppendCharacter(changed, isUpper ? towupper_l(character, unicode) : towlower_l(character, unicode));
  }
  return changed;
}

std::string_view WithoutQuotes(std::string_view text) {
  const bool isQuoted = text.size() >= 2 && text.front() == '"' && text.back() == '"';
  return isQuoted ? text.substr(1, text.size() - 2) : text;
}

// Returns true for spaces, tabs, new lines, and other characters that are never seen.
bool IsBlank(char character) {
  return static_cast<unsigned char>(character) <= ' ';
}

}  // namespace

// Splits a text into the pieces of a paragraph.
class Paragraph::Shaper {
 public:
  Shaper(Paragraph& paragraph, std::string_view text, Font& font, const Options& options)
      : _paragraph(paragraph), _text(text), _font(font), _options(options) {
    _look.IsItalic = options.Style & FontStyle::Italic;
    _look.Scale = 1;
  }

  // Goes through the text, and adds a piece for each letter, icon and blank.
  void Run() {
    while (_position < _text.size()) {
      const char next = _text[_position];
      if (next == '<' && _options.HasTags) {
        const bool isTag = TakeTag();
        if (isTag) continue;  // otherwise, the "<" begins a word like any other character
      }
      if (IsBlank(next)) {
        TakeBlank();
      } else {
        TakeWord();
      }
    }
  }

 private:
  // Adds a letter, an icon or a blank, in the colour and size that the tags before it have set. `byteInWord` says where
  // in the current word it begins.
  Piece& Add(Kind kind, float advance, std::size_t byteInWord = 0) {
    Piece& piece = _paragraph._pieces.emplace_back(_look);
    piece.Is = kind;
    piece.ByteInText = static_cast<std::uint32_t>(_position + byteInWord);
    piece.Advance = advance;
    return piece;
  }

  // Control characters other than these three are left out, because they have no width.
  void TakeBlank() {
    constexpr float widthOfSpace = 0.24f, widthOfTab = 1;
    const char blank = _text[_position];
    if (blank == '\n') Add(Kind::Break, 0);
    if (blank == ' ') Add(Kind::Blank, widthOfSpace * _look.Scale);
    if (blank == '\t') Add(Kind::Blank, widthOfTab * _look.Scale);
    ++_position;
  }

  // A word ends before the next blank or tag. Letters and emoji have different fonts, so a word also ends where one
  // changes to the other: "ok👍" counts as two words.
  void TakeWord() {
    std::string_view rest = _text.substr(_position);
    const bool isEmoji = BeginsWithEmoji(rest, /*followsEmoji=*/false);
    do {
      Framework::TakeCharacter(rest);
    } while (ContinuesWord(rest, isEmoji));

    const std::size_t length = _text.size() - rest.size() - _position;
    const std::string_view word = _text.substr(_position, length);
    if (isEmoji) {
      AddEmoji(word);
    } else {
      AddLetters(word);
    }
    _position += length;
  }

  bool ContinuesWord(std::string_view rest, bool isEmoji) const {
    if (rest.empty() || IsBlank(rest[0]) || rest[0] == '<') return false;
    return BeginsWithEmoji(rest, isEmoji) == isEmoji;
  }

  // `followsEmoji` says whether the character before the text is drawn as an emoji.
  bool BeginsWithEmoji(std::string_view text, bool followsEmoji) const {
    // ASCII characters are letters, digits and the like. They become emoji only if the character U+FE0F follows, as in
    // 1️⃣. This is checked first, because nearly all characters are ASCII, and the other checks take longer.
    constexpr std::string_view selector = "\uFE0F";
    const bool isAscii = static_cast<unsigned char>(text[0]) < 0x80;
    const bool mayHaveSelector = text.size() > 1 && text[1] == selector.front();
    if (isAscii && !mayHaveSelector) return false;

    // These three characters change the look of the character before them, so they belong to it.
    constexpr char32_t keyCap = 0x20E3;
    const char32_t character = Framework::TakeCharacter(text);
    if (character == Font::EmojiJoiner || character == Font::EmojiSelector || character == keyCap) return followsEmoji;

    // Some characters, such as ❤, exist both as a letter and as an emoji. They are shown as letters, unless the
    // character U+FE0F follows, which asks for the emoji.
    const bool hasSelector = text.starts_with(selector);
    if (_font.HasLetter(character) && !hasSelector) return false;
    return Font::Emoji().HasLetter(character);
  }

  void AddEmoji(std::string_view word) {
    for (const Font::Glyph& glyph : Font::Emoji().Shape(word)) {
      Piece& piece = Add(Kind::Emoji, IconWidth * _look.Scale, glyph.ByteInWord);
      piece.Id = glyph.Id;
    }
  }

  void AddLetters(std::string_view word) {
    const bool isUpper = _options.Style & FontStyle::UpperCase;
    const bool isLower = _options.Style & FontStyle::LowerCase;
    std::string changedWord;
    if (isUpper || isLower) {
      changedWord = ChangeCase(word, isUpper);
      word = changedWord;
    }

    // The font gives lengths for text of the normal size. Within <size=200%>, they are doubled.
    for (const Font::Glyph& glyph : _font.Shape(word)) {
      Piece& piece = Add(Kind::Letter, glyph.Advance * _look.Scale, glyph.ByteInWord);
      piece.Offset = glyph.Offset * _look.Scale;
      piece.Id = glyph.Id;
    }
  }

  // Does what a tag such as <b> asks for, and goes on behind it. Returns false if the "<" doesn't begin a tag, as in "a
  // < b". The "<" is then shown like any other character.
  bool TakeTag() {
    constexpr std::size_t longestTag = 80;  // otherwise, each "<" in a long text would be compared with all of the rest
    const std::size_t end = _text.substr(_position, longestTag).find('>');
    if (end == _text.npos) return false;

    const std::string_view content = _text.substr(_position + 1, end - 1);  // "b" for <b>
    if (!ApplyTag(content)) return false;
    _position += end + 1;
    return true;
  }

  // "i" makes the text italic from here on, and "/i" ends that.
  bool ApplyTag(std::string_view tag) {
    // Between <noparse> and </noparse>, tags are shown as they stand.
    if (_isVerbatim) {
      const bool isEnd = tag == "/noparse";
      if (isEnd) _isVerbatim = false;
      return isEnd;
    }

    if (tag == "noparse") {
      _isVerbatim = true;
    } else if (tag == "br") {
      Add(Kind::Break, 0);
    } else if (tag == "i") {
      _look.IsItalic = true;
    } else if (tag == "/i") {
      _look.IsItalic = _options.Style & FontStyle::Italic;  // the whole text may be italic
    } else if (tag == "/color") {
      EndTag(_colors);
    } else if (tag == "/size") {
      EndTag(_scales);
    } else if (tag == "b" || tag == "/b") {
      // Nothing to do: the font is always bold.
    } else {
      return ApplyTagWithValue(tag);
    }
    return true;
  }

  // Does what a tag with a value asks for, such as <color=red> or <sprite name="coin">.
  bool ApplyTagWithValue(std::string_view tag) {
    const std::size_t equals = tag.find('=');
    if (equals == tag.npos) return false;
    const std::string_view name = tag.substr(0, equals);
    const std::string_view value = WithoutQuotes(tag.substr(equals + 1));

    if (name == "color") return BeginTag(_colors, ReadColor(value));
    if (name == "size") return BeginTag(_scales, ReadScale(value, _options.Size));
    if (name == "sprite name" || name == "sprite") return AddSprite(value);
    return false;
  }

  // Tags may lie in each other, so `open` contains the values of all tags that haven't ended yet, and the last one
  // counts. After </color>, the text gets back the colour that it had before <color=...>.
  template <class T>
  bool BeginTag(std::vector<T>& open, std::optional<T> value) {
    if (!value) return false;
    open.push_back(*value);
    UpdateLook();
    return true;
  }
  template <class T>
  void EndTag(std::vector<T>& open) {
    if (!open.empty()) open.pop_back();
    UpdateLook();
  }
  void UpdateLook() {
    _look.HasColor = !_colors.empty();
    if (_look.HasColor) _look.Color = _colors.back();
    _look.Scale = _scales.empty() ? 1 : _scales.back();
  }

  bool AddSprite(std::string_view name) {
    Engine::Sprite* const sprite = FindIcon(name);
    if (!sprite) return false;

    const std::size_t index = _paragraph._sprites.size();
    _paragraph._sprites.emplace_back(sprite);
    Piece& piece = Add(Kind::Sprite, IconWidth * _look.Scale);
    piece.Id = static_cast<std::uint32_t>(index);
    return true;
  }

  Paragraph& _paragraph;
  const std::string_view _text;
  Font& _font;
  const Options& _options;
  std::size_t _position = 0;  // the byte of the text that is taken next
  Piece _look{};              // the colour, size and slant of the next piece
  std::vector<Color32> _colors;
  std::vector<float> _scales;
  bool _isVerbatim = false;  // within <noparse>
};

// Splits the text into letters and icons, and finds out how wide it is if no line is wrapped.
void Paragraph::Shape(std::string_view text, Font& font, const Options& options) {
  _pieces.clear();
  _sprites.clear();
  Shaper(*this, text, font, options).Run();

  constexpr float unlimited = std::numeric_limits<float>::infinity();
  _wrappedAt.reset();  // tells Wrap that the lines of the old text are out of date
  Wrap(unlimited);
  _fullWidth = _size.X;
}

void Paragraph::Wrap(float maxWidth) {
  if (_wrappedAt) {
    // The lines also stay as they are if the longest one fits into both the old and the new width.
    const bool isSameWidth = maxWidth == *_wrappedAt;
    const bool needsNoWrapping = maxWidth >= _fullWidth && *_wrappedAt >= _fullWidth;
    if (isSameWidth || needsNoWrapping) return;
  }
  _wrappedAt = maxWidth;
  _lines.clear();
  _size = {};
  _hasBrokenWord = false;

  const auto count = static_cast<std::uint32_t>(_pieces.size());
  std::uint32_t next = 0;  // the first piece of the next line
  while (next < count) {
    const Line line = LineFrom(next, maxWidth);
    AddLine(line);
    next = line.End;
    if (next == count) break;

    // A line ends at a break or after a blank. Only a single word that is too long for a line is broken.
    const bool endsAtBreak = _pieces[next].Is == Kind::Break;
    if (endsAtBreak) {
      ++next;  // the break itself belongs to no line
    } else if (_pieces[next - 1].Is != Kind::Blank) {
      _hasBrokenWord = true;
    }
  }

  const bool endsWithBreak = count > 0 && _pieces.back().Is == Kind::Break;
  if (endsWithBreak) AddLine({.First = count, .End = count, .Width = 0, .Scale = 1});
}

// Returns the longest line that begins with this piece and is at most this wide. If possible, it ends after a whole
// word: if "one two three" is a little too wide, the line is "one two ". A single word that is too wide is broken.
//
// The line has at least one letter, even if this is too wide. Otherwise, the text would never come to its end.
Paragraph::Line Paragraph::LineFrom(std::uint32_t first, float maxWidth) const {
  constexpr float tolerance = 0.001f;  // for rounding errors
  Line line{.First = first, .End = first, .Width = 0, .Scale = _pieces[first].Scale};
  std::optional<Line> wholeWords;  // the line as it was after its last blank
  float end = 0;                   // how far the pieces reach, with all blanks
  while (line.End < _pieces.size() && _pieces[line.End].Is != Kind::Break) {
    const Piece& piece = _pieces[line.End];
    end += piece.Advance;
    if (piece.Is == Kind::Blank) {
      ++line.End;
      if (line.Width > 0) wholeWords = line;
      continue;  // the width stays, for blanks at the end of a line don't count
    }

    const bool isFull = end > maxWidth + tolerance && line.Width > 0;
    if (isFull) return wholeWords.value_or(line);
    line.Width = end;
    line.Scale = std::max(line.Scale, piece.Scale);
    ++line.End;
  }
  return line;
}

void Paragraph::AddLine(const Line& line) {
  _lines.push_back(line);
  _size.X = std::max(_size.X, line.Width);
  _size.Y += line.Scale * LineHeight;
}

// Makes the lines about equally long.
void Paragraph::Balance() {
  const std::size_t lineCount = _lines.size();
  if (lineCount < 2 || _hasBrokenWord) return;  // there is nothing to balance, or the lines are too short already

  // Looks for the smallest width at which the text doesn't need more lines than now. Six steps are exact enough.
  constexpr int steps = 6;
  float tooNarrow = 0, wideEnough = _size.X;
  for (int i = 0; i < steps; ++i) {
    const float middle = (tooNarrow + wideEnough) / 2;
    Wrap(middle);
    const bool fits = _lines.size() <= lineCount && !_hasBrokenWord;
    if (fits) {
      wideEnough = middle;
    } else {
      tooNarrow = middle;
    }
  }
  Wrap(wideEnough);
}

}  // namespace Engine
