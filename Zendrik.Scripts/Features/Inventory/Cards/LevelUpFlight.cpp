#include "Zendrik.Scripts/Features/Inventory/Cards/LevelUpFlight.h"

#include <algorithm>

#include "Engine/Animation/AnimationClip.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Objects/Object.h"

namespace Zendrik::Game {
namespace {
const Engine::Register<LevelUpFlight> classes;

// Returns a point on the arc that leads from `from` (`way` is 0) to `to` (`way` is 1). The arc first goes mostly up,
// and then mostly sideways.
Engine::Vector2 PointOnArc(Engine::Vector2 from, Engine::Vector2 to, float way) {
  const Engine::Vector2 progress{way * way, way * (2 - way)};
  return from + (to - from) * progress;
}
}  // namespace

Framework::Awaiter<> LevelUpFlight::Play(Engine::Ref<Engine::Sprite> picture, const Engine::Object& slot) {
  Engine::Object& flyer = MovingImage->Owner();
  MovingImage->SetSprite(picture);
  flyer.SetActive(true);
  for (float time = 0; time < AppearDuration + AnimationDuration; time += Engine::Time::Delta()) {
    // First, the picture grows on the card.
    const float size = Ease(Engine::Easing::Back, std::min(time / AppearDuration, 1.0f));

    // Then it flies from the card, where the trail of sparks begins, to the slot. `way` stays 0 while the picture
    // grows, and then goes to 1.
    const float way = MoveCurve.At((time - AppearDuration) / AnimationDuration);
    const Engine::Vector2 card = Trail->Rectangle().ScreenArea().Center();
    const Engine::Vector2 position = PointOnArc(card, slot.Rectangle()->ScreenArea().Center(), way);

    flyer.SetLocalScale({size, size, 1});
    flyer.SetPosition({position.X, position.Y, 0});
    if (way > 0) Trail->EmitAt(position);
    co_await Engine::NextFrame();
  }
  flyer.SetActive(false);
}

// The picture may still be flying, and would be there when the card is shown again.
void LevelUpFlight::OnDisabled() {
  if (MovingImage) MovingImage->Owner().SetActive(false);
}

}  // namespace Zendrik::Game
