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

// Frames are counted along the rows, from the top.
Engine::TextureRegion FrameOf(const Engine::TextureRegion& sheet, int columns, int rows, float progress) {
  if (columns < 1 || rows < 1) return sheet;
  const int frames = columns * rows;
  const int frame = std::clamp(Framework::ToInteger<int>(progress * static_cast<float>(frames)), 0, frames - 1);
  const Vector2 size = (sheet.BottomRight - sheet.TopLeft) * Vector2{1.f / columns, 1.f / rows};
  const Vector2 corner = sheet.TopLeft + size * Vector2{float(frame % columns), float(frame / columns)};
  return {sheet.Texture, corner, corner + size};
}

}  // namespace

void EffectImage::SetAllDirty() {
  if (TypeImage == TypeSizeImage::Native && OverrideSprite() && Owner().Scene()) SetNativeSize();
  UpdateMaterialProperties();
  Image::SetAllDirty();
}

void PopupBlinkComponent::DeclareFields(Framework::Fields<PopupBlinkComponent> fields) {
  using Self = PopupBlinkComponent;
  Framework::MembersAfter<EffectImage, &Self::MyBlinkColor, &Self::MyBlinkPosition, &Self::MyBlinkWidth,
                          &Self::MyBlinkPower, &Self::MyBlinkUpperOffset, &Self::MyBlinkBottomOffset,
                          &Self::MyBlinkOrientations>()(fields);
}

// Two quads that fade away from the band's middle. At 0 and 1 it lies just outside the image.
void PopupBlinkComponent::PopulateMesh(Engine::Quads& quads) {
  Image::PopulateMesh(quads);
  const float reach = MyBlinkWidth / 8;
  const float middle = Mix(-reach, 1 + reach, MyBlinkPosition);
  const int axis = MyBlinkOrientations < 0.5f ? 0 : 1;
  const Engine::Rect& area = Rectangle().Area();
  for (const float side : {middle - reach, middle}) {
    const float from = std::max(side, 0.f), to = std::min(side + reach, 1.f);
    if (from >= to) continue;
    Vector2 min{MyBlinkBottomOffset, MyBlinkBottomOffset}, max{1 - MyBlinkUpperOffset, 1 - MyBlinkUpperOffset};
    Engine::Along(min, axis) = from;
    Engine::Along(max, axis) = to;
    const Engine::Rect band{area.At(min), area.At(max)};
    quads.Add(band, Color32());
    for (auto vertex = quads.Vertices.end() - 4; vertex != quads.Vertices.end(); ++vertex) {
      const float at = Engine::Along(vertex->Position, axis) < Engine::Along(band.Center(), axis) ? from : to;
      Engine::Color light = MyBlinkColor;
      light.A *= MyBlinkPower * (1 - std::abs(at - middle) / reach) / 2;
      vertex->Color = Color32::Of(light);
    }
  }
}

void CustomVFXImageComponent::DeclareFields(Framework::Fields<CustomVFXImageComponent> fields) {
  using Self = CustomVFXImageComponent;
  Framework::MembersAfter<
      EffectImage, &Self::TypeShaderForRendering, &Self::Blend, &Self::TintHDRColor, &Self::GrayscaleValue,
      &Self::LerpColorUp, &Self::LerpColorDown, &Self::LerpColorValue, &Self::AddTexture2D, &Self::AddRedTextureColor,
      &Self::AddAlphaTextureValue, &Self::AdditionalTextureOffset, &Self::WidthFlipbook, &Self::HeightFlipbook,
      &Self::ProgressFlipbook, &Self::TypeRendering, &Self::CountSprite, &Self::SpaceOffset, &Self::Offset>()(fields);
}

