#include "Zendrik.Scripts/Interface/Effects/EffectImages.h"

#include <algorithm>
#include <array>

#include "Orvane.Framework/Numbers/Convert.h"

namespace Zendrik::Game {
namespace {

using DataBinding::Mix;
using Engine::Color32;
using Engine::Vector2;

const Engine::Register<PopupBlinkComponent, CustomVFXImageComponent, BlinkComponentAnimation,
                       CustomVFXComponentFlipbookAnimation, CustomVFXComponentTween,
                       TextureOffsetImageVFXTweenAnimation>
    classes;

// A sheet contains many small pictures in columns and rows. A progress of 0 gives the first one, at the top left, and 1
// the last one.
Engine::TextureRegion FrameOf(const Engine::TextureRegion& sheet, int columns, int rows, float progress) {
  if (columns < 1 || rows < 1) return sheet;
  const int count = columns * rows;
  const int index = std::clamp(Framework::ToInteger<int>(progress * static_cast<float>(count)), 0, count - 1);
  const int column = index % columns;
  const int row = index / columns;

  const Vector2 size = (sheet.BottomRight - sheet.TopLeft) * Vector2{1.f / columns, 1.f / rows};
  const Vector2 topLeft = sheet.TopLeft + size * Vector2{float(column), float(row)};
  return {sheet.Texture, topLeft, topLeft + size};
}

BlendType BlendOf(const CustomVFXImageComponent& image) {
  if (image.TypeShaderForRendering == TypeShader::Flipbook) return image.Blend;
  if (image.TypeShaderForRendering == TypeShader::Additive) return BlendType::Additive;
  return BlendType::Alpha;
}

}  // namespace

// Called when the image has changed.
void EffectImage::SetAllDirty() {
  const bool hasSizeOfSprite = TypeImage == TypeSizeImage::Native && OverrideSprite();
  if (hasSizeOfSprite && Owner().Scene()) SetNativeSize();
  UpdateMaterialProperties();
  Image::SetAllDirty();
}

void PopupBlinkComponent::DeclareFields(Framework::Fields<PopupBlinkComponent> fields) {
  using Self = PopupBlinkComponent;
  Framework::MembersAfter<EffectImage, &Self::MyBlinkColor, &Self::MyBlinkPosition, &Self::MyBlinkWidth,
                          &Self::MyBlinkPower, &Self::MyBlinkUpperOffset, &Self::MyBlinkBottomOffset,
                          &Self::MyBlinkOrientations>()(fields);
}

// The band of light over the image consists of two halves: each is brightest at the middle of the band, and fades away
// to its side. All positions go from 0 to 1 across the image.
void PopupBlinkComponent::PopulateMesh(Engine::Quads& quads) {
  Image::PopulateMesh(quads);

  // MyBlinkWidth counts in quarters of the image. While MyBlinkPosition goes from 0 to 1, the band comes in at one side
  // of the image, and leaves it at the other.
  const float halfWidth = MyBlinkWidth / 8;
  const float middle = Mix(-halfWidth, 1 + halfWidth, MyBlinkPosition);
  for (const float start : {middle - halfWidth, middle}) {
    const float from = std::max(start, 0.f);
    const float to = std::min(start + halfWidth, 1.f);
    const bool isOutside = from >= to;
    if (!isOutside) AddHalfOfBand(quads, from, to, middle, halfWidth);
  }
}

// Draws the part of the band of light that lies between `from` and `to`. The band is brightest at `middle`, and ends at
// the distance `halfWidth` from there.
void PopupBlinkComponent::AddHalfOfBand(Engine::Quads& quads, float from, float to, float middle, float halfWidth) {
  const auto lightAt = [&](float position) {
    const float distance = std::abs(position - middle);
    const float brightness = 1 - distance / halfWidth;  // 1 at the middle of the band, and 0 at its edge
    Engine::Color light = MyBlinkColor;
    light.A *= MyBlinkPower * brightness / 2;  // with a power of 1, the middle is half opaque
    return Color32::Of(light);
  };

  // The corners get the light of `from` and `to`, and the engine mixes the colours in between.
  const Engine::Rect half = AreaBetween(from, to);
  quads.Add(half, Color32());
  const bool movesToRight = MyBlinkOrientations < 0.5f;  // otherwise, the band moves upwards
  const int axis = movesToRight ? 0 : 1;                 // 0 is X, and 1 is Y
  for (auto corner = quads.Vertices.end() - 4; corner != quads.Vertices.end(); ++corner) {
    const bool isAtFrom = Engine::Along(corner->Position, axis) < Engine::Along(half.Center(), axis);
    corner->Color = lightAt(isAtFrom ? from : to);
  }
}

// A band of light crosses the image. Returns the area between two points of its way: if it moves to the right, 0 and
// 0.5 give the left half of the image.
Engine::Rect PopupBlinkComponent::AreaBetween(float from, float to) const {
  // A band that moves to the right stands upright. With offsets of 0.1, it leaves a tenth of the image free below and
  // above it.
  const float bandStart = MyBlinkBottomOffset;
  const float bandEnd = 1 - MyBlinkUpperOffset;
  const bool movesToRight = MyBlinkOrientations < 0.5f;  // otherwise, the band moves upwards
  const Vector2 min = movesToRight ? Vector2{from, bandStart} : Vector2{bandStart, from};
  const Vector2 max = movesToRight ? Vector2{to, bandEnd} : Vector2{bandEnd, to};
  const Engine::Rect& area = Rectangle().Area();
  return {area.At(min), area.At(max)};
}

// JSON files can set these fields, and those of the base class EffectImage.
void CustomVFXImageComponent::DeclareFields(Framework::Fields<CustomVFXImageComponent> fields) {
  using Self = CustomVFXImageComponent;
  Framework::MembersAfter<
      EffectImage, &Self::TypeShaderForRendering, &Self::Blend, &Self::TintHDRColor, &Self::GrayscaleValue,
      &Self::LerpColorUp, &Self::LerpColorDown, &Self::LerpColorValue, &Self::AddTexture2D, &Self::AddRedTextureColor,
      &Self::AddAlphaTextureValue, &Self::AdditionalTextureOffset, &Self::WidthFlipbook, &Self::HeightFlipbook,
      &Self::ProgressFlipbook, &Self::TypeRendering, &Self::CountSprite, &Self::SpaceOffset, &Self::Offset>()(fields);
}

// The material says how the image is mixed with what is behind it, and how grey it is.
void CustomVFXImageComponent::UpdateMaterialProperties() {
  EffectImage::UpdateMaterialProperties();
  if (TypeShaderForRendering == TypeShader::Default) return;  // the image has no effect, so it is drawn as usual

  // The colours of the image and those behind it are each multiplied by a factor, and then added up. Here are the two
  // factors for each BlendType.
  using enum Engine::BlendMode;
  constexpr std::array blends{std::pair(SourceAlpha, OneMinusSourceAlpha), std::pair(One, OneMinusSourceAlpha),
                              std::pair(One, One), std::pair(DestinationColor, Zero)};
  const auto [own, behind] = blends.at(static_cast<std::size_t>(BlendOf(*this)));

  if (!_instance) _instance = std::make_unique<Engine::Material>();
  _instance->SetFloat("_SrcBlend", static_cast<float>(own));
  _instance->SetFloat("_DstBlend", static_cast<float>(behind));
  const bool canBeGrey = TypeShaderForRendering == TypeShader::VFX;  // the other effects ignore GrayscaleValue
  _instance->SetFloat("_GrayscaleValue", canBeGrey ? GrayscaleValue : 0);
  if (Material() != _instance.get()) SetMaterial(_instance.get());
}

void CustomVFXImageComponent::SetAdditionalTextureOffset(Vector2 offset) {
  AdditionalTextureOffset = offset;
  UpdateMaterialProperties();
}

void CustomVFXImageComponent::PopulateMesh(Engine::Quads& quads) {
  if (TypeRendering == TypeGeneratorSprite::TiledAndOffset) {
    AddTiles(quads, CountSprite, Offset);  // draws the image several times in a row
  } else if (TypeShaderForRendering == TypeShader::Flipbook) {
    // AddTiles draws the small picture that ProgressFlipbook chooses.
    AddTiles(quads, /*count=*/1, /*offset=*/{});
  } else {
    Image::PopulateMesh(quads);
  }

  // Only these two effects change the colours of the image.
  const bool isVfx = TypeShaderForRendering == TypeShader::VFX;
  if (isVfx || TypeShaderForRendering == TypeShader::Additive) TintCorners(quads);
  if (isVfx && AddTexture2D) AddSecondPicture(quads);
}

void CustomVFXImageComponent::AddSecondPicture(Engine::Quads& quads) {
  const Vector2 start = AdditionalTextureOffset;
  const Engine::TextureRegion picture{AddTexture2D.Get(), start, start + Vector2{1, 1}};  // 1 is the size of a picture
  const Engine::Color& color = AddRedTextureColor;
  quads.Add(Rectangle().Area(), picture, Color32::Of({color.R, color.G, color.B, AddAlphaTextureValue}));
}

// Draws the sprite `count` times in a row.
void CustomVFXImageComponent::AddTiles(Engine::Quads& quads, int count, Vector2 offset) {
  const Vector2 available = Rectangle().Area().Size();
  if (available.X <= 0 || available.Y <= 0) return;

  // The sprite of a Flipbook contains many small pictures.
  const Engine::Sprite* const sprite = OverrideSprite();
  Engine::TextureRegion region = sprite ? sprite->Region(quads.Magnification) : Engine::TextureRegion();
  if (TypeShaderForRendering == TypeShader::Flipbook) {
    region = FrameOf(region, WidthFlipbook, HeightFlipbook, ProgressFlipbook);
  }

  // If the sprite is drawn three times, the first one lies one place to the left of the middle.
  const Vector2 size = TileSize();
  for (int i = 0; i < count; ++i) {
    const float placesFromMiddle = static_cast<float>(i) - static_cast<float>(count - 1) / 2;
    const float distance = placesFromMiddle * (size.X + SpaceOffset);
    const Vector2 centre = Rectangle().Area().Center() + offset + Vector2{distance, 0};
    const Engine::Rect tile{centre - size / 2, centre + size / 2};
    if (sprite) {
      quads.Add(tile, region, Color32::Of(Color()));
    } else {
      quads.Add(tile, Color32::Of(Color()));  // an image without a sprite is a plain rectangle
    }
  }
}

// AddTiles draws the sprite once or several times, each time in this size. A sprite that must not be stretched becomes
// as large as possible within the image.
Vector2 CustomVFXImageComponent::TileSize() const {
  const Vector2 available = Rectangle().Area().Size();
  const Engine::Sprite* const sprite = OverrideSprite();
  const bool keepsShape = sprite && (PreserveAspect() || sprite->IsEmoji());
  if (!keepsShape || sprite->Size.X <= 0 || sprite->Size.Y <= 0) return available;
  return sprite->Size * std::min(available.X / sprite->Size.X, available.Y / sprite->Size.Y);
}

// The engine mixes the colours between the corners. With the effect VFX, there is one more colour at the bottom, and
// another at the top.
void CustomVFXImageComponent::TintCorners(Engine::Quads& quads) {
  const Engine::Rect& area = Rectangle().Area();
  const bool hasGradient = TypeShaderForRendering == TypeShader::VFX && area.Height() > 0;
  const float gradientStrength = hasGradient ? LerpColorValue : 0;
  for (Engine::InterfaceVertex& vertex : quads.Vertices) {
    const Engine::Color own = vertex.Color.ToColor();
    Engine::Color color{own.R * TintHDRColor.R, own.G * TintHDRColor.G, own.B * TintHDRColor.B, 1};
    if (gradientStrength != 0) {
      const float height = (vertex.Position.Y - area.Min.Y) / area.Height();  // 0 at the bottom, 1 at the top
      color = Mix(color, Mix(LerpColorDown, LerpColorUp, height), gradientStrength);
    }
    color.A = own.A * TintHDRColor.A;
    vertex.Color = Color32::Of(color);
  }
}

void BlinkComponentAnimation::OnCurrentValue(const float& value) {
  ForTargets([&](PopupBlinkComponent& image) {
    image.MyBlinkPosition = value;
    image.UpdateMaterialProperties();
  });
}

void CustomVFXComponentFlipbookAnimation::OnCurrentValue(const float& value) {
  ForTargets([&](CustomVFXImageComponent& image) {
    image.ProgressFlipbook = value;
    image.UpdateMaterialProperties();
  });
}

void CustomVFXComponentTween::OnCurrentValue(const Engine::Color& value) {
  ForTargets([&](CustomVFXImageComponent& image) {
    image.TintHDRColor = value;
    image.UpdateMaterialProperties();
  });
}

void TextureOffsetImageVFXTweenAnimation::OnCurrentValue(const Vector2& value) {
  ForTargets([&](CustomVFXImageComponent& image) { image.SetAdditionalTextureOffset(value); });
}

}  // namespace Zendrik::Game
