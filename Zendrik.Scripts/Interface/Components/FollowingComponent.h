#pragma once

#include <optional>

#include "Engine/Interface/Rectangle.h"

namespace Zendrik::Game {

// Puts an element of the interface, such as a health bar, over an object of the world, such as a character's head. The
// owner calls Reposition in each frame.
class FollowingComponent {
 public:
  FollowingComponent& SetFollower(Engine::Ref<Engine::Rectangle> follower);
  FollowingComponent& SetTarget(Engine::Ref<Engine::Object> target);
  // The offset is a distance in the world, such as 2 upwards.
  FollowingComponent& SetOffset(const Engine::Vector3& offset);

  struct Place {
    Engine::Vector3
        Viewport;  // X and Y go from 0 to 1 within the screen; Z is negative if the point is behind the camera
    Engine::Vector2 Canvas;  // the position that the follower gets in its parent
  };
  // Returns nothing if there is no follower, no target or no camera.
  std::optional<Place> TryGetPosition() const;
  void Reposition() const;

 private:
  Engine::Ref<Engine::Rectangle> _follower;
  Engine::Ref<Engine::Object> _target;
  Engine::Vector3 _offset;
};

}  // namespace Zendrik::Game
