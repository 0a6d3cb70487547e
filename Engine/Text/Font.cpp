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

constexpr std::size_t MostWords = 20000;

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

// Each pixel is the mean of those that it covers. The font's are blue first, with alpha multiplied in.
void Reduce(const FT_Bitmap& from, const Atlas::Room& to, IntVector2 size) {
  const auto width = static_cast<int>(from.width), height = static_cast<int>(from.rows);
  for (int y = 0; y < size.Y; ++y) {
    const int top = y * height / size.Y, bottom = std::max((y + 1) * height / size.Y, top + 1);
    for (int x = 0; x < size.X; ++x) {
      const int left = x * width / size.X, right = std::max((x + 1) * width / size.X, left + 1);
      int sum[4] = {};
      for (int row = top; row < bottom; ++row) {
        const unsigned char* bytes = from.buffer + row * from.pitch;
        for (int i = left * 4; i < right * 4; ++i) sum[i & 3] += bytes[i];
      }
      std::uint8_t* const pixel = to.Pixel(x, y);
      for (int i = 0; i < 3; ++i)
        pixel[i] = static_cast<std::uint8_t>(sum[3] ? std::min(sum[2 - i] * 255 / sum[3], 255) : 96);
      pixel[3] = static_cast<std::uint8_t>(sum[3] / ((bottom - top) * (right - left)));
    }
  }
}

}  // namespace

// HarfBuzz measures; FreeType is opened when something is drawn.
struct Font::Faces {
  Owned<hb_blob_t, hb_blob_destroy> Blob;
  Owned<hb_font_t, hb_font_destroy> Shaper;
  Owned<FT_FaceRec, FT_Done_Face> Face;
  float PerUnit = 0;
  unsigned GlyphCount = 0;

  void Open(hb_blob_t* blob) {
    Blob.reset(blob);
    const Owned<hb_face_t, hb_face_destroy> face(hb_face_create(blob, 0));
    Shaper.reset(hb_font_create(face.get()));
    PerUnit = 1.f / static_cast<float>(hb_face_get_upem(face.get()));
    GlyphCount = hb_face_get_glyph_count(face.get());
  }
  FT_Face Drawn() {
    if (!Face && GlyphCount > 0) {
      unsigned size = 0;
      const char* const bytes = hb_blob_get_data(Blob.get(), &size);
      FT_Face face = nullptr;
      if (FT_New_Memory_Face(FreeType(), reinterpret_cast<const FT_Byte*>(bytes), size, 0, &face) == 0)
        Face.reset(face);
    }
    return Face.get();
  }
};

Font::Font() : _faces(std::make_unique<Faces>()) {
  _faces->Open(hb_blob_get_empty());
}

Font::~Font() = default;

Font& Font::OfSystem(const char* path) {
  Font& font = *new Font;  // for the run
  font._faces->Open(hb_blob_create_from_file(path));
  if (font._faces->GlyphCount == 0) Log::Error(fmt::format("{} can't be read as a Font.", path));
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
  return _faces->Drawn() != nullptr;
}

// The joiner and the selector of emoji say how others are drawn.
bool Font::HasCharacter(char32_t character, bool) const {
  return HasLetter(character) || Emoji().HasLetter(character) || character == 0x200D || character == 0xFE0F;
}

bool Font::HasLetter(char32_t character) const {
  hb_codepoint_t glyph = 0;
  return character != 0 && hb_font_get_nominal_glyph(_faces->Shaper.get(), character, &glyph);
}

void Font::ShapeAnew(std::string_view word, std::vector<Glyph>& glyphs) const {
  static hb_buffer_t* const buffer = hb_buffer_create();
  hb_buffer_clear_contents(buffer);
  hb_buffer_set_flags(buffer, HB_BUFFER_FLAG_REMOVE_DEFAULT_IGNORABLES);
  hb_buffer_add_utf8(buffer, word.data(), static_cast<int>(word.size()), 0, -1);
  hb_buffer_guess_segment_properties(buffer);
  // Keyboards write a straight apostrophe, which the font by itself curves beside some letters only.
  if (constexpr char32_t curved = U'’'; HasLetter(curved)) {
    unsigned length = 0;
    hb_glyph_info_t* const characters = hb_buffer_get_glyph_infos(buffer, &length);
    for (unsigned i = 1; i < length; ++i) {
      if (characters[i].codepoint == U'\'') characters[i].codepoint = curved;
    }
  }
  hb_shape(_faces->Shaper.get(), buffer, nullptr, 0);
  unsigned count = 0;
  const hb_glyph_info_t* const infos = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* const places = hb_buffer_get_glyph_positions(buffer, nullptr);
  const auto length = [&](hb_position_t units) { return static_cast<float>(units) * _faces->PerUnit; };
  for (unsigned i = 0; i < count; ++i) {
    // A damaged font may name glyphs that it doesn't have, and pictures are kept by these numbers.
    glyphs.push_back({infos[i].codepoint < _faces->GlyphCount ? infos[i].codepoint : 0,
                      infos[i].cluster,
                      length(places[i].x_advance),
                      {length(places[i].x_offset), length(places[i].y_offset)}});
  }
}

