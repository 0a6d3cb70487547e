#pragma once

#include <optional>

#include "Engine/Interface/Rectangle.h"

namespace Zendrik::Game {

// Keeps an element of the interface over a point of the world, whenever its owner asks.
class FollowingComponent {
 public:
  FollowingComponent& SetFollower(Engine::Ref<Engine::Rectangle> follower);
  FollowingComponent& SetTarget(Engine::Ref<Engine::Object> target);
  // From the target, in the world.
  FollowingComponent& SetOffset(const Engine::Vector3& offset);

  struct Place {
    Engine::Vector3 Viewport;  // its Z is negative behind the camera
    Engine::Vector2 Canvas;    // in the space of the follower's parent
  };
  // Nothing without a follower, a target or a camera.
  std::optional<Place> TryGetPosition() const;
  void Reposition() const;

 private:
  Engine::Ref<Engine::Rectangle> _follower;
  Engine::Ref<Engine::Object> _target;
  Engine::Vector3 _offset;
};

}  // namespace Zendrik::Game
