#pragma once

#include "Engine/Animation/Animator.h"
#include "Engine/Frames/Waits.h"
#include "Zendrik.Scripts/Features/Base/Scene/Buildings/Rooms.h"

// The parts of a cellar.
namespace Zendrik::Game {

// Lies in the ground, which is dug away as it is built.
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
    immediately ? HideGround() : void(_hideRoutine = this->StartRoutine(HideLater()));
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

struct BuildingFoundationUndergroundMonoPart : UndergroundPart<BuildingFoundationPartMono> {};

class BuildingWallUndergroundMono : public UndergroundPart<BuildingWallPartMono> {
  void UpdateWallAndBlockerMaterials(bool isCurrentFloor) override;
};

// Each showing takes its animator one "PartState" further. Its states "Immidiate_0", "Immidiate_1" and so on show it at
// rest, and its clips end in FinishAnimation.
class BuildingUndergroundDrillPartMono : public BuildingAbstractPartMono {
 public:
  Ref<Engine::Animator> PartAnimator;

  void FinishAnimation();
  // Calls once: now, or when it has finished.
  void CheckForAnimationFinished(std::function<void()> call);

  void SetPartState(bool reset) override;
  void StartPartAnimation(bool immediately, bool isObjectPart) override;

  void OnEnabled() override { ShowAtRest(); }
  static constexpr MembersAfter<BuildingAbstractPartMono, &BuildingUndergroundDrillPartMono::PartAnimator>
      DeclareFields{};
  static void DeclareMethods(Engine::Methods<BuildingUndergroundDrillPartMono> methods);

 private:
  void ShowAtRest();

  int _stateIndex = 0, _shownIndex = 0;
  bool _isAnimationFinished = false;
  std::function<void()> _animateFinished;
};

// A spark that runs along wires.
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

// Its wires come alive once the drill stands.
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
