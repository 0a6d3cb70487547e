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

// Makes the numbers of red, green and blue odd, except for one, which becomes even: red if `colorChannel` is 0, green
// if it is 1, and blue if it is 2. Nobody sees the difference, but code that reads the colour could tell by it which
// channel was meant. The game has no such code, and doesn't use this function yet.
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

// The game doesn't use this function yet. It writes a number as a fraction of two whole numbers: the returned one,
// divided by `accuracy`. 12 gives 1200/100, and without the zeros at the end 12/1. It can't be used as it is, because
// it ignores decimals, and 10 gives 1/0.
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
