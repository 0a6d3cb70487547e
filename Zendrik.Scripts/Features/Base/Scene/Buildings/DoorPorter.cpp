#include "Engine/Physics/Colliders.h"
#include "Orvane.DataBinding/Tweens/TransformTweens.h"
#include "Zendrik.Scripts/Common/ViewDescriptions/AuthoredData.h"

namespace Zendrik::Game {

// Opens a door for somebody who comes into the zone beside it, and closes it behind them. The door always swings away
// from them.
class BuilderDoorPorterMono : public Engine::Component {
 public:
  Ref<Engine::Object> Door;
  Ref<DataBinding::RotateAnimation> DoorRotationTween;
  float AngleLimit = 90;
  float Duration = 1;  // seconds from closed to fully open
  Curve TweenCurve = Curve::Ease();

  void OnCreated() override {
    auto& zone = *Owner().Find<Engine::TriggerZone>();
    _entered = zone.Entered.Listen(Framework::On<&BuilderDoorPorterMono::Open>(this));
    _exited = zone.Exited.Listen(Framework::On<&BuilderDoorPorterMono::Close>(this));
  }

  using Self = BuilderDoorPorterMono;
  static constexpr Members<&Self::Door, &Self::DoorRotationTween, &Self::AngleLimit, &Self::Duration, &Self::TweenCurve>
      DeclareFields;

 private:
  void Open(Engine::BoxCollider& other) {
    const Vector3 toVisitor = other.Owner().Position() - Owner().Position();
    const Vector3 forward = Owner().Rotation() * Vector3{0, 0, 1};
    const bool isInFront = Engine::Dot(forward, toVisitor) >= 0;
    Swing(isInFront ? -1 : 1);
  }
  void Close(Engine::BoxCollider&) { Swing(0); }

  // Turns the door to one side (-1 or 1) or shuts it (0). If the door is partly open already, this takes less time,
  // even if it is open to the other side: then it has further to go, and turns faster.
  void Swing(float side) {
    const float angle = std::remainder(Door->Local().Rotation.ToEuler().Y, 360.0f);  // from -180 to 180
    const float openShare = std::abs(angle) / AngleLimit;
    const bool shuts = side == 0;
    const float shareLeft = shuts ? openShare : 1 - openShare;  // how much of the full turn the door has to make
    DoorRotationTween->Curve = TweenCurve;
    DoorRotationTween->From = {0, angle, 0};
    DoorRotationTween->To = {0, AngleLimit * side, 0};
    DoorRotationTween->Duration = Duration * shareLeft;
    DoorRotationTween->Play();
  }

  Framework::Subscription _entered, _exited;
};

const Engine::Register<BuilderDoorPorterMono> classes;

}  // namespace Zendrik::Game
