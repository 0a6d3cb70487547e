#pragma once

#include "Engine/Animation/Animator.h"
#include "Engine/Frames/Waits.h"
#include "Zendrik.Scripts/Features/Base/Scene/Buildings/Rooms.h"

// The parts of a cellar or a cave.
namespace Zendrik::Game {

// A part in the ground, such as the floor of a cellar. Until the part is built, the ground (GroundObject) covers it.
// When the part is built, the ground disappears after HideObjectDelay seconds.
template <class Part>
class UndergroundPart : public Part {
 public:
  Ref<Engine::Object> GroundObject;
  float HideObjectDelay = 0;

  void SetPartState(bool reset) override {
    if (reset) GroundObject->SetActive(true);
    Part::SetPartState(reset);
  }
  void StartPartAnimation(bool immediately, bool isObjectPart) override {
    _hideRoutine.Stop();
    if (immediately) {
      HideGround();
    } else {
      _hideRoutine = this->StartRoutine(HideLater());
    }
    Part::StartPartAnimation(immediately, isObjectPart);
  }

  static constexpr MembersAfter<Part, &UndergroundPart::GroundObject, &UndergroundPart::HideObjectDelay>
      DeclareFields{};

 protected:
  void HideGround() const { GroundObject->SetActive(false); }

 private:
  Framework::Awaiter<> HideLater() {
    co_await Engine::Seconds(HideObjectDelay);
    HideGround();
  }

  Engine::Routine _hideRoutine;
};

// A floor in the ground.
struct BuildingFoundationUndergroundMonoPart : UndergroundPart<BuildingFoundationPartMono> {};

// A wall in the ground.
class BuildingWallUndergroundMono : public UndergroundPart<BuildingWallPartMono> {
  void UpdateWallAndBlockerMaterials(bool isCurrentFloor) override;
};

// A drill, which may be built in several steps. The animator's number "PartState" says which step is played. The
// states "Immidiate_0", "Immidiate_1" and so on show the same steps without movement.
class BuildingUndergroundDrillPartMono : public BuildingAbstractPartMono {
 public:
  Ref<Engine::Animator> PartAnimator;

  void FinishAnimation();
  // Calls `call` when the drill's animation has ended, or now if none is running.
  void CheckForAnimationFinished(std::function<void()> call);

  void SetPartState(bool reset) override;
  void StartPartAnimation(bool immediately, bool isObjectPart) override;

  void OnEnabled() override { ShowAtRest(); }
  static constexpr MembersAfter<BuildingAbstractPartMono, &BuildingUndergroundDrillPartMono::PartAnimator>
      DeclareFields{};
  static void DeclareMethods(Engine::Methods<BuildingUndergroundDrillPartMono> methods);

 private:
  void ShowAtRest();

  // _shownIndex is the step of the drill that the player sees. When the base is shown again, StartPartAnimation is
  // called once more for each step that has been built. _stateIndex counts these calls.
  int _stateIndex = 0, _shownIndex = 0;
  bool _isAnimationFinished = false;
  std::function<void()> _animateFinished;  // what CheckForAnimationFinished has to call
};

// Lets a spark run along wires.
class WiresAnimationController : public Engine::Component {
 public:
  float AnimationTime = 0.7714286f;
  Ref<Engine::SplineContainer> SplineContainer;
  Ref<Engine::Object> ObjectToActivate, VfxTransform;
  Ref<Engine::Renderer> WiresRenderer;

  void Animate();

  static void DeclareFields(Framework::Fields<WiresAnimationController> fields);

 private:
  Framework::Awaiter<> Run();
};

// A transformer, which wires connect with the drill that the player has built (SourcePart). When the drill's animation
// has ended, a spark runs along the wires.
struct BuildingTransformatorPartMono : BuildingAbstractPartMono {
  Ref<BuildingUndergroundDrillPartMono> SourcePart;
  Ref<Game::WiresAnimationController> WiresAnimationController;

  void SetPartState(bool) override {}
  void StartPartAnimation(bool immediately, bool isObjectPart) override;

  using Self = BuildingTransformatorPartMono;
  static constexpr MembersAfter<BuildingAbstractPartMono, &Self::SourcePart, &Self::WiresAnimationController>
      DeclareFields{};
};

}  // namespace Zendrik::Game
