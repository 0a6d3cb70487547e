#include <algorithm>
#include <vector>

#include "Engine/Frames/Time.h"
#include "Engine/Interface/Canvas.h"
#include "Engine/Interface/Rectangle.h"
#include "Zendrik.Scripts/Common/Application/GameManager.h"
#include "Zendrik.Scripts/Session/Application/ClientData.h"

namespace Zendrik::Game {
namespace {

// While it is seen, whatever gives way and lies under it, even in part, is away: no scraps of it stick out.
class Covers : public Engine::Component {
 public:
  void OnEnabled() override { _shown.push_back(this); }
  void OnDisabled() override { std::erase(_shown, this); }

  static bool AnyOver(const Engine::Rect& area) {
    return std::ranges::any_of(_shown, [&](const Covers* cover) { return cover->IsOver(area); });
  }

 private:
  bool IsOver(const Engine::Rect& area) const {
    const auto& rectangle = Engine::Rectangle::Of(Owner());
    const Engine::CanvasGroup* const group = rectangle.Beside.Group;
    return (!group || group->Alpha > 0) && rectangle.ScreenArea().Overlaps(area);
  }

  inline static std::vector<const Covers*> _shown;
};

// Takes its object from the screen and back. The object gets a CanvasGroup for it.
class Fading : public Engine::Component {
 public:
  void OnCreated() override { _group = Owner().Add<Engine::CanvasGroup>(); }
  void LateUpdate() override {
    const bool isAway = IsAway();
    const float step = Engine::Time::Delta() / FadeSeconds;
    _group->Alpha = std::clamp(_group->Alpha + (isAway ? -step : step), 0.0f, 1.0f);
    _group->BlocksRaycasts = !isAway;
  }

 private:
  static constexpr float FadeSeconds = 0.2f;

  virtual bool IsAway() const = 0;

  Engine::Ref<Engine::CanvasGroup> _group;
};

// Also for what stands in the scene, on a canvas of its own.
struct GivesWay : Fading {
  bool IsAway() const override { return Covers::AnyOver(Engine::Rectangle::Of(Owner()).ScreenArea()); }
};

// Away while the board needs the room.
struct MakesRoom : Fading {
  bool IsAway() const override {
    const ClientData* const client = GameManager::Instance() ? GameManager::Instance()->ClientData : nullptr;
    return client && client->NeedsRoom();
  }
};

const Engine::Register<Covers, GivesWay, MakesRoom> classes;

}  // namespace
}  // namespace Zendrik::Game
