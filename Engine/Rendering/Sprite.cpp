#include "Engine/Rendering/Sprite.h"

#include <fmt/format.h>
#include <stb/stb_image.h>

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

// How far a point lies outside a rounded box whose corner is the origin; negative inside.
float OutsideBox(Vector2 point, Vector2 size, float radius) {
  const float x = std::abs(point.X - size.X / 2) - size.X / 2 + radius;
  const float y = std::abs(point.Y - size.Y / 2) - size.Y / 2 + radius;
  return (x > 0 && y > 0 ? std::sqrt(x * x + y * y) : std::max(x, y)) - radius;
}

}  // namespace

bool Texture::ReadBytes(std::string_view bytes) {
  constexpr int largestSide = 8192;
  const auto* const data = reinterpret_cast<const stbi_uc*>(bytes.data());
  const int length = static_cast<int>(std::min<std::size_t>(bytes.size(), 1 << 30));
  IntVector2 size;
  const bool isKnownFormat = bytes.starts_with("\x89PNG") || bytes.starts_with("\xFF\xD8");
  if (!isKnownFormat || !stbi_info_from_memory(data, length, &size.X, &size.Y, nullptr)) return false;
  if (size.X > largestSide || size.Y > largestSide) return false;
  int channels = 0;
  const std::unique_ptr<stbi_uc, void (*)(void*)> pixels(
      stbi_load_from_memory(data, length, &size.X, &size.Y, &channels, 4), &stbi_image_free);
  if (!pixels) return false;
  Size = size;
  Pixels.assign(pixels.get(), pixels.get() + size.X * size.Y * 4);
  ++Version;
  return true;
}

void Sprite::DeclareFields(Framework::Fields<Sprite> fields) {
  fields("Of", &Sprite::_of);
  fields("Size", &Sprite::Size);
  fields("PixelsPerUnit", &Sprite::PixelsPerUnit);
  fields("Border", &Sprite::Border);
  fields("Texture", &Sprite::_texture);
}

void Sprite::OnLoaded() {
  for (const Sprite* each = _of.Get(); each; each = each->_of.Get()) {
    if (each != this) continue;
    _of = nullptr;
    return Log::Error(fmt::format("The sprite \"{}\" is made of itself.", Name()));
  }
  if (_texture && Size == Vector2{}) Size = Of(*_texture)->Size;
  if (_of && Size == Vector2{}) Size = _of->Size;
  if (_of && Border == Sides{}) Border = _of->Border;
}

Sprite* Sprite::Named(std::string_view name) {
  // Never destroyed: at the end of the program, the table of entities may be gone first.
  static auto& named = *new std::map<std::string, std::unique_ptr<Sprite>, std::less<>>;
  if (const auto known = named.find(name); known != named.end()) return known->second.get();
  auto sprite = std::make_unique<Sprite>();
  if (!sprite->ReadText(name)) return nullptr;
  sprite->SetName(std::string(name));
  return named.emplace(name, std::move(sprite)).first->second.get();
}

std::unique_ptr<Sprite> Sprite::Of(Engine::Texture& texture) {
  auto sprite = std::make_unique<Sprite>();
  sprite->_texture = texture;
  sprite->Size = {static_cast<float>(texture.Size.X), static_cast<float>(texture.Size.Y)};
  return sprite;
}

bool Sprite::ReadText(std::string_view name) {
  const bool isPlain = std::ranges::all_of(name, [](unsigned char c) { return c < 0x80; });
  return isPlain ? ReadShape(name) : ReadEmoji(name);
}

bool Sprite::ReadBytes(std::string_view bytes) {
  auto texture = std::make_unique<Engine::Texture>();
  if (!texture->ReadBytes(bytes)) return false;
  Size = {static_cast<float>(texture->Size.X), static_cast<float>(texture->Size.Y)};
  _texture = *texture;
  _ownTexture = std::move(texture);
  return true;
}

