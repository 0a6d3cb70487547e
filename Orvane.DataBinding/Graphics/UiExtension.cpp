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

// Marks one channel of a colour, so little that nobody sees it: its number becomes even, and the other two become odd.
// `colorChannel` is 0 for red, 1 for green, and 2 for blue. No code looks for these marks yet.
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
  // `channel` is 0 for pure red, 1 for pure green, 2 for pure blue, and 3 for any other colour.
  const auto channel = std::ranges::find(pure, spriteItemColor) - pure;
  return GetPreparedColor(color, static_cast<int>(channel));
}

void SetNotEvenColor(Engine::Graphic& image, const Engine::Color& color) {
  constexpr int noChannel = -1;
  image.SetColor(GetPreparedColor(color, noChannel));
}

// For 12.7 and 100, returns 12 with an accuracy of 1, in place of 1200 with an accuracy of 100. The game doesn't use
// this yet.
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
