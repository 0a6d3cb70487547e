#include "Engine/Text/Font.h"

#include <fmt/format.h>
#include <ft2build.h>
#include <hb.h>
#include FT_FREETYPE_H
#include FT_STROKER_H

#include "Engine/Log/Log.h"
#include "Engine/Text/Atlas.h"

namespace Engine {
namespace {

const Register<Font> classes;

constexpr std::size_t MostShapedWords = 20000;
constexpr char32_t CurvedApostrophe = U'’';

FT_Library FreeType() {
  static FT_Library library = nullptr;
  if (!library) FT_Init_FreeType(&library);
  return library;
}

template <auto Free>
struct FreedBy {
  void operator()(auto* owned) const { Free(owned); }
};
template <class T, auto Free>
using Owned = std::unique_ptr<T, FreedBy<Free>>;

// FreeType gives the colours of emoji multiplied by their alpha: half transparent red has the red 128 and the alpha
// 128. The atlas needs the red 255 and the alpha 128.
std::uint8_t ToPlainColor(int multiplied, int alpha) {
  // Even an invisible pixel has a colour. When an emoji is scaled, its edge is mixed with the pixels beside it, and
  // gets a little of this colour.
  constexpr std::uint8_t grey = 96;
  if (alpha == 0) return grey;
  return static_cast<std::uint8_t>(std::min(multiplied * 255 / alpha, 255));
}

// A part of a picture, in pixels. `Right` and `Bottom` are the first column and row that lie outside it.
struct PixelArea {
  int Left, Top, Right, Bottom;
};

// Writes one pixel of an emoji that is made smaller: the average of the old pixels in `part`.
void WriteAverage(const FT_Bitmap& emoji, const PixelArea& part, std::uint8_t* pixel) {
  int blue = 0, green = 0, red = 0, alpha = 0;
  for (int y = part.Top; y < part.Bottom; ++y) {
    const unsigned char* source = emoji.buffer + y * emoji.pitch + part.Left * 4;
    for (int x = part.Left; x < part.Right; ++x) {
      blue += source[0];
      green += source[1];
      red += source[2];
      alpha += source[3];
      source += 4;
    }
  }

  const int pixelCount = (part.Bottom - part.Top) * (part.Right - part.Left);
  // These are sums of all pixels, but only their ratio to the alpha counts.
  pixel[0] = ToPlainColor(red, alpha);
  pixel[1] = ToPlainColor(green, alpha);
  pixel[2] = ToPlainColor(blue, alpha);
  pixel[3] = static_cast<std::uint8_t>(alpha / pixelCount);
}

// Each new pixel gets the average colour of the old pixels at its place: of 4 x 4 pixels if the emoji shrinks from 128
// to 32.
void WriteShrunk(const FT_Bitmap& emoji, const Atlas::Room& room, IntVector2 newSize) {
  const auto width = static_cast<int>(emoji.width), height = static_cast<int>(emoji.rows);
  for (int y = 0; y < newSize.Y; ++y) {
    for (int x = 0; x < newSize.X; ++x) {
      PixelArea covered{.Left = x * width / newSize.X,
                        .Top = y * height / newSize.Y,
                        .Right = (x + 1) * width / newSize.X,
                        .Bottom = (y + 1) * height / newSize.Y};
      // If the emoji doesn't get smaller but larger, each new pixel still needs at least one old one.
      covered.Right = std::max(covered.Right, covered.Left + 1);
      covered.Bottom = std::max(covered.Bottom, covered.Top + 1);
      WriteAverage(emoji, covered, room.Pixel(x, y));
    }
  }
}

using OwnedGlyph = Owned<FT_GlyphRec, FT_Done_Glyph>;

// If FreeType can't make the outline, the letter keeps its shape.
void ReplaceByOutline(FT_Glyph& glyph, int width) {
  FT_Stroker stroker = nullptr;
  if (FT_Stroker_New(FreeType(), &stroker) != FT_Err_Ok) return;
  constexpr int unitsPerPixel = 64;
  FT_Stroker_Set(stroker, width * unitsPerPixel, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
  FT_Glyph_Stroke(&glyph, stroker, /*destroy=*/true);
  FT_Stroker_Done(stroker);
}

// Draws a letter or, if `outline` is above 0, only its outline.
OwnedGlyph Render(FT_Face face, std::uint32_t id, int size, int outline) {
  if (!face || FT_Set_Pixel_Sizes(face, 0, static_cast<FT_UInt>(size)) != FT_Err_Ok) return nullptr;
  if (FT_Load_Glyph(face, id, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != FT_Err_Ok) return nullptr;
  FT_Glyph glyph = nullptr;
  if (FT_Get_Glyph(face->glyph, &glyph) != FT_Err_Ok) return nullptr;
  if (outline > 0) ReplaceByOutline(glyph, outline);

  // FT_Glyph_To_Bitmap replaces the letter's shape by its picture. If this fails, `glyph` is still the shape. In both
  // cases, `picture` owns `glyph` from here on, and frees it if it isn't returned.
  const FT_Error error = FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, /*destroy=*/true);
  OwnedGlyph picture(glyph);
  if (error != FT_Err_Ok) return nullptr;
  return picture;
}

// The letter is white in the atlas, so that it can be shown in any colour, and its alpha says how much of each pixel it
// covers. Returns a region without a texture if there is nothing to see, as for a blank, or if the picture is too
// large.
TextureRegion CopyToAtlas(const FT_Bitmap& letter) {
  const auto width = static_cast<int>(letter.width), height = static_cast<int>(letter.rows);
  // There is an empty pixel on each side. If the letter doesn't lie exactly on the pixels of the screen, its edge fades
  // out there.
  const IntVector2 sizeWithRim{width + 2, height + 2};
  const bool isTooLarge = std::max(sizeWithRim.X, sizeWithRim.Y) > Atlas::LargestSize;
  if (width == 0 || height == 0 || isTooLarge) return {};

  const Atlas::Room room = Atlas::Take(sizeWithRim);
  constexpr int alpha = 3;  // the last of a pixel's four bytes; an empty atlas is white already, but transparent
  for (int y = 0; y < height; ++y) {
    const unsigned char* const row = letter.buffer + y * letter.pitch;
    for (int x = 0; x < width; ++x) room.Pixel(x + 1, y + 1)[alpha] = row[x];
  }
  return room.Region;
}

// Returns the coloured picture of an emoji, in the only size that the font has. The result is valid until the next
// call.
const FT_Bitmap* RenderEmoji(FT_Face face, std::uint32_t id) {
  constexpr int onlySize = 0;
  if (!face || FT_Select_Size(face, onlySize) != FT_Err_Ok) return nullptr;
  if (FT_Load_Glyph(face, id, FT_LOAD_COLOR) != FT_Err_Ok) return nullptr;

  const FT_Bitmap& picture = face->glyph->bitmap;
  const bool isColored = picture.pixel_mode == FT_PIXEL_MODE_BGRA;
  const bool isEmpty = picture.width == 0 || picture.rows == 0;
  return isColored && !isEmpty ? &picture : nullptr;
}

Font::Picture& PictureIn(Font::PictureSet& set, std::uint32_t glyph) {
  if (set.Pictures.size() <= glyph) set.Pictures.resize(glyph + 1);
  return set.Pictures[glyph];
}

// Replaces the straight apostrophes of keyboards by curved ones: "don't" becomes "don’t". An apostrophe at the start of
// a word may be an opening quote, so it isn't changed.
void CurveApostrophes(hb_buffer_t* word) {
  unsigned length = 0;
  hb_glyph_info_t* const characters = hb_buffer_get_glyph_infos(word, &length);
  for (unsigned i = 1; i < length; ++i) {
    if (characters[i].codepoint == U'\'') characters[i].codepoint = CurvedApostrophe;
  }
}

}  // namespace

// The font's file, opened by two libraries: HarfBuzz chooses and places the glyphs of a word, and FreeType draws them.
// FreeType only opens it when the first glyph is drawn, since many runs of the program draw nothing.
struct Font::Faces {
  Owned<hb_blob_t, hb_blob_destroy> Blob;
  Owned<hb_font_t, hb_font_destroy> Shaper;
  Owned<FT_FaceRec, FT_Done_Face> Face;
  float PerUnit = 0;  // turns the font's own units into shares of its size
  unsigned GlyphCount = 0;

