#include "Zendrik.Scripts/Features/Inventory/Cards/LevelUpFlight.h"

#include <algorithm>

#include "Engine/Animation/AnimationClip.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Objects/Object.h"

namespace Zendrik::Game {
namespace {
const Engine::Register<LevelUpFlight> classes;
}  // namespace

// Lets the picture of an item fly from its card to its place beside the character.
Framework::Awaiter<> LevelUpFlight::Play(Engine::Ref<Engine::Sprite> picture, const Engine::Object& slot) {
  Engine::Object& flyer = MovingImage->Owner();
  MovingImage->SetSprite(picture);
  flyer.SetActive(true);
  for (float time = 0; time < AppearDuration + AnimationDuration; time += Engine::Time::Delta()) {
    // First the picture grows, and then it flies off. `way` is 0 while the picture grows, and 1 at the end of the
    // flight.
    const float size = Ease(Engine::Easing::Back, std::min(time / AppearDuration, 1.0f));
    const float flightTime = time - AppearDuration;  // below 0 while the picture grows
    const float way = MoveCurve.At(flightTime / AnimationDuration);

    // The picture flies from the card, where the trail of sparks begins, to the slot. It flies in an arc: first mostly
    // up, and then mostly sideways. When `way` is 0.5, it has done a quarter of the way in X, and three quarters in Y.
    const Engine::Vector2 from = Trail->Rectangle().ScreenArea().Center();
    const Engine::Vector2 to = slot.Rectangle()->ScreenArea().Center();
    const Engine::Vector2 progress{way * way, way * (2 - way)};
    const Engine::Vector2 position = from + (to - from) * progress;
    flyer.SetLocalScale({size, size, 1});
    flyer.SetPosition({position.X, position.Y, 0});
    if (way > 0) Trail->EmitAt(position);
    co_await Engine::NextFrame();
  }
  flyer.SetActive(false);
}

// If the card is hidden during a flight, the picture must not be there when the card is shown again.
void LevelUpFlight::OnDisabled() {
  if (MovingImage) MovingImage->Owner().SetActive(false);
}

}  // namespace Zendrik::Game
