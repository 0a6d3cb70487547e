#include "Orvane.DataBinding/Graphics/UiExtension.h"

#include <algorithm>

#include "Engine/Interface/Graphic.h"
#include "Orvane.Framework/Numbers/Convert.h"

namespace DataBinding {

void SetLayerRecursive(Engine::Object& object, int layer) {
  object.ForTree([&](Engine::Object& each) { each.SetLayer(layer); });
}

bool IsLayerRecursive(const Engine::Object& object, int layer) {
  if (object.Layer() != layer) return false;
  return std::ranges::all_of(object.Children(), [&](const auto& child) { return IsLayerRecursive(*child, layer); });
}

// Makes red, green and blue odd numbers, except for one of them, which becomes even. `colorChannel` says which one: 0
// is red, 1 is green, and 2 is blue. With any other number, all three become odd.
Engine::Color GetPreparedColor(const Engine::Color& color, int colorChannel) {
  Engine::Color32 bytes = Engine::Color32::Of(color);
  std::uint8_t* const channels[] = {&bytes.R, &bytes.G, &bytes.B};
  for (int i = 0; i < 3; ++i) {
    const int odd = *channels[i] | 1;
    const int even = *channels[i] & ~1;
    *channels[i] = static_cast<std::uint8_t>(i == colorChannel ? even : odd);
  }
  return bytes.ToColor();
}

Engine::Color GetPreparedColor(const Engine::Color& color, const Engine::Color& spriteItemColor) {
  constexpr Engine::Color pure[] = {{1, 0, 0, 1}, {0, 1, 0, 1}, {0, 0, 1, 1}};
  // `channel` is 0 for pure red, 1 for pure green, and 2 for pure blue. For any other colour, it is 3, and then red,
  // green and blue all become odd.
  const auto channel = std::ranges::find(pure, spriteItemColor) - pure;
  return GetPreparedColor(color, static_cast<int>(channel));
}

void SetNotEvenColor(Engine::Graphic& image, const Engine::Color& color) {
  constexpr int noChannel = -1;
  image.SetColor(GetPreparedColor(color, noChannel));
}

// Multiplies the whole part of `colorChannel` by `startAccuracy`, and removes the zeros at the end of the product: 12.7
// and 100 give 1200, and then 12. For each zero that is removed, `accuracy` is divided by 10.
int GetClearColorChannel(float colorChannel, int startAccuracy, int& accuracy) {
  int value = Framework::ToInteger<int>(colorChannel) * startAccuracy;
  accuracy = startAccuracy;
  while (value != 0 && value % 10 == 0) {
    value /= 10;
    accuracy /= 10;
  }
  return value;
}

}  // namespace DataBinding
