#include <algorithm>

#include "Engine/Frames/Time.h"
#include "Engine/Interface/Canvas.h"
#include "Zendrik.Scripts/Common/Application/GameManager.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"

namespace Zendrik::Game {
namespace {

// Takes its object from the screen for as long as a fight on the board lasts. The object gets a CanvasGroup for it.
class AwayInFights : public Engine::Component {
 public:
  void OnCreated() override { _group = Owner().Add<Engine::CanvasGroup>(); }
  void Update() override {
    const ClientData* const client = GameManager::Instance() ? GameManager::Instance()->ClientData : nullptr;
    const bool isAway = client && client->IsInCombat.Value();
    const float step = Engine::Time::Delta() / FadeSeconds;
    _group->Alpha = std::clamp(_group->Alpha + (isAway ? -step : step), 0.0f, 1.0f);
    _group->BlocksRaycasts = !isAway;
  }

 private:
  static constexpr float FadeSeconds = 0.25f;

  Engine::Ref<Engine::CanvasGroup> _group;
};

const Engine::Register<AwayInFights> classes;

}  // namespace
}  // namespace Zendrik::Game
