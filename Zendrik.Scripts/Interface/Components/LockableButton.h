#pragma once

#include "Engine/Objects/Component.h"
#include "Orvane.Local.Shared/Flags/Flags.h"

namespace Engine {
class Button;
}

namespace Zendrik::Game {

// Lets the Button of its object be pressed only while all of its flags are true.
class LockableButton : public Engine::Component {
 public:
  Engine::Button& Button() const;
  void AppendFlag(Shared::IFlag& flag) { _flag.AddFlag(flag); }
  void RemoveFlag(Shared::IFlag& flag) { _flag.RemoveFlag(flag); }

  void OnEnabled() override;
  void OnDisabled() override { _changes = {}; }

 private:
  void Apply();

  Shared::AndFlag _flag{true};
  Framework::Subscription _changes;
};

}  // namespace Zendrik::Game