void CustomVFXImageComponent::UpdateMaterialProperties() {
  using enum Engine::BlendMode;
  constexpr std::array blends{std::pair(SourceAlpha, OneMinusSourceAlpha), std::pair(One, OneMinusSourceAlpha),
                              std::pair(One, One), std::pair(DestinationColor, Zero)};
  EffectImage::UpdateMaterialProperties();
  if (TypeShaderForRendering == TypeShader::Default) return;
  const BlendType blend = TypeShaderForRendering == TypeShader::Flipbook   ? Blend
                          : TypeShaderForRendering == TypeShader::Additive ? BlendType::Additive
                                                                           : BlendType::Alpha;
  const auto [own, behind] = blends.at(static_cast<std::size_t>(blend));
  if (!_instance) _instance = std::make_unique<Engine::Material>();
  _instance->SetFloat("_SrcBlend", static_cast<float>(own));
  _instance->SetFloat("_DstBlend", static_cast<float>(behind));
  _instance->SetFloat("_GrayscaleValue", TypeShaderForRendering == TypeShader::VFX ? GrayscaleValue : 0);
  if (Material() != _instance.get()) SetMaterial(_instance.get());
}

void CustomVFXImageComponent::SetAdditionalTextureOffset(Vector2 offset) {
  AdditionalTextureOffset = offset;
  UpdateMaterialProperties();
}

void CustomVFXImageComponent::PopulateMesh(Engine::Quads& quads) {
  if (TypeRendering == TypeGeneratorSprite::TiledAndOffset) {
    AddTiles(quads, CountSprite, Offset);
  } else if (TypeShaderForRendering == TypeShader::Flipbook) {
    AddTiles(quads, 1, {});
  } else {
    Image::PopulateMesh(quads);
  }
  if (TypeShaderForRendering == TypeShader::Additive || TypeShaderForRendering == TypeShader::VFX) Grade(quads);
  if (TypeShaderForRendering != TypeShader::VFX || !AddTexture2D) return;
  const Engine::Color& color = AddRedTextureColor;
  quads.Add(Rectangle().Area(), {AddTexture2D.Get(), AdditionalTextureOffset, AdditionalTextureOffset + Vector2{1, 1}},
            Color32::Of({color.R, color.G, color.B, AddAlphaTextureValue}));
}

void CustomVFXImageComponent::AddTiles(Engine::Quads& quads, int count, Vector2 offset) {
  const Engine::Sprite* const sprite = OverrideSprite();
  Vector2 size = Rectangle().Area().Size();
  if (size.X <= 0 || size.Y <= 0) return;
  if (sprite && (PreserveAspect() || sprite->IsEmoji()) && sprite->Size.X > 0 && sprite->Size.Y > 0) {
    size = sprite->Size * std::min(size.X / sprite->Size.X, size.Y / sprite->Size.Y);
  }
  Engine::TextureRegion region = sprite ? sprite->Region(quads.Magnification) : Engine::TextureRegion();
  if (TypeShaderForRendering == TypeShader::Flipbook)
    region = FrameOf(region, WidthFlipbook, HeightFlipbook, ProgressFlipbook);
  for (int i = 0; i < count; ++i) {
    const float fromMiddle = (static_cast<float>(i) - static_cast<float>(count - 1) / 2) * (size.X + SpaceOffset);
    const Vector2 centre = Rectangle().Area().Center() + offset + Vector2{fromMiddle, 0};
    const Engine::Rect tile{centre - size / 2, centre + size / 2};
    sprite ? quads.Add(tile, region, Color32::Of(Color())) : quads.Add(tile, Color32::Of(Color()));
  }
}

void CustomVFXImageComponent::Grade(Engine::Quads& quads) {
  const Engine::Rect& area = Rectangle().Area();
  const float grading = TypeShaderForRendering == TypeShader::VFX && area.Height() > 0 ? LerpColorValue : 0;
  for (Engine::InterfaceVertex& vertex : quads.Vertices) {
    const Engine::Color own = vertex.Color.ToColor();
    Engine::Color color{own.R * TintHDRColor.R, own.G * TintHDRColor.G, own.B * TintHDRColor.B, 1};
    if (grading != 0) {
      color = Mix(color, Mix(LerpColorDown, LerpColorUp, (vertex.Position.Y - area.Min.Y) / area.Height()), grading);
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