// Counters and timers make new words all the time. Theirs are put together from pairs of characters, each shaped once.
bool Font::ShapeNumber(std::string_view word) {
  constexpr std::size_t kinds = 13;
  const auto kindOf = [](char c) -> std::size_t {
    if (c >= '0' && c <= '9') return static_cast<std::size_t>(c - '0');
    return c == '.' ? 10 : c == ',' ? 11 : c == ':' ? 12 : kinds;
  };
  if (std::ranges::any_of(word, [&](char c) { return kindOf(c) == kinds; })) return false;
  _number.clear();
  for (std::size_t i = 0; i < word.size(); ++i) {
    Glyph& glyph = _numberPairs[kindOf(word[i]) * (kinds + 1) + (i + 1 < word.size() ? kindOf(word[i + 1]) : kinds)];
    if (glyph.Advance == 0) {
      std::vector<Glyph> pair;
      ShapeAnew(word.substr(i, 2), pair);
      if (pair.size() != word.substr(i, 2).size()) return false;
      glyph = pair.front();
    }
    _number.emplace_back(glyph).Byte = static_cast<std::uint32_t>(i);
  }
  return true;
}

std::span<const Font::Glyph> Font::Shape(std::string_view word) {
  if (ShapeNumber(word)) return _number;
  if (const auto known = _words.find(word); known != _words.end()) return known->second;
  if (_words.size() == MostWords) _words.clear();
  std::vector<Glyph>& glyphs = _words[std::string(word)];
  ShapeAnew(word, glyphs);
  return glyphs;
}

Font::Strike& Font::StrikeOf(int pixels, int outline) {
  if (std::exchange(_atlasGeneration, Atlas::Generation()) != Atlas::Generation()) _strikes.clear();
  return _strikes.try_emplace({pixels, outline}, Strike{pixels, outline, {}}).first->second;
}

const Font::Picture& Font::Draw(std::uint32_t id, Strike& strike) {
  if (strike.Pictures.size() <= id) strike.Pictures.resize(id + 1);
  Picture& picture = strike.Pictures[id];
  picture.IsDrawn = true;
  const FT_Face face = _faces->Drawn();
  FT_Glyph glyph = nullptr;
  if (!face || FT_Set_Pixel_Sizes(face, 0, static_cast<FT_UInt>(strike.Pixels)) ||
      FT_Load_Glyph(face, id, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) || FT_Get_Glyph(face->glyph, &glyph)) {
    return picture;
  }
  if (FT_Stroker stroker = nullptr; strike.Outline > 0 && FT_Stroker_New(FreeType(), &stroker) == 0) {
    FT_Stroker_Set(stroker, strike.Outline * 64, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    FT_Glyph_Stroke(&glyph, stroker, true);
    FT_Stroker_Done(stroker);
  }
  const bool isRendered = FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true) == 0;
  const Owned<FT_GlyphRec, FT_Done_Glyph> owned(glyph);
  if (!isRendered) return picture;

  const auto& rendered = *reinterpret_cast<FT_BitmapGlyph>(glyph);
  const auto width = static_cast<int>(rendered.bitmap.width), height = static_cast<int>(rendered.bitmap.rows);
  if (width == 0 || height == 0 || std::max(width, height) + 2 > Atlas::LargestSize) return picture;
  // An empty pixel all around lets the edges fade out wherever the quad lies.
  const Atlas::Room room = Atlas::Take({width + 2, height + 2});
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) room.Pixel(x + 1, y + 1)[3] = rendered.bitmap.buffer[y * rendered.bitmap.pitch + x];
  }
  const auto point = [&](int x, int y) {
    return Vector2{static_cast<float>(x), static_cast<float>(y)} / static_cast<float>(strike.Pixels);
  };
  picture.Region = room.Region;
  picture.Box = {point(rendered.left - 1, rendered.top - height - 1),
                 point(rendered.left + width + 1, rendered.top + 1)};
  return picture;
}

TextureRegion Font::EmojiRegion(std::uint32_t glyph, float pixels) {
  const int height = pixels > 64 ? 128 : pixels > 32 ? 64 : 32;
  Strike& strike = StrikeOf(height, 0);
  if (strike.Pictures.size() <= glyph) strike.Pictures.resize(glyph + 1);
  Picture& picture = strike.Pictures[glyph];
  if (std::exchange(picture.IsDrawn, true)) return picture.Region;
  const FT_Face face = _faces->Drawn();
  if (!face || FT_Select_Size(face, 0) || FT_Load_Glyph(face, glyph, FT_LOAD_COLOR)) return {};
  const FT_Bitmap& bitmap = face->glyph->bitmap;
  if (bitmap.pixel_mode != FT_PIXEL_MODE_BGRA || bitmap.width == 0 || bitmap.rows == 0) return {};
  const IntVector2 size{height * 136 / 128, height};
  const Atlas::Room room = Atlas::Take(size);
  Reduce(bitmap, room, size);
  return picture.Region = room.Region;
}

}  // namespace Engine
