#pragma once

#include "Engine/Objects/Component.h"

namespace Engine {
class Text;
}

namespace Zendrik::Game {

// Shows over the game how long its frames take, and in how many pieces they are drawn, where "RenderingDebuggerEnabled"
// of the start options asks for it.
class RenderingDebugger : public Engine::Component {
 public:
  void SetShown(bool isShown);

  void Update() override;
  static void DeclareFields(Framework::Fields<RenderingDebugger> fields);

 private:
  Engine::Ref<Engine::Text> _report;
  int _frames = 0;
  float _seconds = 0, _longest = 0;
};

}  // namespace Zendrik::Game
