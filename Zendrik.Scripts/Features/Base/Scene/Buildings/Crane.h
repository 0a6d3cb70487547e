#pragma once

#include <optional>

#include "Zendrik.Scripts/Features/Base/Scene/Buildings/BuildingParts.h"

// A gantry crane. When the player has built it, the crane stacks a few crates.
namespace Zendrik::Game {

class BuildingRoofMono;

// A crate that the crane moves.
struct CargoCraneComponentContainer : Engine::Component {
  Ref<Engine::Object> CargoFoundation;
  Ref<Engine::Object> CargoTop;  // a child of CargoFoundation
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

// Moves a crane. Each crate is moved once, to a free place. When no crates or places are left, the crane stops.
class CraneComponent {
 public:
  explicit CraneComponent(const CraneComponentContainer& container);

  // Lets the crane move one more crate.
  void CallComponent() { ++_manipulatorMovesCount; }
  // Call this in every frame.
  void UpdateComponent();

 private:
  // The steps in which the crane moves one crate, one after the other.
  enum class State {
    Idle,               // the hook rests
    ToCargo,            // the hook goes sideways until it is above the crate
    CatchCargo,         // the hook goes down to the crate
    WorkReadyPosition,  // the hook lifts the crate
    ToFinalPlace,       // the hook goes sideways until the crate is above its new place
    PutCargo,           // the hook puts the crate down
    ToIdle,             // the hook goes up without the crate
  };

  bool SetNextCargoContainerData();
  bool CanStackOnCargo() const;
  void Enter(State state);
  void CatchOrReleaseCargo() const;
  Vector3 EndOfStep() const;
  void SetPace();
  void MoveTo(const Vector3& hook) const;

  CraneComponentContainer _crane;  // its lists hold only the crates and places that are still free
  float _hookHeight;               // how high the hook hangs while it goes sideways
  float _ropeScalePerLength;       // the scale that gives the rope a length of 1
  int _manipulatorMovesCount = 0;  // how many crates the crane still has to move
  Ref<CargoCraneComponentContainer> _cargo;
  Ref<Engine::Object> _place;
  State _state = State::Idle;
  Vector3 _source, _destination;
  Curve _curve;                    // how the present movement speeds up and slows down
  float _seconds = 0, _share = 0;  // how long the present movement takes, and how much of it is done, from 0 to 1
};

class BuildingCranePartMono : public BuildingAbstractPartMono {
 public:
  Ref<DataBinding::TweenAnimation> AwaitTweenAnimation;  // shows how the crane is built
  CraneComponentContainer ComponentContainer;
  Ref<BuildingRoofMono> BuildingRoof;
  Ref<Engine::ParticleSystem> SparksParticles;
  int CallCountInOneAction = 5;  // how many crates the crane still has to be told to move; OnBuilt counts down to 0

  void Init() override;
  void SetPartState(bool) override { BuildingPartState.PartStateIndex = Game::BuildingPartState::Shown; }
  void StartPartAnimation(bool immediately, bool isObjectPart) override;

  void Update() override;
  void OnDisabled() override {}
  static void DeclareFields(Framework::Fields<BuildingCranePartMono> fields);

 private:
  bool WasBuilt() const { return CallCountInOneAction == 0; }
  void OnBuilt();

  std::optional<CraneComponent> _craneComponent;
};

}  // namespace Zendrik::Game
