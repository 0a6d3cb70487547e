#include <algorithm>

#include "Engine/Frames/Time.h"
#include "Engine/Interface/Canvas.h"
#include "Zendrik.Scripts/Common/Application/GameManager.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"

namespace Zendrik::Game {
namespace {

// Takes its object from the screen in the fights on the board, and while a fork asks for the way. The object gets a
// CanvasGroup for it.
class MakesRoom : public Engine::Component {
 public:
  void OnCreated() override { _group = Owner().Add<Engine::CanvasGroup>(); }
  void Update() override {
    const ClientData* const client = GameManager::Instance() ? GameManager::Instance()->ClientData : nullptr;
    const bool isAway = client && (client->IsInCombat.Value() || client->IsAskedTheWay);
    const float step = Engine::Time::Delta() / FadeSeconds;
    _group->Alpha = std::clamp(_group->Alpha + (isAway ? -step : step), 0.0f, 1.0f);
    _group->BlocksRaycasts = !isAway;
  }

 private:
  static constexpr float FadeSeconds = 0.25f;

  Engine::Ref<Engine::CanvasGroup> _group;
};

const Engine::Register<MakesRoom> classes;

}  // namespace
}  // namespace Zendrik::Game
