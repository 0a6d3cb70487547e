#include "Zendrik.Scripts/Interface/Components/FollowingComponent.h"

#include "Engine/Rendering/Camera.h"

namespace Zendrik::Game {

FollowingComponent& FollowingComponent::SetFollower(Engine::Ref<Engine::Rectangle> follower) {
  _follower = follower;
  return *this;
}

FollowingComponent& FollowingComponent::SetTarget(Engine::Ref<Engine::Object> target) {
  _target = target;
  return *this;
}

FollowingComponent& FollowingComponent::SetOffset(const Engine::Vector3& offset) {
  _offset = offset;
  return *this;
}

// The follower, such as a health bar, stays over its target, such as a character's head.
std::optional<FollowingComponent::Place> FollowingComponent::TryGetPosition() const {
  const Engine::Camera* const camera = Engine::Camera::Main();
  if (!camera || !_target || !_follower || !_follower->Parent()) return std::nullopt;
  const Engine::Vector3 viewport = camera->WorldToViewportPoint(_target->Position() + _offset);
  const Engine::Vector3 screen = camera->ViewportToScreenPoint(viewport);
  // The Z of `viewport` tells whether the target is behind the camera.
  return Place{viewport, _follower->Parent()->ScreenToLocal({screen.X, screen.Y})};
}

void FollowingComponent::Reposition() const {
  const std::optional<Place> place = TryGetPosition();
  if (place) _follower->Owner().SetLocalPosition({place->Canvas.X, place->Canvas.Y, 0});
}

}  // namespace Zendrik::Game
