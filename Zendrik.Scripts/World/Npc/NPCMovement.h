#pragma once

#include "Engine/Animation/Animator.h"
#include "Engine/Splines/Spline.h"
#include "Zendrik.Scripts/World/Npc/NpcClickHandlerMono.h"

namespace Zendrik::Game {

// When the player taps the character for the first time, it walks along a path, and disappears at the end of the path.
class NPCMovement : public Engine::Component {
 public:
  void OnStarted() override;

  static void DeclareFields(Framework::Fields<NPCMovement> fields);

 private:
  void OnClick();
  Framework::Awaiter<> Walk();

  Engine::Ref<Engine::SplineContainer> _splineContainer;
  Engine::Ref<Engine::Object> _movingNpc;
  float _speed = 1.5f;  // in units per second
  Engine::Ref<NpcClickHandlerMono> _npcClickHandler;
  Engine::Ref<Engine::Animator> _animator;

  bool _hasWalked = false;
  Framework::Subscription _clicked;
};

}  // namespace Zendrik::Game
