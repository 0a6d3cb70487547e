#pragma once

#include <optional>

#include "Zendrik.Scripts/Features/Base/Scene/Buildings/BuildingParts.h"

// A gantry crane that stacks a few crates once it is built.
namespace Zendrik::Game {

class BuildingRoofMono;

struct CargoCraneComponentContainer : Engine::Component {
  Ref<Engine::Object> CargoFoundation;
  Ref<Engine::Object> CargoTop;  // below the foundation
  Curve CargoHorizontalAnimationRule = Curve::Ease(), CargoElevationAnimationRule = Curve::Ease();
  float CraneHorizontalSpeed = 1, CraneElevationSpeed = 1;

  static void DeclareFields(Framework::Fields<CargoCraneComponentContainer> fields);
};

struct CraneComponentContainer {
  Ref<Engine::Object> CraneManipulator, LongitudinalBeam, CrossBeam, CargoHolder, Rope, RopeLimit;
  std::vector<Ref<CargoCraneComponentContainer>> CargoContainers;
  std::vector<Ref<Engine::Object>> FinalCargoPlaces;

  static void DeclareFields(Framework::Fields<CraneComponentContainer> fields);
};

// Each crate and each place is used once; moves for which none is left are dropped.
class CraneComponent {
 public:
  explicit CraneComponent(const CraneComponentContainer& container);

  void CallComponent() { ++_manipulatorMovesCount; }
  void UpdateComponent();

 private:
  enum class State { Idle, ToCargo, CatchCargo, WorkReadyPosition, ToFinalPlace, PutCargo, ToIdle };

  bool SetNextCargoContainerData();
  void Enter(State state);

  CraneComponentContainer _crane;  // its lists hold what is still free
  float _height, _ropeScaleOfLength;
  int _manipulatorMovesCount = 0;
  Ref<CargoCraneComponentContainer> _cargo;
  Ref<Engine::Object> _place;
  State _state = State::Idle;
  Vector3 _source, _destination;
  Curve _rule;
  float _seconds = 0, _share = 0;
};

class BuildingCranePartMono : public BuildingAbstractPartMono {
 public:
  Ref<DataBinding::TweenAnimation> AwaitTweenAnimation;  // builds it
  CraneComponentContainer ComponentContainer;
  Ref<BuildingRoofMono> BuildingRoof;
  Ref<Engine::ParticleSystem> SparksParticles;
  int CallCountInOneAction = 5;

  void Init() override;
  void SetPartState(bool) override { BuildingPartState.PartStateIndex = 1; }
  void StartPartAnimation(bool immediately, bool isObjectPart) override;

  void Update() override;
  void OnDisabled() override {}
  static void DeclareFields(Framework::Fields<BuildingCranePartMono> fields);

 private:
  void OnBuilt();

  std::optional<CraneComponent> _craneComponent;
};

}  // namespace Zendrik::Game
