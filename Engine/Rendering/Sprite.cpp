#include "Engine/Rendering/Sprite.h"

#include <fmt/format.h>

#include <charconv>
#include <map>
#include <tuple>

#include "Engine/Log/Log.h"
#include "Engine/Text/Atlas.h"
#include "Engine/Text/Font.h"
#include "Orvane.Framework/Text/Utf8.h"

namespace Engine {

namespace {

const Register<Texture, Sprite> classes;

constexpr float LargestRadius = 128;

// Returns how far a point is from a box with round corners that begins at (0, 0), or less than 0 if it is inside.
float OutsideBox(Vector2 point, Vector2 size, float radius) {
  // `x` and `y` say how far the point is beyond the place where the nearest corner begins to be round. If both are
  // above 0, the point is in this corner, so its distance from the middle of the corner's circle counts.
  const float x = std::abs(point.X - size.X / 2) - size.X / 2 + radius;
  const float y = std::abs(point.Y - size.Y / 2) - size.Y / 2 + radius;
  return (x > 0 && y > 0 ? std::sqrt(x * x + y * y) : std::max(x, y)) - radius;
}

}  // namespace

void Sprite::DeclareFields(Framework::Fields<Sprite> fields) {
  fields("Of", &Sprite::_original);  // another sprite, whose picture this one shows
  fields("Size", &Sprite::Size);
  fields("PixelsPerUnit", &Sprite::PixelsPerUnit);
  fields("Border", &Sprite::Border);
  fields("Texture", &Sprite::_texture);
}

// If content doesn't say the sprite's size or border, takes them from its picture.
void Sprite::OnLoaded() {
  // A sprite can show the picture of another one, which may again show that of a third one. If this leads back to the
  // first sprite, the search for the picture would never end.
  for (const Sprite* each = _original.Get(); each; each = each->_original.Get()) {
    if (each != this) continue;
    _original = nullptr;
    return Log::Error(fmt::format("The sprite \"{}\" is made of itself.", Name()));
  }

  if (_texture && Size == Vector2{}) Size = Of(*_texture)->Size;  // that of a sprite that shows the whole texture
  if (_original && Size == Vector2{}) Size = _original->Size;
  if (_original && Border == Sides{}) Border = _original->Border;
}

Sprite* Sprite::Named(std::string_view name) {
  // The map is never destroyed. A sprite that is destroyed removes itself from the list of all entities, but at the end
  // of the program, this list may no longer exist.
  static auto& named = *new std::map<std::string, std::unique_ptr<Sprite>, std::less<>>;
  const auto known = named.find(name);
  if (known != named.end()) return known->second.get();

  auto sprite = std::make_unique<Sprite>();
  if (!sprite->ReadText(name)) return nullptr;  // it is neither an emoji nor a shape
  sprite->SetName(std::string(name));
  return named.emplace(name, std::move(sprite)).first->second.get();
}

std::unique_ptr<Sprite> Sprite::Of(Engine::Texture& texture) {
  auto sprite = std::make_unique<Sprite>();
  sprite->_texture = texture;
  sprite->Size = {static_cast<float>(texture.Size.X), static_cast<float>(texture.Size.Y)};
  return sprite;
}

// Makes this sprite show an emoji, or a shape such as "box:24".
bool Sprite::ReadText(std::string_view name) {
  const bool isAscii = std::ranges::all_of(name, [](unsigned char c) { return c < 0x80; });
  return isAscii ? ReadShape(name) : ReadEmoji(name);
}

bool Sprite::Read(std::string_view file, int largestSide) {
  auto texture = std::make_unique<Engine::Texture>();
  if (!texture->Read(file, largestSide)) return false;
  Size = {static_cast<float>(texture->Size.X), static_cast<float>(texture->Size.Y)};
  _texture = *texture;
  _ownTexture = std::move(texture);  // keeps it in memory, because _texture only refers to it
  return true;
}

TextureRegion Sprite::Region(float magnification) const {
  if (_original) {
    // This sprite shows the picture of another sprite. If the other one is only half as high, it has to be drawn with
    // twice the magnification to be as sharp.
    const float magnificationOfOther =
        _original->Size.Y > 0 ? magnification * Size.Y / _original->Size.Y : magnification;
    return _original->Region(magnificationOfOther);
  }
  if (_kind == Kind::Emoji) return Font::Emoji().EmojiRegion(_glyph, Size.Y * magnification);
  if (_kind == Kind::Box) return BoxRegion(magnification);
  if (_texture) _texture->Prepare();  // some textures are drawn only now
  return {_texture.Get()};
}

bool Sprite::ReadEmoji(std::string_view name) {
  if (!Framework::IsValidUtf8(name)) return false;
  const auto glyphs = Font::Emoji().Shape(name);
  const bool isOneEmoji = glyphs.size() == 1 && glyphs.front().Id != 0;  // 0 means that the font doesn't have it
  if (!isOneEmoji) return false;
  _kind = Kind::Emoji;
  _glyph = glyphs.front().Id;
  Size = Font::EmojiSize;
  return true;
}

// Makes this sprite show a shape such as "box:24:8". The first number is the radius of the corners. The second is the
// height of the darker edge or, for a ring, the thickness of the line.
bool Sprite::ReadShape(std::string_view name) {
  const std::string_view shape = name.substr(0, name.find(':'));
  const bool isCircle = name == "circle";  // which has no numbers
  if (shape != "box" && shape != "ring" && shape != "hole" && !isCircle) return false;

  // Reads up to two numbers, each behind a colon.
  float numbers[2] = {0, shape == "ring" ? 4.f : 0};
  const char *next = name.data() + shape.size(), *const end = name.data() + name.size();
  for (float& number : numbers) {
    if (next == end || *next != ':') break;
    const auto read = std::from_chars(next + 1, end, number);
    if (read.ec != std::errc() || !(number >= 0)) return false;
    number = std::min(number, LargestRadius);
    next = read.ptr;
  }
  if (next != end) return false;

  _kind = Kind::Box;
  if (isCircle) {
    // A circle is a box with corners so large that no straight side is left.
    _radius = 64;
    Size = {128, 128};
    return true;
  }
  _radius = numbers[0];
  _isHole = shape == "hole";
  if (shape == "ring") {
    _ring = numbers[1];
  } else {
    _edge = numbers[1];
  }

  // The picture consists of the corners, the darker edge and a small piece between them. An image stretches this piece
  // to the size that it needs, but never the Border around it. A plain "box" is white all over, so it needs no Border.
  constexpr float stretchedPiece = 8, smallestCorner = 2;
  const bool isPlain = numbers[0] + numbers[1] == 0;
  const float corner = isPlain ? 0 : std::max({_radius, _ring, smallestCorner});
  Border = {corner, corner, corner, corner + _edge};
  Size = {2 * corner + stretchedPiece, 2 * corner + _edge + stretchedPiece};
  return true;
}

// Draws a box, a ring or a hole with `scale` pixels for each unit, and returns where in the atlas its picture is.
TextureRegion Sprite::DrawBox(float scale) const {
  const auto pixels = [&](float units) { return std::max(static_cast<int>(std::round(units * scale)), 1); };
  const IntVector2 size{pixels(Size.X), pixels(Size.Y)};
  const Vector2 step{Size.X / static_cast<float>(size.X), Size.Y / static_cast<float>(size.Y)};  // units per pixel

  // The edge of a picture may look a little transparent. Around a hole, this would be seen as a thin line, because the
  // same colour goes on beside the picture. So a hole is drawn one pixel larger on each side than it is shown.
  const int rim = _isHole ? 1 : 0;
  const Atlas::Room room = Atlas::Take({size.X + 2 * rim, size.Y + 2 * rim});
  for (int y = 0; y < size.Y + 2 * rim; ++y) {
    for (int x = 0; x < size.X + 2 * rim; ++x) {
      const Vector2 middleOfPixel{static_cast<float>(x - rim) + 0.5f, static_cast<float>(y - rim) + 0.5f};
      const ShapePixel look = ShapePixelAt(step * middleOfPixel, scale);
      constexpr float dark = 178, white = 255;
      std::uint8_t* const pixel = room.Pixel(x, y);
      pixel[0] = pixel[1] = pixel[2] = static_cast<std::uint8_t>(Lerp(dark, white, look.Brightness));
      pixel[3] = static_cast<std::uint8_t>(look.Alpha * 255 + 0.5f);
    }
  }
  const float cut = static_cast<float>(rim) / Atlas::PageSize;
  return {room.Region.Texture, room.Region.TopLeft + Vector2{cut, cut}, room.Region.BottomRight - Vector2{cut, cut}};
}

// Returns how a box, a ring or a hole looks at this point, if it is drawn with `scale` pixels for each unit.
Sprite::ShapePixel Sprite::ShapePixelAt(Vector2 point, float scale) const {
  // Returns how much of a pixel is covered by a shape, from 0 to 1. `outside` is how far the middle of the pixel lies
  // outside the shape. At the edge of the shape, this gives values in between, which makes the edge smooth.
  const auto covered = [&](float outside) { return std::clamp(0.5f - outside * scale, 0.f, 1.f); };

  // A ring is a box without its middle. A hole is the opposite of a box: only what lies outside the box is filled.
  const float outside = OutsideBox(point, Size, _radius);
  const float middle = _ring > 0 ? covered(outside + _ring) : 0;
  const float alpha = _isHole ? 1 - covered(outside) : covered(outside) - middle;

  // A thick button has a bright front, and below it a darker edge. The front has the same shape as the whole button,
  // but is less high. At the upper corners, which are as high as Border.Top, there is no edge. Without this check, the
  // pixels that the front covers only in part would look dark there.
  const bool mayBeEdge = _edge > 0 && point.Y > Border.Top;
  const float front = mayBeEdge ? covered(OutsideBox(point, Size - Vector2{0, _edge}, _radius)) : 1;
  return {.Brightness = front, .Alpha = alpha};
}

// The picture of a box, a ring or a hole is drawn when it is first needed in a size.
TextureRegion Sprite::BoxRegion(float magnification) const {
  const bool isPlain = _radius + _edge + _ring == 0;
  if (isPlain) return Atlas::White();

  // `drawn` says where in the atlas the pictures are. Its key needs no height, because ReadShape makes each picture by
  // exactly _edge higher than wide. When the atlas was emptied, the pictures have to be drawn again.
  static std::map<std::tuple<float, float, float, float, bool, float>, TextureRegion> drawn;
  static std::uint32_t generation = 0;
  if (generation != Atlas::Generation()) drawn.clear();
  generation = Atlas::Generation();

  // The scale is 0.25, 0.5, 1, 2 and so on: the first that is large enough. So a box that slowly grows on the screen
  // needs only a few pictures.
  constexpr float smallestScale = 0.25f, largestHeight = 512, tolerance = 0.01f;
  float scale = smallestScale;
  while (scale < magnification - tolerance && Size.Y * scale * 2 <= largestHeight) scale *= 2;
  TextureRegion& region = drawn[{Size.X, _radius, _edge, _ring, _isHole, scale}];
  if (!region.Texture) region = DrawBox(scale);
  return region;
}

}  // namespace Engine