TextureRegion Sprite::Region(float magnification) const {
  if (_of) return _of->Region(_of->Size.Y > 0 ? magnification * Size.Y / _of->Size.Y : magnification);
  if (_kind == Kind::Emoji) return Font::Emoji().EmojiRegion(_glyph, Size.Y * magnification);
  if (_kind == Kind::Box) return BoxRegion(magnification);
  if (_texture) _texture->Prepare();
  return {_texture.Get()};
}

bool Sprite::ReadEmoji(std::string_view name) {
  if (!Framework::IsValidUtf8(name)) return false;
  const auto glyphs = Font::Emoji().Shape(name);
  if (glyphs.size() != 1 || glyphs.front().Id == 0) return false;
  _kind = Kind::Emoji;
  _glyph = glyphs.front().Id;
  Size = Font::EmojiSize;
  return true;
}

bool Sprite::ReadShape(std::string_view name) {
  const std::string_view shape = name.substr(0, name.find(':'));
  if (shape != "box" && shape != "ring" && shape != "hole" && name != "circle") return false;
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
  if (shape == "circle") {
    _radius = 64;
    Size = {128, 128};
    return true;
  }
  _radius = numbers[0];
  _isHole = shape == "hole";
  (shape == "ring" ? _ring : _edge) = numbers[1];
  const float corner = numbers[0] + numbers[1] > 0 ? std::max({_radius, _ring, 2.f}) : 0;
  Border = {corner, corner, corner, corner + _edge};
  constexpr float middle = 8;  // what is stretched
  Size = {2 * corner + middle, 2 * corner + _edge + middle};
  return true;
}

TextureRegion Sprite::DrawBox(float scale) const {
  const auto pixels = [&](float units) { return std::max(static_cast<int>(std::round(units * scale)), 1); };
  const IntVector2 size{pixels(Size.X), pixels(Size.Y)};
  const Vector2 step{Size.X / static_cast<float>(size.X), Size.Y / static_cast<float>(size.Y)};
  const auto covered = [&](float outside) { return std::clamp(0.5f - outside * scale, 0.f, 1.f); };
  // A hole's corners go on in what lies around it, so they mustn't fade out at its edge as other pictures do.
  const int rim = _isHole ? 1 : 0;
  const Atlas::Room room = Atlas::Take({size.X + 2 * rim, size.Y + 2 * rim});
  for (int y = 0; y < size.Y + 2 * rim; ++y) {
    for (int x = 0; x < size.X + 2 * rim; ++x) {
      const Vector2 point = step * Vector2{static_cast<float>(x - rim) + 0.5f, static_cast<float>(y - rim) + 0.5f};
      const float outside = OutsideBox(point, Size, _radius);
      const float without = _ring > 0 ? covered(outside + _ring) : 0;
      const float alpha = _isHole ? 1 - covered(outside) : covered(outside) - without;
      const bool mayBeEdge = _edge > 0 && point.Y > Border.Top;
      const float face = mayBeEdge ? covered(OutsideBox(point, Size - Vector2{0, _edge}, _radius)) : 1;
      std::uint8_t* const pixel = room.Pixel(x, y);
      pixel[0] = pixel[1] = pixel[2] = static_cast<std::uint8_t>(Lerp(178.f, 255.f, face));
      pixel[3] = static_cast<std::uint8_t>(alpha * 255 + 0.5f);
    }
  }
  const float cut = static_cast<float>(rim) / Atlas::PageSize;
  return {room.Region.Texture, room.Region.TopLeft + Vector2{cut, cut}, room.Region.BottomRight - Vector2{cut, cut}};
}

TextureRegion Sprite::BoxRegion(float magnification) const {
  if (_radius + _edge + _ring == 0) return Atlas::White();
  static std::map<std::tuple<float, float, float, float, bool, float>, TextureRegion> drawn;
  static std::uint32_t generation = 0;
  if (std::exchange(generation, Atlas::Generation()) != Atlas::Generation()) drawn.clear();
  float scale = 0.25f;
  while (scale < magnification - 0.01f && Size.Y * scale * 2 <= 512) scale *= 2;
  TextureRegion& region = drawn[{Size.X, _radius, _edge, _ring, _isHole, scale}];
  if (!region.Texture) region = DrawBox(scale);
  return region;
}

}  // namespace Engine
