#include "Engine/Interface/Image.h"

#include <numbers>

#include "Engine/Interface/Canvas.h"

namespace Engine {
namespace {

const Register<Image, RawImage> classes;

// For `part`, (0, 0) is the lower left corner of the region, and (1, 1) its upper right one.
TextureRegion PartOf(const TextureRegion& region, const Rect& part) {
  const Vector2 size = region.BottomRight - region.TopLeft;
  return {region.Texture, region.TopLeft + size * Vector2{part.Min.X, 1 - part.Max.Y},
          region.TopLeft + size * Vector2{part.Max.X, 1 - part.Min.Y}};
}

// In the result, (0, 0) is the image's lower left corner, and (1, 1) its upper right one.
Rect FilledShare(FillOrigin origin, float amount) {
  switch (origin) {
    case FillOrigin::Left:
      return {{0, 0}, {amount, 1}};
    case FillOrigin::Right:
      return {{1 - amount, 0}, {1, 1}};
    case FillOrigin::Bottom:
      return {{0, 0}, {1, amount}};
    default:
      return {{0, 1 - amount}, {1, 1}};
  }
}

// Shows a part of an image like a piece of a pie. It begins at the top and grows clockwise, up to the whole image at 1.
void AddRadial(Quads& quads, const Rect& area, const TextureRegion& region, Color32 color, float amount) {
  // Returns the point on the edge of the image to which the hand of a clock points after this share of a turn.
  const auto pointOnEdge = [](float turn) {
    const float angle = turn * 2 * std::numbers::pi_v<float>;
    const Vector2 direction{std::sin(angle), std::cos(angle)};
    // Makes `direction` just long enough to reach from the middle of the image to its edge, which is 0.5 away to each
    // side.
    const float longerSide = std::max(std::abs(direction.X), std::abs(direction.Y));
    return direction / (2 * longerSide) + Vector2{0.5f, 0.5f};
  };

  // The piece of the pie is put together from triangles, one for each eighth of the circle. Within an eighth, the edge
  // of the image is straight, as the side of a triangle is. A triangle is a quad that has two of its four corners in
  // the middle of the image.
  constexpr Vector2 middle{0.5f, 0.5f};
  constexpr float eighth = 0.125f;
  for (float from = 0; from < amount; from += eighth) {
    const float to = std::min(from + eighth, amount);
    // Add also notes the texture of the new quad. Its corners, which are those of the whole image, are then replaced.
    quads.Add(area, region, color);
    InterfaceVertex* vertex = &quads.Vertices.back() - 3;
    // PartOf also gives the point of the texture that belongs to a corner.
    for (const Vector2 corner : {middle, pointOnEdge(from), pointOnEdge(to), middle}) {
      *vertex = {area.At(corner), PartOf(region, {corner, corner}).TopLeft, color};
      ++vertex;
    }
  }
}

// Shows a sprite with a border in nine parts. The four corners keep their size, so that they stay round. The parts
// between them are stretched in one direction, and the middle in both.
void AddSliced(Quads& quads, const Rect& area, const TextureRegion& region, Color32 color, const Sprite& sprite,
               bool fillCenter) {
  // With the usual 100 pixels per unit, a border of 20 pixels is 20 wide in the interface. Where the area is too small
  // for the border, the border shrinks.
  const Sides& border = sprite.Border;
  float scale = 100 / sprite.PixelsPerUnit;
  if (border.Left + border.Right > 0) scale = std::min(scale, area.Width() / (border.Left + border.Right));
  if (border.Top + border.Bottom > 0) scale = std::min(scale, area.Height() / (border.Top + border.Bottom));

  // Four vertical and four horizontal lines divide the sprite into nine parts. `lines` says where they are in the
  // interface, and `spriteLines` where they are in the sprite, from 0 to 1. In both lists, X is the place of a vertical
  // line, and Y that of a horizontal one.
  const Vector2 lowerLeft{border.Left, border.Bottom}, upperRight{border.Right, border.Top};
  const Vector2 perPixel{1 / sprite.Size.X, 1 / sprite.Size.Y};
  const Vector2 lines[] = {area.Min, area.Min + lowerLeft * scale, area.Max - upperRight * scale, area.Max};
  const Vector2 spriteLines[] = {{0, 0}, lowerLeft * perPixel, Vector2{1, 1} - upperRight * perPixel, {1, 1}};
  for (int row = 0; row < 3; ++row) {
    for (int column = 0; column < 3; ++column) {
      const Rect cell{{lines[column].X, lines[row].Y}, {lines[column + 1].X, lines[row + 1].Y}};
      const bool isCenter = row == 1 && column == 1;
      if (cell.Width() <= 0 || cell.Height() <= 0 || (isCenter && !fillCenter)) continue;

      const Rect part{{spriteLines[column].X, spriteLines[row].Y}, {spriteLines[column + 1].X, spriteLines[row + 1].Y}};
      quads.Add(cell, PartOf(region, part), color);
    }
  }
}

// Fills the area with copies of a sprite, beginning at the lower left. The copies at the upper and right edge are cut
// off.
void AddTiled(Quads& quads, const Rect& area, const TextureRegion& region, Color32 color, Vector2 tile) {
  constexpr float maxTilesInARow = 64;  // a tiny sprite is enlarged, so that there are never too many copies
  tile = {std::max(tile.X, area.Width() / maxTilesInARow), std::max(tile.Y, area.Height() / maxTilesInARow)};
  for (float row = 0; row * tile.Y < area.Height(); ++row) {
    for (float column = 0; column * tile.X < area.Width(); ++column) {
      const Vector2 corner = area.Min + tile * Vector2{column, row};
      const Rect cell = area.Intersection({corner, corner + tile});
      const Rect part{{0, 0}, {cell.Width() / tile.X, cell.Height() / tile.Y}};
      quads.Add(cell, PartOf(region, part), color);
    }
  }
}

// One of the copies of a texture that repeats along an image, from left to right or from top to bottom. For example,
// {0, 0.5, 0.5, 1} means that the first half of the image shows the second half of the texture.
struct TextureRepeat {
  float Begin, End, From, To;
};

// Splits what an image shows of a repeated texture into single copies. Begin and End say where a copy lies in the
// image, and From and To which part of the texture it shows. For example, an image that shows the texture from 0.5 to
// 1.5 consists of the second half of one copy and the first half of the next one. If `from` is greater than `to`, the
// texture is mirrored.
std::vector<TextureRepeat> RepeatsBetween(float from, float to) {
  constexpr std::size_t maxRepeats = 64;
  const float low = std::min(from, to), high = std::max(from, to);
  std::vector<TextureRepeat> repeats;
  // The copies of the texture lie between whole numbers: from 0 to 1, from 1 to 2, and so on. Each step takes one of
  // them. If `low` and `high` are equal, there is nothing to show, and `to - from` would be 0.
  for (float whole = std::floor(low); low < high && whole < high && repeats.size() < maxRepeats; ++whole) {
    // The image shows this copy from `first` to `last`. Begin and End are the same places as shares of the whole image.
    const float first = std::clamp(from, whole, whole + 1), last = std::clamp(to, whole, whole + 1);
    repeats.push_back({.Begin = (first - from) / (to - from),
                       .End = (last - from) / (to - from),
                       .From = first - whole,
                       .To = last - whole});
  }
  return repeats;
}

}  // namespace

void Image::DeclareFields(Framework::Fields<Image> fields) {
  fields("Sprite", &Image::_sprite);  // the first field, so that content can say "Image": "Coin"
  Graphic::DeclareFields(fields);
  fields("Type", &Image::_type);
  fields("FillAmount", &Image::_fillAmount);
  fields("FillOrigin", &Image::_fillOrigin);
  fields("PreserveAspect", &Image::_preserveAspect);
  fields("FillCenter", &Image::_fillCenter);
}

void Image::SetSprite(Ref<Engine::Sprite> sprite) {
  if (sprite == _sprite) return;
  _sprite = sprite;
  SetAllDirty();
}

void Image::SetOverrideSprite(Ref<Engine::Sprite> sprite) {
  if (sprite == _override) return;
  _override = sprite;
  SetAllDirty();
}

void Image::SetFillAmount(float amount) {
  Change(_fillAmount, amount > 0 ? std::min(amount, 1.f) : 0);
}

void Image::SetNativeSize() {
  const Engine::Sprite* const sprite = OverrideSprite();  // the normal one if no other replaces it
  if (!sprite) return;

  // If the anchors are two different points, the size depends on the parent. So both become the point from which the
  // position is measured, and the image stays where it is.
  Anchoring place = Rectangle().Place();
  place.AnchorMin = place.AnchorMax = place.AnchorMin + (place.AnchorMax - place.AnchorMin) * place.Pivot;

  const Canvas* const canvas = Canvas::Nearest(Owner());
  const float pixelsPerUnit = canvas ? canvas->ReferencePixelsPerUnit : 100;
  place.Size = sprite->Size * (pixelsPerUnit / sprite->PixelsPerUnit);
  Rectangle().SetPlace(place);
}

void Image::PopulateMesh(Quads& quads) {
  const Color32 color = Color32::Of(Color());
  const Engine::Sprite* sprite = OverrideSprite();
  const bool isWhite = color.R == 255 && color.G == 255 && color.B == 255;
  if (!sprite && isWhite) return;  // the sprite is still to come
  if (!sprite) sprite = Sprite::Named("box");

  Rect area = Rectangle().Area();
  const bool hasSize = area.Width() > 0 && area.Height() > 0 && sprite->Size.X > 0 && sprite->Size.Y > 0;
  if (!hasSize || !(_fillAmount > 0)) return;

  const bool isRadial = _fillAmount < 1 && _fillOrigin == FillOrigin::Radial;
  const bool isTiled = _type == ImageType::Tiled && _fillAmount >= 1;
  const bool isSliced = sprite->Border != Sides{} && !isRadial && !isTiled;

  // `scale` is how many units of the interface a pixel of the sprite takes up. For tiles and for sprites with a border,
  // the sprite itself decides this. Any other sprite is stretched to fill the rectangle or, if it has to keep its
  // proportions, made as large as fits in.
  float scale = 100 / sprite->PixelsPerUnit;
  if (!isSliced && !isTiled) {
    const Vector2 stretch{area.Width() / sprite->Size.X, area.Height() / sprite->Size.Y};
    if (_preserveAspect || sprite->IsEmoji()) {
      scale = std::min(stretch.X, stretch.Y);
      area = {area.Center() - sprite->Size * (scale / 2), area.Center() + sprite->Size * (scale / 2)};
    } else {
      scale = std::max(stretch.X, stretch.Y);
    }
  }
  const TextureRegion region = sprite->Region(scale * quads.Magnification);
  if (!region.Texture) return;

  if (isRadial) return AddRadial(quads, area, region, color, _fillAmount);
  if (isTiled) return AddTiled(quads, area, region, color, sprite->Size * scale);

  // If only a part of the image is shown, a sprite with a border is made shorter, so that it keeps its corners. Any
  // other sprite is cut off.
  const Rect share = FilledShare(_fillOrigin, std::min(_fillAmount, 1.f));
  const Rect filled{area.At(share.Min), area.At(share.Max)};
  if (isSliced) return AddSliced(quads, filled, region, color, *sprite, _fillCenter);
  quads.Add(filled, PartOf(region, share), color);
}

void RawImage::DeclareFields(Framework::Fields<RawImage> fields) {
  fields("Texture", &RawImage::_texture);  // the first field, so that content can say "RawImage": "Map"
  Graphic::DeclareFields(fields);
}

void RawImage::SetTexture(Ref<Engine::Texture> texture) {
  _texture = texture;
  SetVerticesDirty();
}

void RawImage::SetUvRect(const Rect& uv) {
  if (uv == _uv) return;
  _uv = uv;
  SetVerticesDirty();
}

// If the texture repeats, each copy gets a quad of its own. It lies between Begin and End in the image, and shows the
// texture between From and To. The graphics device could repeat a texture by itself, but it isn't set up for this in
// the interface.
void RawImage::PopulateMesh(Quads& quads) {
  if (_texture) _texture->Prepare();
  const Rect& area = Rectangle().Area();
  for (const TextureRepeat& row : RepeatsBetween(_uv.Min.Y, _uv.Max.Y)) {
    for (const TextureRepeat& column : RepeatsBetween(_uv.Min.X, _uv.Max.X)) {
      // Rows of a texture are counted from the top, and those of the interface from the bottom.
      const Rect place{area.At({column.Begin, 1 - row.End}), area.At({column.End, 1 - row.Begin})};
      const TextureRegion region{_texture.Get(), {column.From, row.From}, {column.To, row.To}};
      quads.Add(place, region, Color32::Of(Color()));
    }
  }
}

}  // namespace Engine
