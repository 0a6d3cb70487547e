#include "Engine/Application/Screen.h"
#include "Engine/Frames/Waits.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Graphics.h"
#include "Engine/Rendering/RenderTexture.h"
#include "Zendrik.Scripts/Interface/Blur/BackgroundDrawer.h"
#include "Zendrik.Scripts/Interface/Blur/BlurBackgroundService.h"
#include "Zendrik.Scripts/Interface/Screens/Bindings.h"
#include "Zendrik.Scripts/Session/States/GameStateMachineModel.h"
#include "Zendrik.Scripts/Session/States/State.h"

namespace Zendrik::Game {

// Between two modes of the game, the world that is left fades into the next. Nobody waits for it.
class WorldDissolve final : Bindings {
 public:
  WorldDissolve(const GameStateMachineModel& states, BlurBackgroundService& blur) : _blur(blur) {
    // A scene that is loaded brings another air.
    Listen(states.OnBeforeLoadState, [this](IState* previous, IState& next) {
      Engine::Camera* const camera = Engine::Camera::Main();
      // Behind a blur there is no world to be seen, and after the session none that comes.
      const bool isSeen = previous && previous->AnySceneProvider() && !next.Is<EmptyState>() && camera &&
                          _blur.State().Value() == BlurState::Hidden;
      _left = isSeen ? Take(*camera) : nullptr;
    });
    Listen(states.OnBeforeEnterState, [this](auto&&...) {
      if (_left) StartTask(Fade(std::move(_left)));
    });
  }

 private:
  static std::unique_ptr<BackgroundDrawer> Take(Engine::Camera& camera) {
    auto texture = std::make_unique<Engine::RenderTexture>(Engine::Screen::Size);
    camera.Target = *texture;
    Engine::Graphics::Current().Render(camera);
    camera.Target = nullptr;
    return std::make_unique<BackgroundDrawer>(std::make_shared<FrameData>(std::move(texture)),
                                              BackgroundDrawerConfiguration());
  }

  Awaiter<> Fade(std::unique_ptr<BackgroundDrawer> left) {
    constexpr float duration = 0.25f;
    left->BringToFront();
    left->Init();
    // Whoever turns back at once still sees the worlds before it, which fade on over it.
    for (BackgroundDrawer* const before : _fading) before->Init();
    _fading.insert(_fading.begin(), left.get());
    for (float seconds = 0; seconds < duration; seconds += Engine::Time::Delta()) {
      left->SetTint({1, 1, 1, 1 - seconds / duration});
      co_await Engine::NextFrame();
    }
    std::erase(_fading, left.get());
  }

  BlurBackgroundService& _blur;
  std::unique_ptr<BackgroundDrawer> _left;
  std::vector<BackgroundDrawer*> _fading;  // the latest first
};

const Services<WorldDissolve> services;

}  // namespace Zendrik::Game
