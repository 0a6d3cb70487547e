#include "Orvane.DataBinding/Graphics/UiExtension.h"

#include <algorithm>

#include "Engine/Interface/Graphic.h"
#include "Orvane.Framework/Numbers/Convert.h"

namespace DataBinding {

void SetLayerRecursive(Engine::Object& object, int layer) {
  object.ForTree([&](Engine::Object& each) { each.SetLayer(layer); });
}

bool IsLayerRecursive(const Engine::Object& object, int layer) {
  return object.Layer() == layer &&
         std::ranges::all_of(object.Children(), [&](const auto& child) { return IsLayerRecursive(*child, layer); });
}

Engine::Color GetPreparedColor(const Engine::Color& color, int colorChannel) {
  Engine::Color32 bytes = Engine::Color32::Of(color);
  int number = 0;
  for (std::uint8_t* channel : {&bytes.R, &bytes.G, &bytes.B}) {
    *channel = static_cast<std::uint8_t>(number++ == colorChannel ? *channel & 0xFE : *channel | 1);
  }
  return bytes.ToColor();
}

Engine::Color GetPreparedColor(const Engine::Color& color, const Engine::Color& spriteItemColor) {
  constexpr Engine::Color pure[] = {{1, 0, 0, 1}, {0, 1, 0, 1}, {0, 0, 1, 1}};
  return GetPreparedColor(color, static_cast<int>(std::ranges::find(pure, spriteItemColor) - pure));
}

void SetNotEvenColor(Engine::Graphic& image, const Engine::Color& color) {
  image.SetColor(GetPreparedColor(color, -1));
}

int GetClearColorChannel(float colorChannel, int startAccuracy, int& accuracy) {
  int value = Framework::ToInteger<int>(colorChannel) * startAccuracy;
  for (accuracy = startAccuracy; value != 0 && value % 10 == 0; accuracy /= 10) value /= 10;
  return value;
}

}  // namespace DataBinding
