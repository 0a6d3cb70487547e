#pragma once

#include "Engine/Interface/Image.h"
#include "Engine/Rendering/Material.h"
#include "Orvane.DataBinding/Tweens/LookTweens.h"

// Images with an effect, made of the image's own quads and of how those are blended. Whoever changes a field calls
// UpdateMaterialProperties.
namespace Zendrik::Game {

enum class TypeSizeImage { Default, Native };

class EffectImage : public Engine::Image {
 public:
  TypeSizeImage TypeImage = TypeSizeImage::Default;  // native: it takes the size of its sprite

  virtual void UpdateMaterialProperties() { SetVerticesDirty(); }

  void SetAllDirty() override;
  static constexpr Framework::MembersAfter<Image, &EffectImage::TypeImage> DeclareFields{};
};

// A band of light that crosses the image as its position goes from 0 to 1.
class PopupBlinkComponent : public EffectImage {
 public:
  Engine::Color MyBlinkColor;
  float MyBlinkPosition = 0;
  float MyBlinkWidth = 1;  // in quarters of the image
  float MyBlinkPower = 1;
  // Shares of the image that the band keeps clear of, at its two ends.
  float MyBlinkUpperOffset = 0, MyBlinkBottomOffset = 0;
  float MyBlinkOrientations = 0;  // from a half on it rises, and no longer goes to the right

  static void DeclareFields(Framework::Fields<PopupBlinkComponent> fields);

 private:
  void PopulateMesh(Engine::Quads& quads) override;
};

enum class TypeGeneratorSprite { Default, TiledAndOffset };
enum class TypeShader { Default, Additive, VFX, Flipbook };
enum class BlendType { Alpha, Premultiply, Additive, Multiply };

// Tinted light that adds to what is behind it (Additive); tinted, grey, or graded from one colour at its foot to
// another at its top (VFX); or one frame of a sheet (Flipbook). And perhaps several times in a row.
class CustomVFXImageComponent : public EffectImage {
 public:
  TypeShader TypeShaderForRendering = TypeShader::Default;
  BlendType Blend = BlendType::Additive;  // Flipbook
  Engine::Color TintHDRColor;
  float GrayscaleValue = 0;  // VFX
  Engine::Color LerpColorUp{0, 0, 0, 0}, LerpColorDown{0, 0, 0, 0};
  float LerpColorValue = 0;

  // Laid over it (VFX), in a colour and so opaque.
  Engine::Ref<Engine::Texture> AddTexture2D;
  Engine::Color AddRedTextureColor{0, 0, 0, 0};
  float AddAlphaTextureValue = 0;
  Engine::Vector2 AdditionalTextureOffset;

  int WidthFlipbook = 8, HeightFlipbook = 2;
  float ProgressFlipbook = 0.01f;

  // Each tile is as large as the image would be; the row is centred, and then moved by the offset.
  TypeGeneratorSprite TypeRendering = TypeGeneratorSprite::Default;
  int CountSprite = 1;
  float SpaceOffset = 0;
  Engine::Vector2 Offset;

  void SetAdditionalTextureOffset(Engine::Vector2 offset);

  void UpdateMaterialProperties() override;
  static void DeclareFields(Framework::Fields<CustomVFXImageComponent> fields);

 private:
  void PopulateMesh(Engine::Quads& quads) override;
  void AddTiles(Engine::Quads& quads, int count, Engine::Vector2 offset);
  void Grade(Engine::Quads& quads);

  std::unique_ptr<Engine::Material> _instance;
};

class BlinkComponentAnimation : public DataBinding::TargetsTween<DataBinding::FloatTweenBase, PopupBlinkComponent> {
  void OnCurrentValue(const float& value) override;
};

class CustomVFXComponentFlipbookAnimation
    : public DataBinding::TargetsTween<DataBinding::FloatTweenBase, CustomVFXImageComponent> {
  void OnCurrentValue(const float& value) override;
};

class CustomVFXComponentTween : public DataBinding::TargetsTween<DataBinding::ColorTweenBase, CustomVFXImageComponent> {
  void OnCurrentValue(const Engine::Color& value) override;
};

class TextureOffsetImageVFXTweenAnimation
    : public DataBinding::TargetsTween<DataBinding::Vector2TweenBase, CustomVFXImageComponent> {
  void OnCurrentValue(const Engine::Vector2& value) override;
};

}  // namespace Zendrik::Game
