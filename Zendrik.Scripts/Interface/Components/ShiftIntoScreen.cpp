/*
 * Converts both side edges of the screen into the bubble's own coordinates, and compares them
 * there with the bubble's area.
 */
#include "Zendrik.Scripts/Interface/Components/ShiftIntoScreen.h"

#include "Engine/Application/Screen.h"

namespace Zendrik::Game {

float ShiftIntoScreen(const Engine::Rectangle& bubble) {
  constexpr float margin = 16;
  const float left = bubble.ScreenToLocal({}).X + margin;
  const float right = bubble.ScreenToLocal({static_cast<float>(Engine::Screen::Size.X), 0}).X - margin;
  const float shiftToRight = std::max(left - bubble.Area().Min.X, 0.0f);
  const float shiftToLeft = std::min(right - bubble.Area().Max.X, 0.0f);
  // If left is -484 and the bubble begins at -500, the shift is 16. Between both margins it is 0.
  return shiftToRight + shiftToLeft;
}

}  // namespace Zendrik::Game