  // `blob` contains the bytes of the font's file.
  void Open(hb_blob_t* blob) {
    Blob.reset(blob);
    const Owned<hb_face_t, hb_face_destroy> face(hb_face_create(blob, 0));
    Shaper.reset(hb_font_create(face.get()));
    const unsigned unitsPerSize = hb_face_get_upem(face.get());  // for many fonts, 1000
    PerUnit = 1.f / static_cast<float>(unitsPerSize);
    GlyphCount = hb_face_get_glyph_count(face.get());
  }

  // The first call opens the font for FreeType, which draws its glyphs.
  FT_Face ForDrawing() {
    if (Face) return Face.get();
    if (GlyphCount == 0) return nullptr;  // the file is missing or broken, so there is nothing to open

    unsigned size = 0;
    const char* const bytes = hb_blob_get_data(Blob.get(), &size);
    FT_Face opened = nullptr;
    const FT_Error error = FT_New_Memory_Face(FreeType(), reinterpret_cast<const FT_Byte*>(bytes), size, 0, &opened);
    if (error == FT_Err_Ok) Face.reset(opened);
    return Face.get();
  }

  // HarfBuzz gives lengths in the font's own units, and a Glyph has them relative to the size of the text.
  Glyph ToGlyph(const hb_glyph_info_t& info, const hb_glyph_position_t& position) const {
    const auto toShareOfSize = [&](hb_position_t units) { return static_cast<float>(units) * PerUnit; };
    // A damaged font may name glyphs that it doesn't have. They are shown as glyph 0, the sign for a missing character.
    const bool exists = info.codepoint < GlyphCount;
    return {.Id = exists ? info.codepoint : 0,
            .ByteInWord = info.cluster,
            .Advance = toShareOfSize(position.x_advance),
            .Offset = {toShareOfSize(position.x_offset), toShareOfSize(position.y_offset)}};
  }
};

Font::Font() : _faces(std::make_unique<Faces>()) {
  _faces->Open(hb_blob_get_empty());
}

Font::~Font() = default;

// If the file can't be read, the font has no characters.
Font& Font::OfSystem(const char* path) {
  Font& font = *new Font;  // stays until the program ends
  font._faces->Open(hb_blob_create_from_file(path));
  const bool isReadable = font._faces->GlyphCount > 0;
  if (!isReadable) Log::Error(fmt::format("{} can't be read as a Font.", path));
  return font;
}

Font& Font::Default() {
  static Font& font = OfSystem("/usr/share/fonts/truetype/manrope/Manrope-ExtraBold.ttf");
  return font;
}

Font& Font::Emoji() {
  static Font& font = OfSystem("/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf");
  return font;
}

bool Font::ReadBytes(std::string_view bytes) {
  _faces->Open(
      hb_blob_create(bytes.data(), static_cast<unsigned>(bytes.size()), HB_MEMORY_MODE_DUPLICATE, nullptr, nullptr));
  return _faces->ForDrawing() != nullptr;
}

bool Font::HasCharacter(char32_t character, bool) const {
  if (character == EmojiJoiner || character == EmojiSelector) return true;
  return HasLetter(character) || Emoji().HasLetter(character);
}

bool Font::HasLetter(char32_t character) const {
  hb_codepoint_t glyph = 0;
  return character != 0 && hb_font_get_nominal_glyph(_faces->Shaper.get(), character, &glyph);
}

// HarfBuzz chooses the glyphs: in some fonts, "fi" is a single one.
void Font::ShapeWithHarfBuzz(std::string_view word, std::vector<Glyph>& glyphs) const {
  static hb_buffer_t* const buffer = hb_buffer_create();  // used for all words, since making one takes time
  const int length = static_cast<int>(word.size());
  hb_buffer_clear_contents(buffer);
  hb_buffer_set_flags(buffer, HB_BUFFER_FLAG_REMOVE_DEFAULT_IGNORABLES);  // leaves out characters that are never seen
  hb_buffer_add_utf8(buffer, word.data(), length, 0, length);
  hb_buffer_guess_segment_properties(buffer);  // the script, and whether it runs from right to left
  if (HasLetter(CurvedApostrophe)) CurveApostrophes(buffer);

  // Until now, the buffer contains the characters of the word. hb_shape replaces them by glyphs.
  hb_shape(_faces->Shaper.get(), buffer, nullptr, 0);

  unsigned count = 0;
  const hb_glyph_info_t* const infos = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* const positions = hb_buffer_get_glyph_positions(buffer, nullptr);
  for (unsigned i = 0; i < count; ++i) glyphs.push_back(_faces->ToGlyph(infos[i], positions[i]));
}

// Puts the glyphs of a number or a time such as "12:30" into _number. Returns false for any other word.
//
// Counters and timers show new numbers all the time, and HarfBuzz would take long to choose and place the glyphs of
// each. But the distance from a "1" to a "2" is the same in all numbers. So HarfBuzz is only asked once for each pair
// of characters: "120" is put together from the "1" of "12", the "2" of "20", and a "0" at the end.
bool Font::ShapeNumber(std::string_view word) {
  const bool isNumber = word.find_first_not_of(NumberCharacters) == word.npos;
  if (!isNumber) return false;

  _number.clear();
  for (std::size_t i = 0; i < word.size(); ++i) {
    const std::string_view pair = word.substr(i, 2);  // only one character at the end of the word
    const Glyph* const glyph = FirstOfPair(pair);
    if (!glyph) return false;
    _number.push_back(*glyph);
    _number.back().ByteInWord = static_cast<std::uint32_t>(i);
  }
  return true;
}

// Returns how the first character of a pair is shown. For "12", this is the glyph of the "1", with the distance from
// there to the "2" as its Advance. At the end of a number, `pair` is only one character.
const Font::Glyph* Font::FirstOfPair(std::string_view pair) {
  constexpr std::size_t endOfNumber = NumberCharacters.size();
  const std::size_t first = NumberCharacters.find(pair[0]);
  const std::size_t second = pair.size() == 2 ? NumberCharacters.find(pair[1]) : endOfNumber;
  Glyph& known = _numberPairs[first][second];
  const bool isKnown = known.Advance != 0;
  if (isKnown) return &known;

  std::vector<Glyph> shaped;
  ShapeWithHarfBuzz(pair, shaped);
  // Some fonts may draw two characters as one glyph. A number can't be put together from pairs then.
  if (shaped.size() != pair.size()) return nullptr;
  known = shaped.front();
  return &known;
}

// HarfBuzz takes long to choose and place the glyphs of a word, so they are remembered for the next time. But a
// countdown shows a new number each time. So ShapeNumber puts numbers together from the glyphs of their digits.
std::span<const Font::Glyph> Font::Shape(std::string_view word) {
  if (ShapeNumber(word)) return _number;
  const auto known = _shapedWords.find(word);
  if (known != _shapedWords.end()) return known->second;

  // Words that were shown only once would fill the memory.
  if (_shapedWords.size() == MostShapedWords) _shapedWords.clear();
  std::vector<Glyph>& glyphs = _shapedWords[std::string(word)];
  ShapeWithHarfBuzz(word, glyphs);
  return glyphs;
}

Font::PictureSet& Font::PicturesOfSize(int size, int outline) {
  // The pictures are in the atlas. If it was emptied since the last call, they have to be drawn again.
  if (_atlasGeneration != Atlas::Generation()) {
    _atlasGeneration = Atlas::Generation();
    _pictureSets.clear();
  }
  PictureSet& set = _pictureSets[{size, outline}];  // empty if no letter has been drawn like this yet
  set.Size = size;
  set.Outline = outline;
  return set;
}

const Font::Picture& Font::Draw(std::uint32_t id, PictureSet& set) {
  Picture& picture = PictureIn(set, id);
  picture.IsDrawn = true;  // even if there is nothing to see, so that it isn't tried again
  const OwnedGlyph glyph = Render(_faces->ForDrawing(), id, set.Size, set.Outline);
  if (!glyph) return picture;
  const auto& rendered = *reinterpret_cast<FT_BitmapGlyph>(glyph.get());  // Render returns only glyphs of this type
  picture.Region = CopyToAtlas(rendered.bitmap);

  // FreeType says where the upper left corner of the letter is, in pixels from the place on the baseline where the
  // letter begins. In the atlas, there is one more empty pixel on each side.
  const int left = rendered.left - 1, right = rendered.left + static_cast<int>(rendered.bitmap.width) + 1;
  const int top = rendered.top + 1, bottom = rendered.top - static_cast<int>(rendered.bitmap.rows) - 1;
  const auto toShareOfSize = [&](int x, int y) {
    return Vector2{static_cast<float>(x), static_cast<float>(y)} / static_cast<float>(set.Size);
  };
  picture.Box = {toShareOfSize(left, bottom), toShareOfSize(right, top)};
  return picture;
}

// Returns the picture of an emoji that is shown `pixels` high. There are only three sizes, so that an emoji that grows
// or shrinks on the screen isn't drawn again for each frame.
TextureRegion Font::EmojiRegion(std::uint32_t glyph, float pixels) {
  int height = 32;
  if (pixels > 32) height = 64;
  if (pixels > 64) height = 128;
  Picture& picture = PictureIn(PicturesOfSize(height, /*outline=*/0), glyph);
  if (picture.IsDrawn) return picture.Region;

  picture.IsDrawn = true;  // even if it can't be drawn, so that it isn't tried again
  const FT_Bitmap* const emoji = RenderEmoji(_faces->ForDrawing(), glyph);
  if (!emoji) return {};
  const float width = static_cast<float>(height) * EmojiSize.X / EmojiSize.Y;
  const IntVector2 size{static_cast<int>(width), height};
  const Atlas::Room room = Atlas::Take(size);
  WriteShrunk(*emoji, room, size);
  picture.Region = room.Region;
  return picture.Region;
}

}  // namespace Engine
