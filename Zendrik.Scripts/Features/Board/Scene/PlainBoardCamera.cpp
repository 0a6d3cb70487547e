#include "Engine/Rendering/Camera.h"
#include "Zendrik.Scripts/Features/Board/Chunks/PathViewManager.h"
#include "Zendrik.Scripts/Session/States/StateHooks.h"

namespace Zendrik::Game {

// Keeps the camera behind the current tile, for as long as the scene has no camera system.
class PlainBoardCamera final : public IStateLateTickable<PathState> {
 public:
  explicit PlainBoardCamera(PathViewManager& views) : _views(views) {}

  void StateLateTick() override {
    Engine::Camera* const camera = Engine::Camera::Main();
    if (!camera) return;
    const Vector3 place = _views.GetCurrentTileView()->Position() + Vector3{0, 14, -11};
    _place = Lerp(_place.value_or(place), place, 0.12f);
    camera->FieldOfView = 45;
    camera->Owner().SetPosition(*_place);
    camera->Owner().SetRotation(Engine::Rotation::FromEuler({44, 0, 0}));
  }

 private:
  PathViewManager& _views;
  std::optional<Vector3> _place;
};

const Services<PlainBoardCamera> services;

}  // namespace Zendrik::Game
