#include "Zendrik.Scripts/Features/Inventory/Cards/LevelUpFlight.h"

#include <algorithm>

#include "Engine/Animation/AnimationClip.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Objects/Object.h"

namespace Zendrik::Game {
namespace {
const Engine::Register<LevelUpFlight> classes;
}  // namespace

Framework::Awaiter<> LevelUpFlight::Play(Engine::Ref<Engine::Sprite> picture, const Engine::Object& slot) {
  Engine::Object& flyer = MovingImage->Owner();
  MovingImage->SetSprite(picture);
  flyer.SetActive(true);
  for (float time = 0; time < AppearDuration + AnimationDuration; time += Engine::Time::Delta()) {
    const float size = Ease(Engine::Easing::Back, std::min(time / AppearDuration, 1.0f));
    const float way = MoveCurve.At((time - AppearDuration) / AnimationDuration);
    const Engine::Vector2 from = Trail->Rectangle().ScreenArea().Center(), to = slot.Rectangle()->ScreenArea().Center();
    // Up first, and sideways later.
    const Engine::Vector2 at = from + (to - from) * Engine::Vector2{way * way, way * (2 - way)};
    flyer.SetLocalScale({size, size, 1});
    flyer.SetPosition({at.X, at.Y, 0});
    if (way > 0) Trail->EmitAt(at);
    co_await Engine::NextFrame();
  }
  flyer.SetActive(false);
}

void LevelUpFlight::OnDisabled() {
  if (MovingImage) MovingImage->Owner().SetActive(false);
}

}  // namespace Zendrik::Game
