#pragma once

#include "Engine/Objects/Component.h"

namespace Engine {
class Text;
}

namespace Zendrik::Game {

// Shows on top of the game how long its frames take, and how many draw calls they need. It is shown if the start
// options set "RenderingDebuggerEnabled".
class RenderingDebugger : public Engine::Component {
 public:
  void SetShown(bool isShown);

  void Update() override;
  static void DeclareFields(Framework::Fields<RenderingDebugger> fields);

 private:
  Engine::Ref<Engine::Text> _report;
  // Measured since the last report.
  int _frames = 0;
  float _seconds = 0, _longest = 0;
};

}  // namespace Zendrik::Game
