#include "Orvane.DataBinding/States/StateElement.h"

#include "Engine/Application/Screen.h"
#include "Orvane.Framework/Errors/Errors.h"

namespace DataBinding {
namespace {

const Engine::Register<StateGroup, StateGroupIphoneX, StateGroupPlatformDependency> classes;

float ScreenRatio() {
  return Engine::Screen::Extent().X / Engine::Screen::Extent().Y;
}

}  // namespace

void StateElementBase::DeclareFields(Framework::Fields<StateElementBase> fields) {
  fields("State", &StateElementBase::_state);
}

void StateElementBase::Record(int state) {
  if (std::exchange(_state, state) != state) StateChanged.Raise(state);
}

void SnapshotElement::SetState(int state) {
  ApplyStateToTarget(state);
  Record(Clamp(state));
}

void SnapshotElement::SetState(std::string_view stateName) {
  if (const int index = GetStateIndex(stateName); index >= 0) SetState(index);
}

int SnapshotElement::GetStateIndex(std::string_view stateName) const {
  for (int i = 0; i < Count(); ++i) {
    if (NameAt(i) == stateName) return i;
  }
  return -1;
}

std::size_t SnapshotElement::Checked(int index) const {
  if (index < 0 || index >= Count()) throw Framework::IndexError();
  return static_cast<std::size_t>(index);
}

void StateGroup::DeclareFields(Framework::Fields<StateGroup> fields) {
  fields("Shows", &StateGroup::Shows);
  fields("Elements", &StateGroup::Elements);
  StateElementBase::DeclareFields(fields);
}

// Content names objects: one stands for the group that it carries, if that is another, or else for all its elements.
void StateGroup::ForElements(Framework::FunctionRef<void(StateElementBase&)> call) const {
  for (const Ref<StateElementBase>& element : Elements) {
    if (!element) continue;
    if (dynamic_cast<StateGroup*>(element.Get()) && element != this) {
      call(*element);
      continue;
    }
    for (SnapshotElement* each : element->Owner().FindAll<SnapshotElement>()) call(*each);
  }
}

void StateGroup::Show(int state) {
  const bool hasObject = state >= 0 && std::cmp_less(state, Shows.size());
  const Ref<Engine::Object> shown = hasObject ? Shows[static_cast<std::size_t>(state)] : nullptr;
  for (const Ref<Engine::Object>& object : Shows) {
    if (object && object != shown) object->SetActive(false);
  }
  if (shown) shown->SetActive(true);
}

void StateGroup::SetState(int state) {
  state = Clamp(state);
  Show(state);
  ForElements([&](StateElementBase& element) { element.SetState(state); });
  Record(state);
}

void StateGroup::SetState(std::string_view stateName) {
  if (const int index = GetStateIndex(stateName); index >= 0) SetState(index);
  ForElements([&](StateElementBase& element) { element.SetState(stateName); });
}

int StateGroup::MaxState() const {
  int most = std::max(static_cast<int>(Shows.size()) - 1, 0);
  ForElements([&](StateElementBase& element) { most = std::max(most, element.MaxState()); });
  return most;
}

std::string StateGroup::StateName() const {
  const auto at = static_cast<std::size_t>(State());
  if (at < Shows.size() && Shows[at]) return Shows[at]->Name();
  return at < Elements.size() && Elements[at] && Elements[at] != this ? Elements[at]->StateName() : "";
}

bool StateGroup::IsStatesExists() const {
  bool all = true;
  ForElements([&](StateElementBase& element) { all = all && element.IsStatesExists(); });
  return all;
}

int StateGroup::GetStateIndex(std::string_view stateName) const {
  const auto found =
      std::ranges::find_if(Shows, [&](const auto& object) { return object && object->Name() == stateName; });
  return found == Shows.end() ? -1 : static_cast<int>(found - Shows.begin());
}

void StateGroup::ApplyStateToTarget(int index) {
  Show(Clamp(index));
  ForElements([&](StateElementBase& element) { element.ApplyStateToTarget(index); });
}

void StateGroup::ApplyStateToTarget(std::string_view stateName) {
  if (const int index = GetStateIndex(stateName); index >= 0) Show(index);
  ForElements([&](StateElementBase& element) { element.ApplyStateToTarget(stateName); });
}

void StateGroup::TakeTargetToState(int index) {
  ForElements([&](StateElementBase& element) { element.TakeTargetToState(index); });
}

void StateGroup::TakeTargetToState(std::string_view stateName) {
  ForElements([&](StateElementBase& element) { element.TakeTargetToState(stateName); });
}

void StateGroupIphoneX::OnStarted() {
  SetState(IsTabletScreen() ? 2 : IsLongScreen() ? 0 : 1);
}

void StateGroupPlatformDependency::UpdateState() {
  SetState(CurrentDeviceType != DeviceType::Handheld ? 0 : IsLongScreen() ? 1 : 2);
}

bool IsLongScreen() {
  return ScreenRatio() > 1.8f;
}

bool IsTabletScreen() {
  return ScreenRatio() > 1.3f && ScreenRatio() < 1.4f;
}

}  // namespace DataBinding
