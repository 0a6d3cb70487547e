#include "Zendrik.Scripts/Features/Base/Scene/Buildings/Crane.h"

#include "Engine/Frames/Time.h"
#include "Engine/Geometry/Random.h"
#include "Zendrik.Scripts/Features/Base/Scene/Buildings/Roofs.h"

namespace Zendrik::Game {
namespace {

const Engine::Register<CargoCraneComponentContainer, BuildingCranePartMono> classes;

template <class T>
T TakeAny(std::vector<T>& list) {
  const auto drawn = list.begin() + Engine::Random::Range(0, static_cast<int>(list.size()));
  const T taken = *drawn;
  list.erase(drawn);
  return taken;
}

}  // namespace

void CargoCraneComponentContainer::DeclareFields(Framework::Fields<CargoCraneComponentContainer> fields) {
  using Self = CargoCraneComponentContainer;
  Members<&Self::CargoFoundation, &Self::CargoTop, &Self::CargoHorizontalAnimationRule, &Self::CraneHorizontalSpeed,
          &Self::CargoElevationAnimationRule, &Self::CraneElevationSpeed>()(fields);
}

void CraneComponentContainer::DeclareFields(Framework::Fields<CraneComponentContainer> fields) {
  using Self = CraneComponentContainer;
  Members<&Self::CraneManipulator, &Self::LongitudinalBeam, &Self::CrossBeam, &Self::CargoHolder, &Self::Rope,
          &Self::RopeLimit, &Self::CargoContainers, &Self::FinalCargoPlaces>()(fields);
}

CraneComponent::CraneComponent(const CraneComponentContainer& container)
    : _crane(container),
      _hookHeight(container.CraneManipulator->Position().Y),
      _ropeScalePerLength(container.Rope->Local().Scale.Y /
                          std::abs(container.Rope->Position().Y - container.RopeLimit->Position().Y)) {}

bool CraneComponent::SetNextCargoContainerData() {
  // _manipulatorMovesCount is the number of crates that the crane still has to move.
  if (_crane.CargoContainers.empty() || _crane.FinalCargoPlaces.empty()) _manipulatorMovesCount = 0;
  if (_manipulatorMovesCount < 1) return false;
  --_manipulatorMovesCount;
  _cargo = TakeAny(_crane.CargoContainers);
  _place = TakeAny(_crane.FinalCargoPlaces);
  _seconds = 0.1f;  // a short pause before the crane begins

  if (CanStackOnCargo()) _crane.FinalCargoPlaces.push_back(_cargo->CargoTop);  // a place for a later crate
  return true;
}

bool CraneComponent::CanStackOnCargo() const {
  const float crateHeight = _cargo->CargoTop->Local().Position.Y;
  const float topOfTwoCrates = _place->Position().Y + 2 * crateHeight;
  return topOfTwoCrates < _hookHeight;
}

// The crane moves each crate in several steps.
void CraneComponent::UpdateComponent() {
  const bool hasWork = _cargo || SetNextCargoContainerData();  // chooses the next crate, if there is none now
  if (!hasWork) return;

  // `_share` says how much of the present step is done, from 0 to 1. `_seconds` is the time that the whole step takes.
  _share = _seconds > 0 ? std::min(_share + Engine::Time::Delta() / _seconds, 1.0f) : 1;

  // In each step, the hook speeds up and slows down again (`_curve`). Only in the first one, Idle, it rests for a
  // moment.
  if (_state != State::Idle) MoveTo(Engine::Lerp(_source, _destination, _curve.At(_share)));

  const bool isStepDone = _share >= 1;
  if (!isStepDone) return;

  const bool isLastStep = _state == State::ToIdle;
  if (isLastStep) {
    Enter(State::Idle);  // also sets `_cargo` to null, because this crate is done
  } else {
    Enter(static_cast<State>(static_cast<int>(_state) + 1));
  }
}

void CraneComponent::MoveTo(const Vector3& hook) const {
  _crane.CraneManipulator->SetPosition(hook);

  const Vector3 beam = _crane.LongitudinalBeam->Position();
  _crane.LongitudinalBeam->SetPosition({hook.X, beam.Y, beam.Z});
  _crane.CrossBeam->SetPosition({hook.X, _crane.CrossBeam->Position().Y, hook.Z});

  // The rope has moved together with the hook. Stretch it, so that it still reaches the crane (RopeLimit).
  const float ropeLength = _crane.RopeLimit->Position().Y - _crane.Rope->Position().Y;
  Vector3 scale = _crane.Rope->Local().Scale;
  scale.Y = _ropeScalePerLength * ropeLength;
  _crane.Rope->SetLocalScale(scale);
}

// Until the step ends, UpdateComponent moves the hook from `_source` to `_destination`.
void CraneComponent::Enter(State state) {
  _state = state;
  _share = 0;
  if (state == State::Idle) {
    _cargo = nullptr;  // this crate is done, and UpdateComponent chooses the next one
    return;
  }
  CatchOrReleaseCargo();
  _source = _crane.CraneManipulator->Position();
  _destination = EndOfStep();
  SetPace();
}

Vector3 CraneComponent::EndOfStep() const {
  // The hook holds the crate by its top. It first works at the crate's old place. From the step ToFinalPlace on, it
  // works at the new place (`_place`).
  const Vector3 crateHeight{0, _cargo->CargoTop->Local().Position.Y, 0};
  const bool isAtNewPlace = _state >= State::ToFinalPlace;
  Vector3 end = isAtNewPlace ? _place->Position() + crateHeight : _cargo->CargoTop->Position();

  const bool goesDown = _state == State::CatchCargo || _state == State::PutCargo;
  if (!goesDown) end.Y = _hookHeight;
  return end;
}

void CraneComponent::SetPace() {
  const bool goesSideways = _state == State::ToCargo || _state == State::ToFinalPlace;
  const float speed = goesSideways ? _cargo->CraneHorizontalSpeed : _cargo->CraneElevationSpeed;
  _seconds = Engine::Distance(_source, _destination) / speed;

  // By these curves, the hook speeds up and slows down on its way. Despite its name, CargoHorizontalAnimationRule is
  // also for the way down to the crate.
  const bool usesHorizontalCurve = goesSideways || _state == State::CatchCargo;
  _curve = usesHorizontalCurve ? _cargo->CargoHorizontalAnimationRule : _cargo->CargoElevationAnimationRule;
}

void CraneComponent::CatchOrReleaseCargo() const {
  const bool wasCaught = _state == State::WorkReadyPosition;  // in this step, the hook lifts the crate
  const bool wasPutDown = _state == State::ToIdle;            // in this step, the hook goes up without the crate
  if (!wasCaught && !wasPutDown) return;

  // The crate is a child of whatever carries it, and moves together with it: with the hook (CraneManipulator) or with
  // the ground (CargoHolder).
  const Ref<Engine::Object>& carrier = wasCaught ? _crane.CraneManipulator : _crane.CargoHolder;
  _cargo->CargoFoundation->SetParent(carrier.Get(), Engine::Keep::WorldPlacement);
}

void BuildingCranePartMono::DeclareFields(Framework::Fields<BuildingCranePartMono> fields) {
  using Self = BuildingCranePartMono;
  MembersAfter<BuildingAbstractPartMono, &Self::AwaitTweenAnimation, &Self::ComponentContainer, &Self::BuildingRoof,
               &Self::SparksParticles, &Self::CallCountInOneAction>()(fields);
}

void BuildingCranePartMono::Init() {
  _craneComponent.emplace(ComponentContainer);
  if (BuildingRoof) BuildingRoof->Init();
  AwaitTweenAnimation->StopAndReset();
}

void BuildingCranePartMono::StartPartAnimation(bool immediately, bool) {
  if (!immediately) {
    PlayPartAnimationParamsSound();
    SparksParticles->Play();
  }

  // When the whole building is finished, this may be called once more, to celebrate the building with sparks and a
  // sound. The crane was built before and is perhaps at work, so don't show again how the crane is built.
  const bool showsOnlyEnd = immediately || WasBuilt();
  AwaitTweenAnimation->Play(/*immediately=*/showsOnlyEnd);
  if (AwaitTweenAnimation->IsPlaying()) {
    AwaitTweenAnimation->AddOnFinish([this] { OnBuilt(); });
  } else {
    OnBuilt();
  }
}

// After the first call, CallCountInOneAction is 0, so later calls give the crane no more crates to move.
void BuildingCranePartMono::OnBuilt() {
  if (BuildingRoof) BuildingRoof->UpdateView(/*state=*/true, /*immediately=*/false);
  for (; CallCountInOneAction > 0; --CallCountInOneAction) _craneComponent->CallComponent();
}

void BuildingCranePartMono::Update() {
  if (_craneComponent) _craneComponent->UpdateComponent();
}

}  // namespace Zendrik::Game
