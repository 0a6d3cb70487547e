#pragma once

#include "Engine/Animation/Animation.h"
#include "Orvane.Framework/Promises/Awaiter.h"
#include "Zendrik.Scripts/World/Cameras/CameraObject.h"

namespace Zendrik::Game {

// The screens that show the character alone.
enum class CharacterCameraPositionType { Inventory, Customization, Skin, Trophy };

// The camera of the scenes that show the character alone. It has a position and a rotation for each screen, and clips
// that move it:
//
//   "CharacterCustomizationCameraMonoSystem": { "Kind": "Trophy", "Trophy": [[0, 1, 6], [5, 180, 0]] }
class CharacterCustomizationCameraMonoSystem : public Engine::Component, public ICameraPositionContext {
 public:
  struct Pose {
    Engine::Vector3 Position, Euler;

    static constexpr Framework::Members<&Pose::Position, &Pose::Euler> DeclareFields{};
  };

  void SetPosition(CharacterCameraPositionType kind);
  Framework::Awaiter<> Zoom() { return Play("Zoom"); }
  Framework::Awaiter<> ZoomOut() { return Play("ZoomOut"); }
  Framework::Awaiter<> Shake() { return Play("Shake"); }
  void ResetAnimation();

  bool IsLoaded() const override { return true; }
  Engine::Vector3 CameraPosition() const override { return _position; }
  Engine::Rotation CameraRotation() const override { return _rotation; }

  void OnCreated() override { SetPosition(_kind); }
  void LateUpdate() override;

  static void DeclareFields(Framework::Fields<CharacterCustomizationCameraMonoSystem> fields);
  static void DeclareMethods(Engine::Methods<CharacterCustomizationCameraMonoSystem> methods);

 private:
  Framework::Awaiter<> Play(const char* clip);
  void FollowPoint();

  CharacterCameraPositionType _kind = CharacterCameraPositionType::Inventory;
  Pose _inventory, _customization, _skin, _trophy;
  Engine::Ref<Engine::Object> _point;         // the object that the clips move; null in scenes without clips
  Engine::Ref<Engine::Animation> _animation;  // null in scenes without clips

  Engine::Vector3 _position;
  Engine::Rotation _rotation;
  int _clipsInPlay = 0;
};

}  // namespace Zendrik::Game
