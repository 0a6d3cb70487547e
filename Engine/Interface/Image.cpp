#include "Engine/Interface/Image.h"

#include <numbers>

#include "Engine/Interface/Canvas.h"

namespace Engine {
namespace {

const Register<Image, RawImage> classes;

// The part of a region that lies between two shares of it, counted from the lower left.
TextureRegion PartOf(const TextureRegion& region, const Rect& shares) {
  const Vector2 span = region.BottomRight - region.TopLeft;
  return {region.Texture, region.TopLeft + span * Vector2{shares.Min.X, 1 - shares.Max.Y},
          region.TopLeft + span * Vector2{shares.Max.X, 1 - shares.Min.Y}};
}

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

// A triangle for each eighth of the turn.
void AddRadial(Quads& quads, const Rect& area, const TextureRegion& region, Color32 color, float amount) {
  const auto onEdge = [](float turn) {
    const float angle = turn * 2 * std::numbers::pi_v<float>;
    const Vector2 direction{std::sin(angle), std::cos(angle)};
    return direction / (2 * std::max(std::abs(direction.X), std::abs(direction.Y))) + Vector2{0.5f, 0.5f};
  };
  for (float from = 0; from < amount; from += 0.125f) {
    const Vector2 shares[] = {{0.5f, 0.5f}, onEdge(from), onEdge(std::min(from + 0.125f, amount)), {0.5f, 0.5f}};
    quads.Add(area, region, color);
    InterfaceVertex* vertex = &quads.Vertices.back() - 3;
    for (const Vector2 share : shares) *vertex++ = {area.At(share), PartOf(region, {share, share}).TopLeft, color};
  }
}

// The border shrinks where the area is too small for it.
void AddSliced(Quads& quads, const Rect& area, const TextureRegion& region, Color32 color, const Sprite& sprite,
               bool fillCenter) {
  const Sides& border = sprite.Border;
  float scale = 100 / sprite.PixelsPerUnit;
  if (border.Left + border.Right > 0) scale = std::min(scale, area.Width() / (border.Left + border.Right));
  if (border.Top + border.Bottom > 0) scale = std::min(scale, area.Height() / (border.Top + border.Bottom));
  const Vector2 low{border.Left, border.Bottom}, high{border.Right, border.Top};
  const Vector2 perPixel{1 / sprite.Size.X, 1 / sprite.Size.Y};
  const Vector2 lines[] = {area.Min, area.Min + low * scale, area.Max - high * scale, area.Max};
  const Vector2 shares[] = {{0, 0}, low * perPixel, Vector2{1, 1} - high * perPixel, {1, 1}};
  for (int row = 0; row < 3; ++row) {
    for (int column = 0; column < 3; ++column) {
      const Rect cell{{lines[column].X, lines[row].Y}, {lines[column + 1].X, lines[row + 1].Y}};
      if (cell.Width() <= 0 || cell.Height() <= 0 || (row == 1 && column == 1 && !fillCenter)) continue;
      quads.Add(cell, PartOf(region, {{shares[column].X, shares[row].Y}, {shares[column + 1].X, shares[row + 1].Y}}),
                color);
    }
  }
}

void AddTiled(Quads& quads, const Rect& area, const TextureRegion& region, Color32 color, Vector2 tile) {
  constexpr float mostInARow = 64;
  tile = {std::max(tile.X, area.Width() / mostInARow), std::max(tile.Y, area.Height() / mostInARow)};
  for (float row = 0; row * tile.Y < area.Height(); ++row) {
    for (float column = 0; column * tile.X < area.Width(); ++column) {
      const Vector2 corner = area.Min + tile * Vector2{column, row};
      const Rect cell = area.Intersection({corner, corner + tile});
      quads.Add(cell, PartOf(region, {{0, 0}, {cell.Width() / tile.X, cell.Height() / tile.Y}}), color);
    }
  }
}

// Along one axis: the shares of the image between which it shows the texture from one place to another.
struct TextureRepeat {
  float Begin, End, From, To;
};

std::vector<TextureRepeat> RepeatsBetween(float from, float to) {
  constexpr std::size_t most = 64;
  const float low = std::min(from, to), high = std::max(from, to);
  std::vector<TextureRepeat> repeats;
  for (float whole = std::floor(low); low < high && whole < high && repeats.size() < most; ++whole) {
    const float first = std::clamp(from, whole, whole + 1), last = std::clamp(to, whole, whole + 1);
    repeats.push_back({(first - from) / (to - from), (last - from) / (to - from), first - whole, last - whole});
  }
  return repeats;
}

}  // namespace

void Image::DeclareFields(Framework::Fields<Image> fields) {
  fields("Sprite", &Image::_sprite);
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
  const Engine::Sprite* const sprite = OverrideSprite();
  if (!sprite) return;
  const Canvas* const canvas = Canvas::Nearest(Owner());
  Anchoring place = Rectangle().Place();
  place.AnchorMin = place.AnchorMax = place.AnchorMin + (place.AnchorMax - place.AnchorMin) * place.Pivot;
  place.Size = sprite->Size * ((canvas ? canvas->ReferencePixelsPerUnit : 100) / sprite->PixelsPerUnit);
  Rectangle().SetPlace(place);
}

void Image::PopulateMesh(Quads& quads) {
  const Color32 color = Color32::Of(Color());
  const Engine::Sprite* sprite = OverrideSprite();
  if (!sprite && color.R == 255 && color.G == 255 && color.B == 255) return;
  if (!sprite) sprite = Sprite::Named("box");
  Rect area = Rectangle().Area();
  if (!(area.Width() > 0 && area.Height() > 0 && sprite->Size.X > 0 && sprite->Size.Y > 0 && _fillAmount > 0)) return;

  const bool isRadial = _fillAmount < 1 && _fillOrigin == FillOrigin::Radial;
  const bool isTiled = _type == ImageType::Tiled && _fillAmount >= 1;
  const bool isSliced = sprite->Border != Sides{} && !isRadial && !isTiled;
  const Vector2 stretch{area.Width() / sprite->Size.X, area.Height() / sprite->Size.Y};
  float scale = isSliced || isTiled ? 100 / sprite->PixelsPerUnit : std::max(stretch.X, stretch.Y);
  if ((_preserveAspect || sprite->IsEmoji()) && !isSliced && !isTiled) {
    scale = std::min(stretch.X, stretch.Y);
    area = {area.Center() - sprite->Size * (scale / 2), area.Center() + sprite->Size * (scale / 2)};
  }
  const TextureRegion region = sprite->Region(scale * quads.Magnification);
  if (!region.Texture) return;
  if (isRadial) return AddRadial(quads, area, region, color, _fillAmount);
  if (isTiled) return AddTiled(quads, area, region, color, sprite->Size * scale);

  const Rect share = FilledShare(_fillOrigin, std::min(_fillAmount, 1.f));
  const Rect filled{area.At(share.Min), area.At(share.Max)};
  if (isSliced) return AddSliced(quads, filled, region, color, *sprite, _fillCenter);
  quads.Add(filled, PartOf(region, share), color);
}

void RawImage::DeclareFields(Framework::Fields<RawImage> fields) {
  fields("Texture", &RawImage::_texture);
  Graphic::DeclareFields(fields);
}

void RawImage::SetTexture(Ref<Engine::Texture> texture) {
  _texture = texture;
  SetVerticesDirty();
}

void RawImage::SetUvRect(const Rect& uv) {
  if (std::exchange(_uv, uv) != uv) SetVerticesDirty();
}

// A quad for each repeat: the device stops at a texture's edges, which keeps those of pictures clean.
void RawImage::PopulateMesh(Quads& quads) {
  if (_texture) _texture->Prepare();
  const Rect& area = Rectangle().Area();
  for (const TextureRepeat& row : RepeatsBetween(_uv.Min.Y, _uv.Max.Y)) {
    for (const TextureRepeat& column : RepeatsBetween(_uv.Min.X, _uv.Max.X)) {
      quads.Add({area.At({column.Begin, 1 - row.End}), area.At({column.End, 1 - row.Begin})},
                {_texture.Get(), {column.From, row.From}, {column.To, row.To}}, Color32::Of(Color()));
    }
  }
}

}  // namespace Engine
