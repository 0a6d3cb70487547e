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
      _height(container.CraneManipulator->Position().Y),
      _ropeScaleOfLength(container.Rope->Local().Scale.Y /
                         std::abs(container.Rope->Position().Y - container.RopeLimit->Position().Y)) {}

bool CraneComponent::SetNextCargoContainerData() {
  if (_crane.CargoContainers.empty() || _crane.FinalCargoPlaces.empty()) _manipulatorMovesCount = 0;
  if (_manipulatorMovesCount < 1) return false;
  --_manipulatorMovesCount;
  _cargo = TakeAny(_crane.CargoContainers);
  _place = TakeAny(_crane.FinalCargoPlaces);
  _seconds = 0.1f;
  if (_place->Position().Y + 2 * _cargo->CargoTop->Local().Position.Y < _height) {
    _crane.FinalCargoPlaces.push_back(_cargo->CargoTop);
  }
  return true;
}

void CraneComponent::UpdateComponent() {
  if (!_cargo && !SetNextCargoContainerData()) return;
  _share = _seconds > 0 ? std::min(_share + Engine::Time::Delta() / _seconds, 1.0f) : 1;
  if (_state != State::Idle) {
    const Vector3 hook = Engine::Lerp(_source, _destination, _rule.At(_share));
    _crane.CraneManipulator->SetPosition(hook);
    const Vector3 along = _crane.LongitudinalBeam->Position();
    _crane.LongitudinalBeam->SetPosition({hook.X, along.Y, along.Z});
    _crane.CrossBeam->SetPosition({hook.X, _crane.CrossBeam->Position().Y, hook.Z});
    Vector3 scale = _crane.Rope->Local().Scale;
    scale.Y = _ropeScaleOfLength * (_crane.RopeLimit->Position().Y - _crane.Rope->Position().Y);
    _crane.Rope->SetLocalScale(scale);
  }
  if (_share >= 1) Enter(_state == State::ToIdle ? State::Idle : static_cast<State>(static_cast<int>(_state) + 1));
}

void CraneComponent::Enter(State state) {
  using enum State;
  _state = state;
  _share = 0;
  if (state == Idle) return void(_cargo = nullptr);
  if (state == WorkReadyPosition || state == ToIdle) {
    const auto& carrier = state == ToIdle ? _crane.CargoHolder : _crane.CraneManipulator;
    _cargo->CargoFoundation->SetParent(carrier.Get(), Engine::Keep::WorldPlacement);
  }
  _source = _crane.CraneManipulator->Position();
  _destination = state < ToFinalPlace ? _cargo->CargoTop->Position()
                                      : _place->Position() + Vector3{0, _cargo->CargoTop->Local().Position.Y, 0};
  if (state != CatchCargo && state != PutCargo) _destination.Y = _height;
  const bool isLevel = state == ToCargo || state == ToFinalPlace;
  _rule = isLevel || state == CatchCargo ? _cargo->CargoHorizontalAnimationRule : _cargo->CargoElevationAnimationRule;
  _seconds =
      Engine::Distance(_source, _destination) / (isLevel ? _cargo->CraneHorizontalSpeed : _cargo->CraneElevationSpeed);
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
  // One that is at work is not built anew around its load.
  AwaitTweenAnimation->Play(immediately || CallCountInOneAction == 0);
  AwaitTweenAnimation->IsPlaying() ? AwaitTweenAnimation->AddOnFinish([this] { OnBuilt(); }) : OnBuilt();
}

void BuildingCranePartMono::OnBuilt() {
  if (BuildingRoof) BuildingRoof->UpdateView(true, false);
  for (; CallCountInOneAction > 0; --CallCountInOneAction) _craneComponent->CallComponent();
}

void BuildingCranePartMono::Update() {
  if (_craneComponent) _craneComponent->UpdateComponent();
}

}  // namespace Zendrik::Game
