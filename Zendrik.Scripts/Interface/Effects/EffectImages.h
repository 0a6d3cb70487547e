#pragma once

#include "Engine/Interface/Image.h"
#include "Engine/Rendering/Material.h"
#include "Orvane.DataBinding/Tweens/LookTweens.h"

// Images with effects, such as a gleam that runs across a button. Most effects consist of additional rectangles and
// colours, which can be mixed with what is behind the image in several ways. Call UpdateMaterialProperties after
// changing a field.
namespace Zendrik::Game {

enum class TypeSizeImage { Default, Native };

class EffectImage : public Engine::Image {
 public:
  TypeSizeImage TypeImage = TypeSizeImage::Default;  // Native: the image has the size of its sprite

  virtual void UpdateMaterialProperties() { SetVerticesDirty(); }

  void SetAllDirty() override;
  static constexpr Framework::MembersAfter<Image, &EffectImage::TypeImage> DeclareFields{};
};

// A band of light runs across this image while an animation moves MyBlinkPosition from 0 to 1.
class PopupBlinkComponent : public EffectImage {
 public:
  Engine::Color MyBlinkColor;
  float MyBlinkPosition = 0;
  float MyBlinkWidth = 1;  // 4 is as wide as the image
  float MyBlinkPower = 1;
  // How much shorter the band is than the image at each of its two ends: 0.1 is a tenth.
  float MyBlinkUpperOffset = 0, MyBlinkBottomOffset = 0;
  float MyBlinkOrientations = 0;  // below 0.5, the band moves to the right; otherwise, it moves upwards

  static void DeclareFields(Framework::Fields<PopupBlinkComponent> fields);

 private:
  void PopulateMesh(Engine::Quads& quads) override;
  void AddHalfOfBand(Engine::Quads& quads, float from, float to, float middle, float halfWidth);
  Engine::Rect AreaBetween(float from, float to) const;
};

enum class TypeGeneratorSprite { Default, TiledAndOffset };
enum class TypeShader { Default, Additive, VFX, Flipbook };
enum class BlendType { Alpha, Premultiply, Additive, Multiply };

// An image with one of these effects:
//
// - Additive: it shines, because its tinted colour is added to what is behind it.
// - VFX: it is tinted, made grey, or coloured from one colour at the bottom to another at the top.
// - Flipbook: its sprite contains many small pictures, of which one is shown. An animation goes through them.
//
// The image can also be repeated in a row.
class CustomVFXImageComponent : public EffectImage {
 public:
  TypeShader TypeShaderForRendering = TypeShader::Default;
  BlendType Blend = BlendType::Additive;  // how a Flipbook is mixed with what is behind it
  Engine::Color TintHDRColor;
  // For VFX: LerpColorValue is how strong the colours at the top and bottom are, from 0 to 1.
  float GrayscaleValue = 0;
  Engine::Color LerpColorUp{0, 0, 0, 0}, LerpColorDown{0, 0, 0, 0};
  float LerpColorValue = 0;

  // For VFX: a second picture over the image.
  Engine::Ref<Engine::Texture> AddTexture2D;
  Engine::Color AddRedTextureColor{0, 0, 0, 0};
  float AddAlphaTextureValue = 0;
  Engine::Vector2 AdditionalTextureOffset;

  // For Flipbook: the numbers of columns and rows in the sprite, and which picture is shown, from 0 to 1.
  int WidthFlipbook = 8, HeightFlipbook = 2;
  float ProgressFlipbook = 0.01f;

  // TiledAndOffset draws the image CountSprite times in a row, with SpaceOffset between them. Offset moves the row away
  // from the middle.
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
  Engine::Vector2 TileSize() const;
  void TintCorners(Engine::Quads& quads);
  void AddSecondPicture(Engine::Quads& quads);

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
